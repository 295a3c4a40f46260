/*
 * Lays the cards of a large pack in a row that scrolls sideways and deals them in one by one.
 * `show` builds everything in the `Will` phase: the navigation bar comes first, and `addCards`
 * fills the area that it leaves. A pack from the shop leads back there and can be bought again
 * from the bar, while a bundle's leads home. The functions at the end make the scene and sample
 * parameters from the player's own cards.
 */
#include "core/Language.h"
#include "features/cards/CardView.h"
#include "features/shop/PackScenes.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "scene/ScrollView.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Screen.h"
#include "ui/ShopParams.h"

namespace {

constexpr double gap = 10;
constexpr double newArtHeight = 200;
// From one card's entrance to the next one's.
constexpr int dealPause = 120;

// The cards of a large pack, in a row that scrolls. A visit without parameters finds the last one.
class ReceivedScene final : public Screen {
    void show(Phase phase, const SceneParams& params) override
    {
        // `navBar` tells whether the screen has been built. If so, a visit without parameters
        // leaves the cards as they are.
        if (phase != Phase::Will || (params.isAbsent() && navBar))
            return;
        const auto received = params.as<ReceivedParams>();
        const Rect body =
            addNavigationBar({.title = Language["Pack Purchased"],
                              .previousScene = received.isBundle ? HomeParams::scenePath : ShopParams::scenePath,
                              .purgeOnFinish = true,
                              .callbackFunction = received.callbackFunction});
        AudioManager.playEffect("Audio/GV-reveal.wav");
        addCards(received.items, body);
        if (!received.isBundle)
            navBar->add<ZNButtonView>({96, TopBar::centreY},
                                      {.size = {92, 30},
                                       .label = Language["Buy Again"],
                                       .onRelease = [item = received.shopItem] { item.buyAgain(); }});
    }

    void addCards(const std::vector<int>& cardIds, const Rect& body)
    {
        auto& scroller = content->add<ScrollView>({}, {.size = body.size(),
                                                       .axis = Axis::Horizontal,
                                                       .isReversed = Language.isLanguageRightToLeft(),
                                                       .id = "receivedCards"});
        // Art of the new series has a fixed height; the other cards fill the body except for a gap
        // above and below, so a body of 260 gives 240.
        const double height = CardView::showNewSeriesOfCards() ? newArtHeight : body.height - 2 * gap;
        auto& row = scroller.content.add<Group>({0, body.height / 2});
        // Grows with the row and ends with a margin on both sides: three cards 100 wide make 10 +
        // 3 * 110 = 340.
        double length = gap;
        for (const int cardId : cardIds) {
            auto& card = row.add<CardView>({}, {.size = CardSize::big, .cardId = cardId, .cardHeight = height});
            // `length` is still the card's near edge here, so the first card of 100 has its centre
            // at 10 + 50 = 60, counted from the side where the language begins.
            card.x = Language.mirrorX(length + card.width() / 2);
            length += card.width() + gap;
            // The delay grows with the card's index in the row: the third one starts after 2 * 120
            // = 240 ms.
            stage.moveFrom(card, {.time = 350,
                                  .delay = dealPause * row.indexOf(card),
                                  .y = 40,
                                  .scale = 0.6,
                                  .alpha = 0,
                                  .easing = Easing::outBack});
        }
        // Needs the final length. A row of 340 in a body of 480 moves in by 70 to stand in the
        // middle; one longer than the body gets 0 and begins at the edge.
        row.x = Language.mirrorX(std::max(0.0, body.width - length) / 2);
        scroller.setScrollLength(length);
    }
};

} // namespace

std::unique_ptr<Scene> makeReceivedScene()
{
    return std::make_unique<ReceivedScene>();
}

SceneParams sampleReceivedScene()
{
    return ReceivedParams{.items = CardUtils::idsOf(mainPlayer.cards), .shopItem = {ShopItemId::TwentyCardPack}};
}
