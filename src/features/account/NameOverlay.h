#pragma once

#include "ui/FormOverlay.h"

// The base of the two overlays that take a player's name: a field, and a red line beneath it for what is wrong.
class NameOverlay : public FormOverlay {
protected:
    static constexpr char title[] = "Select Player Name";

    // The back key does nothing, even where there is a close button.
    Form& addNameBox(bool isClosable);
    // For the button: hands the name to `send`, unless it is empty or too long.
    void submit();
    virtual void send(const std::string& name) = 0;
    void warn(std::string text);

    Ref<TextField> nameField;

private:
    Ref<Text> helpLabel_;
};
