#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/Picture.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class Font { Text, Title };

// Start and End follow the direction of the text.
enum class Align { Start, Centre, End, Left, Right };

struct TextStyle {
    Font font = Font::Text;
    double size = 12;
    // Lines are broken at this width; 0 breaks them only at line feeds.
    double width = 0;
    // What doesn't fit into this many lines is cut off with an ellipsis; 0 for no limit.
    int maxLines = 0;
    Align align = Align::Centre;
    // The direction of the language. A text's own letters come first.
    bool isRightToLeft = false;

    auto operator<=>(const TextStyle&) const = default;
};

struct TextPaint {
    Color color{};
    Color outline = Color::clear();
    double outlineWidth = 0;

    bool operator==(const TextPaint&) const = default;
};

// A shaped and measured text. It never changes. Places are in points from its top left corner, indices in bytes.
class TextLayout {
public:
    static constexpr double lineSpacing = 4.0 / 3;
    // A longer text is cut off with an ellipsis, for shaping it would stall the frame.
    static constexpr int mostCharacters = 2048;

    // Equal requests share one layout.
    static std::shared_ptr<const TextLayout> make(const std::string& text, const TextStyle& style);
    virtual ~TextLayout() = default;

    virtual Size size() const = 0;
    virtual int lineCount() const = 0;
    // Whether an ellipsis stands for a part of the text.
    virtual bool isCut() const = 0;
    virtual bool isRightToLeft() const = 0;

    // A line without width, as high as a line of text.
    virtual Rect caretAt(int index) const = 0;
    virtual int indexAt(Point point) const = 0;
    virtual std::vector<Rect> selection(int from, int to) const = 0;

    // The area that `render` paints: letters and outline reach beyond the box, but by half a line at most.
    virtual Rect inkBox(const TextPaint& paint) const = 0;
    // `scale` is in pixels per point.
    virtual Bitmap render(const TextPaint& paint, double scale) const = 0;
};
