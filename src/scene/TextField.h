#pragma once

#include "scene/Group.h"
#include "scene/Text.h"

class Shape;

// A place to type, centred on its position. It is drawn like any other object, so it needn't be hidden under overlays.
class TextField : public Group {
public:
    struct Options {
        Size size{140, 28};
        std::string text{};
        std::string placeholder{};
        double fontSize = 13;
        Color color = Color::hex(0x3b2113);
        bool isMultiline = false;
        // Takes digits only, Persian ones too, and keeps them as Western ones.
        bool isNumeric = false;
        // Shows dots, and copies nothing.
        bool isSecure = false;
        bool isEditable = true;
        // In characters.
        int maxLength = 2000;
        Action onBegan{};
        Action onEdit{};
        // The return key, which otherwise breaks the line of a multiline field. The field keeps the focus.
        Action onSubmit{};
        Action onEnded{};
        std::string id{};
    };

    explicit TextField(Options options);

    bool isEditable;

    std::string text() const;
    void setText(std::string_view text);

    void focus();
    bool hasFocus() const;

    Rect localBounds() const override { return *touchArea; }

    // For the stage's input.
    bool isSecondTap(const Touch& touch) const;
    void beginEditing();
    void endEditing();
    void press(const Key& key);
    void type(std::string_view typed);

private:
    bool handle(const Touch& touch);
    void pressWithControl(const std::string& key);
    std::u32string acceptable(std::string_view typed) const;
    void replaceSelection(const std::u32string& characters);
    void moveCaret(int place, bool selects);
    void selectWord();
    std::u32string shownCharacters() const;
    int byteIndex(int place) const;
    int placeAt(Point pointInText) const;
    void refresh();
    void keepInSight(const Rect& caret);

    Options options_;
    std::u32string characters_;
    // Places between characters. The selection lies between the two.
    int caretPlace_ = 0;
    int selectionStart_ = 0;
    std::optional<Point> lastTap_;
    double lastTapTime_ = 0;

    Ref<Shape> background_;
    Ref<Text> placeholder_;
    // Slides so that the caret stays in sight.
    Ref<Group> page_;
    Ref<Group> selection_;
    Ref<Text> label_;
    Ref<Shape> caret_;
    Life blinking_{life};
};
