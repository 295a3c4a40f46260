#pragma once

#include "features/profile/FactTable.h"
#include "features/profile/PickerScenes.h"

// The five details that only the player sees, each with its editor. An edit changes `mainPlayer` at once, and waits
// there until it is sent. Centred on its position.
class PrivatePane : public BaseView {
public:
    explicit PrivatePane(Size size);

    void repaint();
    // Does nothing unless an editor has been opened since the server last took the details.
    void sendPrivateInfoToServer();

private:
    void editText(SetTextParams params, void (*keep)(std::string text));
    void editGender();
    void editPhone();

    bool isPending_ = false;
    Ref<FactTable> table_;
};
