#pragma once

#include "platform/DrawList.h"
#include "platform/practice/PhoneSheet.h"

// A sheet laid out: what to draw, and where its texts and buttons are. It is made anew whenever it is needed.
class PhoneSheetView {
public:
    struct Part {
        // "phoneTitle", "phoneText", "phoneField", "phoneAddress", or a button's English label.
        std::string id{};
        std::string text{};
        Rect box{};
        // Empty unless it is a button that works.
        Action onPress{};
    };

    // `finger` is where a touch is down.
    PhoneSheetView(const PhoneSheet& sheet, Size screen, bool isPersian, std::optional<Point> finger = {});

    DrawList items;
    std::vector<Part> parts;

private:
    enum class Weight { main, plain, waiting };

    void addDialog();
    void addBrowser();
    void addAdvert();
    void addPopup();
    // Across the top, with the button that leaves. Gives the room that is left in it.
    Rect addBar();

    // These begin at the top of `room`, and give the height that they have taken.
    double addNote(const Rect& room);
    double addBody(const Rect& room);
    double addText(std::string id, const std::string& text, const Rect& room, double size, Color color);

    void addField(const Rect& box);
    void addButtons(const Rect& row);
    void addButton(const PhoneSheet::Button& button, const Rect& box, Weight weight);
    void addLine(const std::string& text, const Rect& box, double size, Color color);
    void add(const Rect& box, DrawItem::Content content);

    const std::string& spoken(const Bilingual& text) const { return isPersian_ ? text.fa : text.en; }
    // A piece of a row, measured from the side on which reading begins.
    Rect pieceOf(const Rect& row, double start, double width) const;

    const PhoneSheet& sheet_;
    Rect screen_;
    // As far as the game's own pages reach.
    Rect clip_ = screen_.grown(1);
    bool isPersian_;
    std::optional<Point> finger_;
};
