#pragma once

#include "features/chat/Message.h"
#include "ui/TabBar.h"

class TableView;

// A list of messages that the server keeps, read anew at each visit. Some can be answered.
class InboxView final : public TabContentView {
public:
    using Fetch = void (*)(OnMessages onSuccess, FailureCallback onFailure);

    // One of the functions in Message.h.
    explicit InboxView(Fetch fetch);

    void show() override;

private:
    struct Answer {
        const char* label;
        Action onRelease;
        std::string imageName = Theme::battleOutcomeButtonImage;
    };
    using Decision = void (*)(const TribeRequest& request, Action onSuccess, FailureCallback onFailure);

    void showMessages();
    double heightOf(const Message& message);
    void fillRow(Group& row, const Message& message);
    // The buttons of its row.
    std::vector<Answer> answersTo(const Message& message);
    void decide(const TribeRequest& request, Decision decision, const char* busyText);

    Fetch fetch_;
    std::vector<Message> messages_;
    Ref<TableView> list_;
    Ref<DisplayObject> emptyText_;
};
