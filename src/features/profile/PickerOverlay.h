#pragma once

#include "features/profile/PickerScenes.h"
#include "ui/FormOverlay.h"

// The base of the overlays in which the player picks one thing by its id, and then accepts it.
class PickerOverlay : public FormOverlay {
protected:
    struct Options {
        // Text keys: the heading, and the complaint if nothing is picked.
        const char* title;
        const char* missingChoice;
        double width = 240;
        // Whether a tap beside the box closes it.
        bool hidesBeside = true;
        std::string buttonText{};
        // The player has closed it without a choice.
        Action onClosed{};
    };

    struct Entry {
        int id;
        std::string text;
        std::string icon{};
    };

    // `addChoices` adds the rows above the button.
    void addPicker(const Options& options, const std::function<void(Form&)>& addChoices);
    // Rows of which the picked one has a tick. They scroll if they need more than that height.
    void addEntries(Form& form, std::vector<Entry> entries, double rowHeight, double height);

    virtual void accept(int id) = 0;
    // Hides the picker at once, and makes a call of `ProfileManager`.
    static void send(void (*call)(int id, Action onSuccess, FailureCallback onFailure), int id, SentChoice params);

    std::optional<int> choice;

private:
    void close() override;

    Action onClosed_;
    Ref<TableView> list_;
};
