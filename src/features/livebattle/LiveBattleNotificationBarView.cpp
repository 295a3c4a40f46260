/*
 * Keeps a sliding bar in step with the calls that the battle manager holds. Ticket news, a
 * screen's permission and a timer all lead to refresh(), which builds the bar, matches its ticket
 * views to the calls, or hides it. Taps and drags end in settle(), which moves the bar between its
 * two resting places and tells listeners when the state changes. The bar exists only between
 * build() and hide(), so whatever touches it from outside has to check for it first.
 */
#include "features/livebattle/LiveBattleNotificationBarView.h"

#include "core/Constants.h"
#include "features/livebattle/AttackerRequestTicketView.h"
#include "features/livebattle/SceneChange.h"
#include "scene/ScrollView.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Theme.h"

namespace {

constexpr double panelWidth = 150;
constexpr Size tabSize{80, 60};
// Below the middle of the screen, where the home screen has nothing to press.
constexpr double tabY = 62;
constexpr double ticketPitch = AttackerRequestTicketView::size.height + 10;
constexpr int slideTime = 400;

// Of the panel's left edge, astride which the tab sits.
double openX()
{
    return stage.width() - panelWidth;
}

// Half of the tab can be seen.
double peekX()
{
    return stage.width();
}

// The tab reaches 40 to the left of the panel's edge, so with that edge 80 beyond the screen the
// tab is out of sight.
double hiddenX()
{
    return stage.width() + tabSize.width;
}

// The middle of a ticket, with a gap of 10 above it: for a ticket 50 high, slot 0 lies at 35 and
// slot 1 at 95.
double placeOf(int slot)
{
    return slot * ticketPitch + 10 + AttackerRequestTicketView::size.height / 2;
}

} // namespace

LiveBattleNotificationBarView::LiveBattleNotificationBarView()
{
    battleManager.ticketsChanged.connect(life_, [this] { refresh(); });
    sceneChange.ticketBarAllowed.connect(life_, [this](bool isAllowed) {
        isAllowed_ = isAllowed;
        refresh();
    });
    // It lies over whatever the player turns to.
    stage.input.touchEnded.connect(life_, [this](const Touch&) {
        // The flag is cleared at the end of each touch, whatever the state. A touch that drag()
        // has claimed therefore leaves the bar alone, and one that began elsewhere closes it.
        if (!std::exchange(isTouched_, false) && state_ == State::open)
            settle(State::close);
    });
}

void LiveBattleNotificationBarView::refresh()
{
    const auto tickets = battleManager.tickets();
    // When the calls run out the bar slides away, but a screen that doesn't allow it gets rid of
    // it at once.
    if (tickets.empty() || !isAllowed_)
        return hide(isAllowed_ ? Pace::Animated : Pace::AtOnce);
    if (!bar_)
        build();
    refreshTickets(tickets);

    // Once set, this holds until build() clears it: if the attack runs out and a call for help
    // remains, the tab stays white and the glow red.
    isAttack_ |= std::ranges::count(tickets, BattleTicket::Type::attack, &BattleTicket::ticketType) > 0;
    tab_->tint = isAttack_ ? Color::white() : Color(1, 1, 0);
    glow_->tint = isAttack_ ? Color(1, 0, 0) : Color(1, 1, 0);
}

void LiveBattleNotificationBarView::refreshTickets(const std::vector<BattleTicket>& tickets)
{
    // Views are matched by their call and not by their slot. A known one is taken over where it
    // stands, a new one starts in its slot, and those left in the former list are removed below.
    const std::vector<Ref<AttackerRequestTicketView>> former = std::exchange(views_, {});
    for (const BattleTicket& ticket : tickets) {
        const int slot = int(views_.size());
        // A share of the whole time and not a number of seconds: 6 left of 15 gives 0.4. The cast
        // keeps the fraction.
        const double timeLeft = double(battleManager.lifeOf(ticket)) / Constants.LIVE_BATTLE_CHOOSE_TIMEOUT;
        const auto known =
            std::ranges::find_if(former, [&ticket](const auto& view) { return view && view->ticket.isSameAs(ticket); });
        if (known != former.end()) {
            (*known)->showTime(timeLeft, Pace::Animated);
            views_.push_back(*known);
        } else {
            auto& view = list_->add<AttackerRequestTicketView>({panelWidth / 2, placeOf(slot)}, ticket);
            view.onTouch = [this](const Touch& touch) { return drag(touch); };
            // The ticket is captured by value, for the list that it comes from ends with the
            // refresh.
            view.onTap = [this, ticket] { accept(ticket); };
            view.showTime(timeLeft, Pace::AtOnce);
            views_.emplace_back(view);
        }
    }
    for (const auto& view : former)
        if (std::ranges::none_of(views_, [&view](const auto& kept) { return kept.get() == view.get(); }))
            view.remove();
    // Those further down follow a little later.
    for (int slot = 0; const auto& view : views_) {
        const double place = placeOf(slot++);
        // Tickets at rest are left alone, as this runs again each second. The slot has already
        // been counted up when the time is worked out, so the first view takes 530 and the second
        // 660.
        if (view->y == place)
            continue;
        stage.cancel(*view);
        stage.moveTo(*view, {.time = slideTime + slot * 130, .y = place, .easing = Easing::outQuad});
    }
}

void LiveBattleNotificationBarView::build()
{
    // It starts out of sight, and settle() at the end brings it to where the tab peeks out.
    bar_ = stage.topLayer.add<Group>({hiddenX(), stage.height() / 2});
    bar_->id = "ticketBar";
    // Below the banners and the mentor.
    bar_->toBack();
    bar_->onTouch = [this](const Touch& touch) { return drag(touch); };
    const auto toggle = [this] { settle(state_ == State::open ? State::close : State::open); };

    // The tab ends and the panel begins a point beyond the screen's edge, for a wider screen shows as much of the
    // stage.
    auto& tab = bar_->add<Group>({0, tabY});
    tab.id = "ticketTab";
    // From -40, a width of 41 ends at 1, so just the left half of the picture is drawn.
    tab.clip = Rect{-tabSize.width / 2, -tabSize.height / 2, tabSize.width / 2 + 1, tabSize.height};
    tab.onTouch = bar_->onTouch;
    tab.onTap = toggle;
    tab_ = tab.add<Image>({}, {.name = "BattleNotificationBar/Notification.png", .size = tabSize});
    tab.add<Image>({-19, 0}, {.name = "LiveBattle/battle.png", .size = {26, 26}});
    auto& light = bar_->add<Group>({0, tabY});
    light.clip = Rect{-tabSize.width * 2, -tabSize.height * 2, tabSize.width * 2 + 1, tabSize.height * 4};
    // The light is added after the tab and covers it, so touches have to pass through to the tab.
    light.ignoresTouches = true;
    glow_ = light.add<Image>({}, {.name = "BattleNotificationBar/Shining.png"});
    glow_->alpha = 0.1;
    stage.moveTo(*glow_, {.time = 4500, .alpha = 0.8, .iterations = 0, .goesBack = true});

    bar_->add<Shape>({4, 0}, {.size = {panelWidth + 10, stage.height() + 12},
                              .fill = Theme::ink.withAlpha(0.8),
                              .stroke = Color(0.140625, 0.35546875, 0.1875),
                              .strokeWidth = 6,
                              .anchor = Anchor::left});
    auto& list = bar_->add<ScrollView>({panelWidth / 2, 0}, {.size = {panelWidth, stage.height()}, .id = "tickets"});
    // The list's own handler is copied before it is replaced. The start of a touch goes to drag(),
    // so that a finger on the list can pull the bar and doesn't count as a touch elsewhere.
    list.onTouch = [this, scroll = list.onTouch](const Touch& touch) {
        return touch.phase == TouchPhase::Began ? drag(touch) : scroll(touch);
    };
    list.onTap = toggle;
    list_ = list.content;

    // hide() leaves the views of the former bar in here. If they stayed, refreshTickets() could
    // take one over that isn't in the new list.
    views_.clear();
    isAttack_ = false;
    AudioManager.playEffect("Audio/GV-battle.wav");
    // Tied to the life of this bar and not of the view, so that a new bar doesn't add to the
    // timers of those before it.
    stage.every(bar_->life, 1000, [this] { refresh(); });
    settle(State::close);
}

void LiveBattleNotificationBarView::settle(State state)
{
    if (!bar_)
        return;
    const double place = state == State::open ? openX() : peekX();
    if (bar_->x != place) {
        stage.cancel(*bar_);
        stage.moveTo(*bar_, {.time = slideTime, .x = place, .easing = Easing::outQuad});
    }
    // Sliding back after a short drag emits nothing, because the state is the same as before.
    if (std::exchange(state_, state) != state)
        changeState.emit(state);
}

void LiveBattleNotificationBarView::hide(Pace pace)
{
    // The member is emptied first, so a call that comes during the slide finds no bar and builds a
    // new one beside the one that leaves.
    if (const Ref<Group> bar = std::exchange(bar_, {})) {
        leaving_ = bar;
        bar->ignoresTouches = true;
        stage.cancel(*bar);
        stage.moveTo(*bar,
                     {.time = 600, .x = hiddenX(), .easing = Easing::inQuad, .onComplete = [bar] { bar.remove(); }});
        if (std::exchange(state_, State::close) == State::open)
            changeState.emit(State::close);
    }
    // This also cuts short a bar that an earlier call has sent on its way, when bar_ is already
    // empty.
    if (pace == Pace::AtOnce)
        leaving_.remove();
}

// The bar follows the finger sideways, and then goes on in the direction that it had last.
bool LiveBattleNotificationBarView::drag(const Touch& touch)
{
    // It may have gone from under the finger.
    if (!bar_)
        return false;
    if (touch.phase == TouchPhase::Began) {
        isTouched_ = true;
        // The distance is kept for the whole touch: a bar at 800 gripped at 790 gives 10, so a
        // finger at 700 puts it at 710.
        grip_ = bar_->x - touch.position.x;
        trail_ = Queue<double>(4);
        stage.input.setFocus(*bar_);
    } else if (touch.phase == TouchPhase::Moved) {
        // Until the finger has gone further than the drag distance the trail stays empty, and the
        // touch can still be a tap. After that, small movements count too.
        if (trail_.items().empty() && std::abs(touch.position.x - touch.start.x) <= Input::dragDistance)
            return true;
        stage.cancel(*bar_);
        bar_->x = std::clamp(touch.position.x + grip_, openX(), peekX());
        trail_.pushfirst(touch.position.x);
    } else if (!trail_.items().empty()) {
        // The newest place is compared with the oldest one kept: from 720 to 700 the bar opens,
        // from 700 to 720 it closes, and equal places open it. With an empty trail nothing is
        // settled here, which leaves a tap to its own handler.
        settle(trail_.items().front() > trail_.items().back() ? State::close : State::open);
        trail_ = Queue<double>(4);
    }
    return true;
}

void LiveBattleNotificationBarView::accept(const BattleTicket& ticket)
{
    if (ticket.isTutorial())
        return battleManager.removeTickets();
    // It makes way for whatever comes of it.
    settle(State::close);
    battleManager.accept(ticket);
}
