/*
 * Works out how little must be painted. By comparing two frames, changesSince finds the patches of
 * the window that differ; for a given area, partsIn finds which items show there and leaves out
 * what solid items above them hide. Both weigh pixels against the number of draws through the same
 * cost.
 */
#include "platform/Frame.h"

namespace {

// How far ahead an item is sought that came after others in the last frame.
constexpr std::ptrdiff_t farthestMove = 100;
// One more thing to draw costs about as much as this many pixels.
constexpr double callCost = 6'000;

// Joins it with others as long as one larger patch costs less than two.
void addPatch(std::vector<Rect>& patches, Rect patch)
{
    if (patch.isEmpty())
        return;
    const auto isCheaperJoined = [&](const Rect& other) {
        return patch.joined(other).area() <= patch.area() + other.area() + callCost;
    };
    // The search starts afresh after each join, since the grown patch may now be worth joining
    // with one that was too far off before. Two patches of 50 by 50 with a gap of 10 between them
    // become one: 5500 is less than 5000 plus the cost of a call.
    for (auto other = patches.begin(); (other = std::ranges::find_if(patches, isCheaperJoined)) != patches.end();) {
        patch = patch.joined(*other);
        patches.erase(other);
    }
    patches.push_back(patch);
}

bool isMaskEdge(const DrawItem& item)
{
    return std::holds_alternative<MaskBegin>(item.content) || std::holds_alternative<MaskEnd>(item.content);
}

} // namespace

std::vector<Frame::Part> Frame::partsIn(const Rect& area) const
{
    std::vector<Part> parts;
    std::vector<Rect> covers;
    // From front to back, so that `covers` holds just the solid areas above the item at hand. Its
    // own is added afterwards, or it would hide itself.
    for (size_t item = list.size(); item-- > 0;) {
        addUncovered(parts, {item, areas[item].overlap(area)}, covers);
        if (const Rect cover = solid[item].overlap(area); !cover.isEmpty())
            covers.push_back(cover);
    }
    std::ranges::reverse(parts);
    return parts;
}

void Frame::addUncovered(std::vector<Part>& parts, const Part& part, std::span<const Rect> covers) const
{
    const auto& [item, area] = part;
    if (area.isEmpty())
        return;
    for (; !covers.empty(); covers = covers.subspan(1)) {
        const Rect hidden = covers.front().overlap(area);
        if (hidden == area)
            return;
        // A mask is laid once, over all that it masks.
        if (hidden.area() < callCost || isMaskEdge(list[item]))
            continue;
        // Full-width strips above and below the hidden part, and short ones beside it. A hole of
        // 100 by 100 in the middle of 200 by 200 leaves 30000 of 40000 pixels. Empty strips fall
        // out in the call, and each strip is tested only against the covers that remain.
        for (const Rect& strip : {Rect::spanning({area.left(), area.top()}, {area.right(), hidden.top()}),
                                  Rect::spanning({area.left(), hidden.top()}, {hidden.left(), hidden.bottom()}),
                                  Rect::spanning({hidden.right(), hidden.top()}, {area.right(), hidden.bottom()}),
                                  Rect::spanning({area.left(), hidden.bottom()}, {area.right(), area.bottom()})})
            addUncovered(parts, {item, strip}, covers.subspan(1));
        return;
    }
    parts.push_back(part);
}

std::vector<Rect> Frame::changesSince(const Frame& last) const
{
    std::vector<Rect> patches;
    size_t next = 0;
    const auto dropUntil = [&](size_t kept) {
        for (; next < kept; ++next)
            addPatch(patches, last.areas[next]);
    };
    // Both lists are walked forwards together. If the last frame had A, B, C and this one has A,
    // C, then C is found one place further on, and B's old area becomes a patch. An item not found
    // within reach counts as new.
    for (size_t item = 0; item < list.size(); ++item) {
        const auto from = last.list.begin() + next;
        const auto limit = from + std::min(farthestMove, last.list.end() - from);
        const auto same = std::find(from, limit, list[item]);
        if (same == limit) {
            addPatch(patches, areas[item]);
        } else {
            dropUntil(same - last.list.begin());
            ++next;
        }
    }
    // Whatever is left of the last frame has vanished, so its places must be painted over.
    dropUntil(last.list.size());
    return patches;
}
