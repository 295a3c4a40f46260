#include "platform/TextLayout.h"

#include "base/Log.h"
#include "base/Root.h"

#include <fontconfig/fontconfig.h>
#include <map>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>
#include <utility>

namespace {

constexpr std::string_view titleFamily = "Lalezar";
constexpr std::string_view textFamily = "Vazirmatn";
// How far below the middle of a line its baseline lies, in font sizes: between what Latin and Persian letters want.
constexpr double baselineDrop = 0.3;
// The title font's letters are small for their size.
constexpr double titleEnlargement = 1.1;
constexpr size_t layoutsKept = 1000;
// In bytes.
constexpr size_t longestCharacter = 4;
constexpr char32_t ellipsis = U'…';
constexpr std::u32string_view lineBreaks = U"\n\r\u2028\u2029";

double fromPango(int units)
{
    return pango_units_to_double(units);
}

// Our fonts beside the system's, which serve only for signs that ours lack.
PangoFontMap* makeFontMap()
{
    FcConfig* config = FcInitLoadConfigAndFonts();
    for (const char* file : {"title.ttf", "text.ttf"}) {
        const std::string path = rootFolder() + "build/art/Fonts/" + file;
        if (!FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(path.c_str())))
            log("Missing font", path);
    }
    PangoFontMap* fonts = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(fonts), config);
    FcConfigDestroy(config);
    return fonts;
}

// Unhinted and unrounded, so that a label is equally wide at every window size.
PangoContext* makeContext(PangoDirection direction)
{
    static PangoFontMap* fonts = makeFontMap();
    PangoContext* context = pango_font_map_create_context(fonts);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(context, false);
    pango_context_set_base_dir(context, direction);
    return context;
}

PangoContext* contextFor(bool isRightToLeft)
{
    static PangoContext* leftToRight = makeContext(PANGO_DIRECTION_LTR);
    static PangoContext* rightToLeft = makeContext(PANGO_DIRECTION_RTL);
    return isRightToLeft ? rightToLeft : leftToRight;
}

// The direction of most of its words, or in a tie the language's. So a Persian sentence that begins with a player's
// Latin name is still Persian. A text that is mostly names may begin with a mark, which decides.
bool runsRightToLeft(std::u32string_view text, bool isLanguageRightToLeft)
{
    constexpr char32_t leftToRightMark = 0x200E;
    constexpr char32_t rightToLeftMark = 0x200F;
    if (text.starts_with(leftToRightMark) || text.starts_with(rightToLeftMark))
        return text.front() == rightToLeftMark;
    int lead = 0;
    bool isNewWord = true;
    for (const char32_t character : text) {
        if (g_unichar_isspace(character)) {
            isNewWord = true;
        } else if (g_unichar_isalpha(character) && std::exchange(isNewWord, false)) {
            const GUnicodeScript script = g_unichar_get_script(character);
            lead += script == G_UNICODE_SCRIPT_ARABIC || script == G_UNICODE_SCRIPT_HEBREW ? 1 : -1;
        }
    }
    return lead == 0 ? isLanguageRightToLeft : lead > 0;
}

bool isOurs(PangoFont* font)
{
    // From version 1.58 on Pango names none for the font of emojis.
    PangoFontFace* face = pango_font_get_face(font);
    const std::string_view family = face ? pango_font_family_get_name(pango_font_face_get_family(face)) : "";
    return family == titleFamily || family == textFamily;
}

void setColor(cairo_t* canvas, const Color& color)
{
    cairo_set_source_rgba(canvas, color.r, color.g, color.b, color.a);
}

class PangoText final : public TextLayout {
public:
    PangoText(const std::string& text, const TextStyle& style) : lineHeight_(style.size * lineSpacing)
    {
        std::u32string characters = utf8::decode(text);
        isCut_ = std::ssize(characters) > mostCharacters;
        if (isCut_)
            characters = characters.substr(0, mostCharacters) + ellipsis;
        isRightToLeft_ = runsRightToLeft(characters, style.isRightToLeft);
        layout_ = shape(characters, style);
        placeLines(style);
    }

    Size size() const override { return size_; }
    int lineCount() const override { return int(lines_.size()); }
    bool isCut() const override { return isCut_; }
    bool isRightToLeft() const override { return isRightToLeft_; }

    Rect caretAt(int index) const override
    {
        int number = 0;
        pango_layout_index_to_line_x(layout_.get(), index, false, &number, nullptr);
        const Line& line = lines_[std::clamp(number, 0, lineCount() - 1)];
        // Where the next letter appears if it runs in the line's direction, and if it runs against it.
        PangoRectangle along;
        PangoRectangle against;
        pango_layout_get_cursor_pos(layout_.get(), index, &along, &against);
        return {line.left + fromPango(runsAgainstItsText(line) ? against.x : along.x), line.top, 0, lineHeight_};
    }

    int indexAt(Point point) const override
    {
        const Line& line = lines_[std::clamp(int(point.y / lineHeight_), 0, lineCount() - 1)];
        int letter = 0;
        int trailing = 0;
        pango_layout_line_x_to_index(line.shaped, pango_units_from_double(point.x - line.left), &letter, &trailing);
        const char* text = pango_layout_get_text(layout_.get());
        int nearest = int(g_utf8_offset_to_pointer(text + letter, trailing) - text);

        // Beside a number in a Persian line the caret stands for the place at the number's other end.
        double least = std::abs(caretAt(nearest).x - point.x);
        for (GSList* entry = line.shaped->runs; entry; entry = entry->next) {
            const PangoItem* item = static_cast<PangoLayoutRun*>(entry->data)->item;
            for (const int index : {item->offset, item->offset + item->length}) {
                const Rect caret = caretAt(index);
                if (const double distance = std::abs(caret.x - point.x); caret.y == line.top && distance < least) {
                    least = distance;
                    nearest = index;
                }
            }
        }
        return nearest;
    }

    std::vector<Rect> selection(int from, int to) const override
    {
        std::vector<Rect> boxes;
        for (const Line& line : lines_) {
            const int first = std::max(from, line.shaped->start_index);
            const int last = std::min(to, line.shaped->start_index + line.shaped->length);
            if (first >= last)
                continue;
            int* sides = nullptr;
            int count = 0;
            pango_layout_line_get_x_ranges(line.shaped, first, last, &sides, &count);
            for (int index = 0; index < count; ++index) {
                const double left = fromPango(sides[2 * index]);
                const double right = fromPango(sides[2 * index + 1]);
                boxes.emplace_back(line.left + left, line.top, right - left, lineHeight_);
            }
            g_free(sides);
        }
        return boxes;
    }

    Rect inkBox(const TextPaint& paint) const override
    {
        Rect ink = Rect::around({size_.width / 2, size_.height / 2}, {});
        for (const Line& line : lines_) {
            PangoRectangle box;
            pango_layout_line_get_extents(line.shaped, &box, nullptr);
            ink = ink.joined({line.left + fromPango(box.x), line.baseline + fromPango(box.y), fromPango(box.width),
                              fromPango(box.height)});
        }
        // Accents can be piled up without end.
        const Rect reach = Rect{0, 0, size_.width, size_.height}.grown(lineHeight_ / 2);
        return ink.overlap(reach).grown(paint.outlineWidth + 1);
    }

    Bitmap render(const TextPaint& paint, double scale) const override
    {
        const Rect box = inkBox(paint);
        Bitmap bitmap{int(std::ceil(box.width * scale)), int(std::ceil(box.height * scale))};
        bitmap.pixels.resize(size_t(bitmap.width) * bitmap.height);
        cairo_surface_t* surface =
            cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.pixels.data()),
                                                CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4);
        cairo_t* canvas = cairo_create(surface);
        cairo_scale(canvas, scale, scale);
        cairo_translate(canvas, -box.x, -box.y);

        // Our letters are filled as one path: placed glyph by glyph they would snap to pixels and tear Persian joins.
        drawRuns(canvas, true, pango_cairo_glyph_string_path);
        if (paint.outlineWidth > 0) {
            setColor(canvas, paint.outline);
            cairo_set_line_width(canvas, 2 * paint.outlineWidth);
            cairo_set_line_join(canvas, CAIRO_LINE_JOIN_ROUND);
            cairo_stroke_preserve(canvas);
        }
        setColor(canvas, paint.color);
        cairo_fill(canvas);
        // Emoji have no paths.
        drawRuns(canvas, false, pango_cairo_show_glyph_string);

        cairo_destroy(canvas);
        cairo_surface_destroy(surface);
        return bitmap;
    }

private:
    struct Release {
        void operator()(PangoLayout* layout) const { g_object_unref(layout); }
    };
    using Layout = std::unique_ptr<PangoLayout, Release>;

    struct Line {
        PangoLayoutLine* shaped;
        double width;
        double top;
        double baseline;
        double left = 0;
    };

    Layout shape(std::u32string_view text, const TextStyle& style) const
    {
        Layout layout(pango_layout_new(contextFor(isRightToLeft_)));
        PangoFontDescription* font = pango_font_description_new();
        const bool isTitle = style.font == Font::Title;
        pango_font_description_set_family(font, concat(isTitle ? titleFamily : textFamily, ",", textFamily).c_str());
        pango_font_description_set_weight(font, isTitle ? PANGO_WEIGHT_NORMAL : PANGO_WEIGHT_BOLD);
        pango_font_description_set_absolute_size(font, style.size * (isTitle ? titleEnlargement : 1) * PANGO_SCALE);
        pango_layout_set_font_description(layout.get(), font);
        pango_font_description_free(font);

        pango_layout_set_auto_dir(layout.get(), false);
        if (style.width > 0) {
            pango_layout_set_width(layout.get(), pango_units_from_double(style.width));
            pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
        }
        pango_layout_set_text(layout.get(), utf8::encode(text).c_str(), -1);
        return layout;
    }

    // As that of a Persian field does in which only a number or an English word stands.
    bool runsAgainstItsText(const Line& line) const
    {
        for (GSList* entry = line.shaped->runs; entry; entry = entry->next)
            if (static_cast<PangoLayoutRun*>(entry->data)->item->analysis.level % 2 == int(isRightToLeft_))
                return false;
        return line.shaped->runs;
    }

    // In place of the last line that there is room for: as much as fits of the paragraph from there on. Pango's own
    // limit counts the lines of each paragraph apart.
    PangoLayoutLine* cutAt(const PangoLayoutLine& line, const TextStyle& style)
    {
        const std::u32string rest = utf8::decode(pango_layout_get_text(layout_.get()) + line.start_index);
        lastLine_ = shape(rest.substr(0, rest.find_first_of(lineBreaks)) + ellipsis, style);
        pango_layout_set_ellipsize(lastLine_.get(), PANGO_ELLIPSIZE_END);
        isCut_ = true;
        return pango_layout_get_line_readonly(lastLine_.get(), 0);
    }

    // Each line by its own width: Pango turns its alignment round when text and context differ in direction.
    void placeLines(const TextStyle& style)
    {
        size_.width = style.width;
        for (GSList* entry = pango_layout_get_lines_readonly(layout_.get()); entry && !lastLine_; entry = entry->next) {
            auto* shaped = static_cast<PangoLayoutLine*>(entry->data);
            if (entry->next && lineCount() + 1 == style.maxLines)
                shaped = cutAt(*shaped, style);
            PangoRectangle box;
            pango_layout_line_get_extents(shaped, nullptr, &box);
            const double top = size_.height;
            lines_.push_back({shaped, fromPango(box.width), top, top + lineHeight_ / 2 + baselineDrop * style.size});
            size_ = {style.width > 0 ? style.width : std::max(size_.width, lines_.back().width), top + lineHeight_};
        }
        const bool isRight = style.align == Align::Right || style.align == (isRightToLeft_ ? Align::Start : Align::End);
        const double share = style.align == Align::Centre ? 0.5 : isRight ? 1 : 0;
        for (Line& line : lines_)
            line.left = (size_.width - line.width) * share;
    }

    void drawRuns(cairo_t* canvas, bool inOurFonts, void (*draw)(cairo_t*, PangoFont*, PangoGlyphString*)) const
    {
        for (const Line& line : lines_) {
            double x = line.left;
            for (GSList* entry = line.shaped->runs; entry; entry = entry->next) {
                const auto* run = static_cast<PangoLayoutRun*>(entry->data);
                if (PangoFont* font = run->item->analysis.font; font && isOurs(font) == inOurFonts) {
                    cairo_move_to(canvas, x, line.baseline);
                    draw(canvas, font, run->glyphs);
                }
                x += fromPango(pango_glyph_string_get_width(run->glyphs));
            }
        }
    }

    Layout layout_;
    // Of a text that has too many lines.
    Layout lastLine_;
    std::vector<Line> lines_;
    double lineHeight_;
    Size size_;
    bool isRightToLeft_;
    bool isCut_;
};

} // namespace

std::shared_ptr<const TextLayout> TextLayout::make(const std::string& text, const TextStyle& style)
{
    static std::map<std::pair<std::string, TextStyle>, std::shared_ptr<const TextLayout>> kept;
    static size_t limit = layoutsKept;
    if (kept.size() > limit) {
        std::erase_if(kept, [](const auto& entry) { return entry.second.use_count() == 1; });
        limit = kept.size() + layoutsKept;
    }
    // More bytes than can be shown are neither read nor kept.
    const std::string beginning = text.substr(0, longestCharacter * (mostCharacters + 1));
    auto& layout = kept[{beginning, style}];
    if (!layout)
        layout = std::make_shared<PangoText>(beginning, style);
    return layout;
}
