/*
 * Shows the parts of a live battle's board with the player's own cards: a pack that grows at the
 * press of a button, up to four single cards, and two clocks that run at once and can be started
 * again. Places are fractions of the page's body. The buttons' actions hold references to views of
 * the same page.
 */
#include "core/Language.h"
#include "features/gallery/Gallery.h"
#include "features/gallery/LiveBattleComponents.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "ui/ZNButtonView.h"

using Gallery::say;

namespace {

class LiveBattlePage final : public TabContentView {
public:
    LiveBattlePage()
    {
        std::vector<int> ids = CardUtils::sortCardsWithPower(mainPlayer.cards);
        ids.resize(std::min<std::size_t>(ids.size(), 4));
        addPack(ids);
        // Four cards show every mix: name and stars, name alone, stars alone, neither.
        for (int place = 0; const int id : ids)
            add<LiveBattleCardView>(at(0.45 + 0.15 * place, 0.3),
                                    {.height = 100, .cardId = id, .hasName = place < 2, .hasStars = place++ % 2 == 0});
        addClocks();
    }

private:
    Point at(double across, double down) const
    {
        return {Language.mirrorX(body.left() + across * body.width), body.top() + down * body.height};
    }

    void addPack(const std::vector<int>& ids)
    {
        std::vector<CardFace> cards;
        for (const int id : ids)
            cards.emplace_back(*mainPlayer.card(id));
        auto& pack = add<LiveBattleCardPackView>(
            at(0.18, 0.3), {.cards = cards, .size = {150, 120}, .name = mainPlayer.name, .id = "pack"});
        // The action keeps its own copy of the cards, as the local vector ends with this method.
        // Each press adds the same last card again; without cards it does nothing.
        add<ZNButtonView>(at(0.18, 0.82), {.label = say("One more", "یکی دیگر"), .onRelease = [&pack, cards] {
                                               if (!cards.empty())
                                                   pack.liveBattleAddCard(cards.back());
                                           }});
    }

    void addClocks()
    {
        auto& clock = add<LiveBattleHelpRequestButton>(at(0.45, 0.82), {.id = "helpClock"});
        auto& timer = add<LiveBattleTimer>(at(0.65, 0.82), {.text = Language.adjustNumber(10), .id = "roundTimer"});
        const auto start = [&clock, &timer] {
            clock.startClock(10);
            // Has to come before startTimer, which takes its number of ticks from this value.
            timer.setTimer(10);
            timer.startTimer(Language.adjustNumber(0));
        };
        start();
        add<ZNButtonView>(at(0.87, 0.82), {.label = say("Start", "شروع"), .onRelease = start});
    }
};

} // namespace

void Gallery::addLiveBattlePage(TabBar& bar)
{
    bar.addTab<LiveBattlePage>({say("Live battle", "نبرد زنده")});
}
