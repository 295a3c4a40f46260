/*
 * Copies what a card shows from a base or an owned card, and derives its picture file, stars,
 * frame and text colour. The frame comes from tier(), where being a slot, a veteran level and
 * being a hero are asked in that order before power counts. getFontColor() builds on that number,
 * so the tiers and the colour table have to change together.
 */
#include "features/cards/CardFace.h"

#include "model/Player.h"

namespace {

// The power at which each tier after the first begins.
constexpr std::int64_t tierPowers[] = {50,    150,   250,   500,   750,   1000,  2000, 5000,
                                       10000, 20000, 30000, 40000, 50000, 60000, 70000};
// The same frame as for a power from 750 to 999.
constexpr int slotTier = 5;
constexpr int veteranTier = 16;
constexpr int heroTier = 17;

// Two tiers share one.
constexpr Color fontColors[] = {
    Color::bytes(76, 105, 40), Color::bytes(155, 76, 23),   Color::bytes(117, 117, 117),
    Color::bytes(212, 85, 25), Color::bytes(26, 160, 178),  Color::bytes(78, 17, 12),
    Color::bytes(44, 18, 42),  Color::bytes(230, 230, 230), Color::white(),
};

} // namespace

CardFace::CardFace(const BaseCard& card)
    : baseId(card.id), name(card.name), image(card.image), power(card.power), cooldown(card.cooldown),
      rarity(card.rarity), veteran_level(card.veteran_level), isHero(card.isHero)
{}

CardFace::CardFace(const UserCard& card) : CardFace(card.base())
{
    // Only the power is the owned card's own; the cooldown and the rest stay those of the base
    // card.
    power = card.power;
}

CardFace CardFace::unknown(std::string name, int rarity)
{
    CardFace face;
    face.name = std::move(name);
    face.rarity = rarity;
    return face;
}

CardFace CardFace::slot()
{
    CardFace face;
    face.isSlot = true;
    return face;
}

CardFace CardFace::asSeenByPlayer() const
{
    CardFace face = *this;
    // Having seen or owning the card is enough. Only the picture is taken away, while name, power
    // and rarity stay.
    if (!isHero && !mainPlayer.isSeenCardWithId(baseId) && !mainPlayer.haveCardWithId(baseId))
        face.image.clear();
    return face;
}

std::string CardFace::picture(bool isNewArt) const
{
    const BaseCard kind{.image = image, .isHero = isHero};
    // In the new art all levels of a fruit look like the first. A picture that is no fruit's has only one form.
    if (isNewArt && kind.fruitKey() != kind.image)
        return "Cards/New Characters/" + kind.fruitKey() + " lvl1.png";
    return "Cards/" + kind.picture();
}

int CardFace::starCount() const
{
    constexpr int mostStars = 20;
    return std::min(rarity, mostStars);
}

const char* CardFace::starPicture() const
{
    return veteran_level > 0 ? "CardView/Star.png" : "General/GV-star.png";
}

int CardFace::tier() const
{
    if (isSlot)
        return slotTier;
    if (veteran_level != 0)
        return veteranTier;
    if (isHero)
        return heroTier;
    // Counts the thresholds that the power has reached: 49 gives 0, 50 gives 1, and 70000 or more
    // gives 15. A missing power counts as 0.
    return int(std::ranges::upper_bound(tierPowers, power.value_or(0)) - std::begin(tierPowers));
}

Color CardFace::getFontColor() const
{
    // Tiers 0 to 17 map to the nine colours 0 to 8, so veterans and heroes share the last.
    return fontColors[tier() / 2];
}
