/*
 * Builds the military screen from two tabs that share one page class and differ in their Kind. The
 * page's constructor adds the figures once, and refresh fills in the numbers from the player's
 * building and cards. A change of tribe repaints the page, as lockNotice depends on it.
 */
#include "core/Language.h"
#include "features/home/BuildingPage.h"
#include "model/Card.h"
#include "model/Player.h"
#include "ui/Screen.h"

namespace {

// One of the two military buildings of the player's tribe, with the player's own cards that work in it.
class MilitaryView final : public BuildingPage {
public:
    struct Kind {
        BuildingType type;
        const char* heading;
        const char* icon;
        const char* picture;
    };

    explicit MilitaryView(const Kind& kind)
        : BuildingPage(kind.picture, Building{kind.type}.description()), type_(kind.type),
          power_(addFigure(Language[kind.heading], kind.icon, "power")),
          cardBenefit_(addFigure(Language["Card Benefit"], "General/GV-star.png", "cardBenefit"))
    {
        addFigure(Language["status"], "General/GV-tick.png", "status").value->setText(Language["Strong"]);
        addWorkers(type_);
        // Bound to the page's life, so that no repaint reaches a page that is gone.
        mainPlayer.tribeChanged.connect(life, [this] { repaint(Pace::AtOnce); });
    }

private:
    // The newcomers' chat room counts as a tribe here.
    std::optional<std::string> lockNotice() const override
    {
        // An empty result leaves the page open; a text locks it and says why.
        if (mainPlayer.tribe)
            return {};
        return Language["Military Is Not Available"];
    }

    void refresh(Pace) override
    {
        // The player must have a building of this type when this runs.
        const Building& building = *mainPlayer.building(type_);
        showBuilding(building);
        const std::int64_t benefit = building.benefitFromAssignedCards();
        // Both pages begin with the best attack.
        const std::string power = Language.shortAmount(Card.maxAttackPowerOfPlayer(mainPlayer));
        // Attack and benefit stand side by side and are not added up; the benefit also has its own
        // row below.
        power_.value->setText(concat(power, " + ", Language.amount(benefit)));
        cardBenefit_.setAmount(benefit);
    }

    BuildingType type_;
    // Members are initialised in the order of declaration, and each of these two adds a row.
    // Swapping them would swap the rows on the page.
    FigureRow& power_;
    FigureRow& cardBenefit_;
};

constexpr MilitaryView::Kind defense{BuildingType::defensive, "current defense", "Buildings/GV-defence-icon.png",
                                     "Buildings/GV-Defence.png"};
constexpr MilitaryView::Kind attack{BuildingType::offensive, "current attack", "Buildings/GV-attack-icon.png",
                                    "Buildings/GV-Attack.png"};

class Military final : public Screen {
    void create(const SceneParams&) override
    {
        addTabBar();
        addChatButton();
        bar->addTab<MilitaryView>({.label = Language["Defense"], .helpId = 26}, defense);
        bar->addTab<MilitaryView>({.label = Language["Offense"], .helpId = 25}, attack);
    }
};

} // namespace

std::unique_ptr<Scene> makeMilitary()
{
    return std::make_unique<Military>();
}
