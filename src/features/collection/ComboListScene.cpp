#include "core/Language.h"
#include "data/GameData.h"
#include "features/collection/ComboCardsView.h"
#include "features/navigation/CardScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/Screen.h"
#include "ui/SideList.h"

namespace {

constexpr int helpId = 36;
constexpr int scrollTime = 100;

bool isDiscovered(const CardCombo& combo)
{
    return std::ranges::count(mainPlayer.availableIdsOfComboSet, combo.id) > 0;
}

// All combos, those that the player has yet to discover faded, and beside them the chosen one.
class ComboListScene final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect body =
            addNavigationBar({.title = Language["Combo"], .helpId = helpId, .previousScene = CardsParams::scenePath});
        const auto onChoose = [this](int index) { detail_->setValue(combos_[index], isDiscovered(combos_[index])); };
        comboList_ = content->add<SideList>({}, {.body = body, .onChoose = onChoose, .id = "combos"});
        detail_ = content->add<ComboCardsView>(comboList_->rest().centre(), comboList_->rest().size());

        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "highlightPotion",
                            [this](const TutorialStep& step, Action done) { highlightPotion(step, done); });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        showCombos();
        int row = 0;
        if (!params.isAbsent()) {
            const auto [previousScene, newComboDiscovered] = params.as<ComboListParams>();
            navBar->previousScene = previousScene.empty() ? CardsParams::scenePath : previousScene;
            row = newComboDiscovered ? rowOfLatest() : comboList_->chosen().value_or(rowOfLatest());
        }
        comboList_->table->scrollToRow(row, scrollTime);
        // By a timer of its own, since a finger may stop the scrolling.
        stage.after(shown, scrollTime, [this, row] { comboList_->choose(row); });
    }

    void showCombos()
    {
        combos_.clear();
        std::vector<SideList::Row> rows;
        for (const auto& [id, combo] : gameData.cardComboData()) {
            combos_.push_back(combo);
            rows.push_back({.name = combo.name,
                            .icon = "Combos/icons/" + combo.smallImage,
                            .iconSize = {35, 34},
                            .isFaded = !isDiscovered(combo)});
        }
        comboList_->showRows(std::move(rows));
    }

    // Of the combo that was discovered last; the first row if there is none.
    int rowOfLatest() const
    {
        const std::vector<int>& known = mainPlayer.availableIdsOfComboSet;
        const auto found = known.empty() ? combos_.end() : std::ranges::find(combos_, known.back(), &CardCombo::id);
        return found == combos_.end() ? 0 : int(found - combos_.begin());
    }

    // The list has chosen its row by then. It chooses it again, for a combo that is still unknown then hides its price.
    void highlightPotion(const TutorialStep& step, const Action& done)
    {
        stage.after(shown, 2 * scrollTime, [this, step, done] {
            comboList_->choose(rowOfLatest());
            TutorialManager2.processInformativeTutorial(step, [this, ring = detail_->highlightPotion(), done] {
                if (ring) {
                    ring.remove();
                    comboList_->choose(rowOfLatest());
                }
                done();
            });
        });
    }

    // In the order of the rows.
    std::vector<CardCombo> combos_;
    Ref<SideList> comboList_;
    Ref<ComboCardsView> detail_;
};

} // namespace

std::unique_ptr<Scene> makeComboListScene()
{
    return std::make_unique<ComboListScene>();
}
