#include "features/home/AssignCardScene.h"

#include "core/CommonScenes.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/cards/CardPicker.h"
#include "features/home/HomeCalls.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"

namespace {

// The free cards and the building's own: heroes and strong ones above, and in each row the weakest ready one first.
CardUtils::Rows candidates(const Building& building)
{
    std::vector<int> ids = CardUtils::freeCards(mainPlayer.cards);
    ids.insert(ids.end(), building.assignedCards.begin(), building.assignedCards.end());
    const auto [upper, lower] = CardUtils::splitIntoRows(CardUtils::sortCardKeysWithHeroesFirst(ids));
    return {CardUtils::reverseSortCardKeysWithCooldown(upper), CardUtils::reverseSortCardKeysWithCooldown(lower)};
}

// Nothing waits for it: the workers are in place however it ends, and a captcha may hold it back for long.
void collectMinedGold(BuildingType staffed, bool hadWorkers)
{
    // A load that is under way would bring the gold from before the collection.
    if (!mainPlayer.goldBuilding || gameLoad.isLoading())
        return;
    const Seconds now = serverNow();
    const Seconds former = hadWorkers ? mainPlayer.lastGoldCollectAt.value_or(now) : now;
    // The new workers' yield counts from now.
    if (staffed == BuildingType::gold)
        mainPlayer.lastGoldCollectAt = now;
    // What the former ones have dug may still be there, and has to be offered.
    collectGold({}, [=](const Failure&) {
        if (mainPlayer.lastGoldCollectAt == now)
            mainPlayer.lastGoldCollectAt = former;
    });
}

// Where the player chooses the cards that work in a building.
class AssignCardScene final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body = addNavigationBar({.helpId = 21});
        picker_ = content->add<CardPicker>({}, {.size = body.size(),
                                                .buttonLabel = Language["Accept"],
                                                .buttonId = "accept",
                                                .onAccept = [this] { accept(); },
                                                .onChange = [this] { showFigures(); }});
        power_ = picker_->addFigure(Language["Selected Power"], "selectedPower");
        benefit_ = picker_->addFigure(Language["Card Benefit"], "cardBenefit");
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Did)
            return;
        // The shop comes back without parameters, to the same building.
        if (!params.isAbsent()) {
            const auto visit = params.as<AssignCardParams>();
            const std::string opener = visit.previousScene.empty() ? scenes.previousPath() : visit.previousScene;
            navBar->previousScene = opener.empty() ? HomeParams::scenePath : opener;
            type_ = visit.building;
        }
        const Building* building = mainPlayer.building(type_);
        if (!building)
            return navBar->goBack();
        if (isReturn())
            return;
        navBar->setTitle(building->name());
        picker_->offer({.title = Language["Building card select title"],
                        .rows = candidates(*building),
                        .chosen = building->assignedCards,
                        .limit = building->avilableAssignCard()});
    }

    void showFigures() const
    {
        std::int64_t power = 0;
        for (const int id : picker_->chosen())
            power += mainPlayer.card(id)->power;
        power_->setShortAmount(power);
        benefit_->setShortAmount(Building{type_}.benefitWithAssignedCards(picker_->chosen()));
    }

    void accept()
    {
        // The player may have been sent out of the tribe meanwhile.
        const Building* building = mainPlayer.building(type_);
        if (!building)
            return navBar->goBack();
        const auto didAssign = [type = type_, hadWorkers = !building->assignedCards.empty(),
                                leave = shown.guard([this] { navBar->goBack(); }),
                                busy = activityIndicator.hold(Language["Assigning Cards"])] {
            leave();
            collectMinedGold(type, hadWorkers);
        };
        building->assignCards(picker_->chosen(), didAssign, showFailureOrOfferReload("Assign Cards"));
    }

    BuildingType type_ = BuildingType::gold;
    Ref<CardPicker> picker_;
    Ref<FigureRow> power_;
    Ref<FigureRow> benefit_;
};

} // namespace

std::unique_ptr<Scene> makeAssignCardScene()
{
    return std::make_unique<AssignCardScene>();
}
