#include "data/HeroSeries.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr int lastLinearCooldownLevel = 41;
constexpr int limitToPowerRatio = 10;

// An attribute grows along a straight line.
struct Growth {
    double start = 0;
    double step = 0;

    void fields(Fields& f)
    {
        f("start", start);
        f("step", step);
    }

    // Exact to the hundredth, so that a whole number is never rounded away from itself.
    double at(int level) const { return std::round((start + step * level) * 100) / 100; }
};

struct Hero {
    HeroType heroType = HeroType::Power;
    int cooldownUnit = 0;
    Growth power{};
    Growth wisdom{};
    Growth blessing{};
    bool roundsUp = false;
    // How closely the power limit follows the whole steps of the power attribute: 0 not at all, 1 in proportion.
    double unevenness = 0;
    // At some levels; the others lie on a curve through these.
    std::map<int, std::int64_t> powerLimits{};
    // The last level has a round limit, and so a power of its own.
    std::int64_t topPower = 0;
    std::int64_t topPowerLimit = 0;

    void fields(Fields& f)
    {
        f("heroType", heroType);
        f("cooldownUnit", cooldownUnit);
        f("powerAttribute", power);
        f("wisdomAttribute", wisdom);
        f("blessingAttribute", blessing);
        f("roundsUp", roundsUp);
        f("unevenness", unevenness);
        f("powerLimits", powerLimits);
        f("topPower", topPower);
        f("topPowerLimit", topPowerLimit);
    }

    int attribute(const Growth& growth, int level) const
    {
        return int(roundsUp ? std::ceil(growth.at(level)) : std::floor(growth.at(level)));
    }

    int cooldown(int level) const
    {
        return level <= lastLinearCooldownLevel ? cooldownUnit * level : cooldownUnit * (level + 8) * (level + 8) / 60;
    }
};

// Power limits grow nearly as a power of the level, so on logarithmic axes a gentle curve joins the known ones.
class PowerCurve {
public:
    explicit PowerCurve(const Hero& hero) : hero_(hero)
    {
        for (const auto& [level, limit] : hero.powerLimits)
            knots_.push_back({std::log(level), std::log(double(limit) / stepFactor(level))});
    }

    std::int64_t limitAt(int level) const
    {
        return std::llround(std::exp(cubicAt(std::log(level))) * stepFactor(level));
    }

private:
    struct Knot {
        double x;
        double y;
    };

    double stepFactor(int level) const
    {
        return std::pow(hero_.attribute(hero_.power, level) / hero_.power.at(level), hero_.unevenness);
    }

    // The cubic through the two knots on either side, or the four at that end.
    double cubicAt(double x) const
    {
        constexpr std::ptrdiff_t count = 4;
        const auto next = std::ranges::upper_bound(knots_, x, {}, &Knot::x) - knots_.begin();
        const auto first = std::clamp<std::ptrdiff_t>(next - count / 2, 0, std::ssize(knots_) - count);
        const auto near = std::span(knots_).subspan(first, count);
        double y = 0;
        for (const Knot& knot : near) {
            double weight = 1;
            for (const Knot& other : near)
                if (&other != &knot)
                    weight *= (x - other.x) / (knot.x - other.x);
            y += weight * knot.y;
        }
        return y;
    }

    const Hero& hero_;
    std::vector<Knot> knots_;
};

// A regular card of level r has the power limit 45 × 2^(1.7 r). This gives r for any limit, to the hundredth.
double virtualRarity(std::int64_t powerLimit)
{
    return std::round(std::log2(double(powerLimit) / 45) / rarityExponent * 100) / 100;
}

int potionLimit(const Json& firstLimits, int level)
{
    return level <= firstLimits.size() ? firstLimits[level - 1].integer() : 8 * (level + 4) * (level + 4) / 49 * 50;
}

} // namespace

std::vector<BaseCard> heroLevels(const Fruit& fruit, const Json& cardsFile)
{
    const auto hero = cardsFile["heroes"][fruit.name].as<Hero>();
    const Json& firstPotionLimits = cardsFile["firstPotionLimits"];
    const PowerCurve curve(hero);
    std::vector<BaseCard> cards;
    for (int level = 1; level <= fruit.maxLevel; ++level) {
        const bool isTop = level == fruit.maxLevel;
        const std::int64_t powerLimit = isTop ? hero.topPowerLimit : curve.limitAt(level);
        cards.push_back({.virtualRarity = virtualRarity(powerLimit),
                         .power = isTop ? hero.topPower : powerLimit / limitToPowerRatio,
                         .powerLimit = powerLimit,
                         .cooldown = hero.cooldown(level),
                         .hero_type = int(hero.heroType) + 1,
                         .isHero = true,
                         .heroType = hero.heroType,
                         .powerAttribute = hero.attribute(hero.power, level),
                         .wisdomAttribute = hero.attribute(hero.wisdom, level),
                         .blessingAttribute = hero.attribute(hero.blessing, level),
                         .potion_limit = potionLimit(firstPotionLimits, level),
                         .rigJson = fruit.name + ".json"});
    }
    return cards;
}
