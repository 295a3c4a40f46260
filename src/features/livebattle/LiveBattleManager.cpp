/*
 * Keeps the player's live battles by id, knows which one is current, and carries changes between
 * the server, the player and the board. Every way in fills a battle and passes through begin(),
 * which starts it and makes it current; the real ones go through enter(), which also opens the
 * board. What the player does in a practice is settled here at once, while in a real battle it
 * goes to the server. Listeners learn of a change by the battle's id. Calls to battles are tickets
 * in a list of their own, and one with a recivedTime of 0 is closed but still known.
 */
#include "features/livebattle/LiveBattleManager.h"

#include "base/Strings.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Enumerations.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "features/battle/Opponents.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/BattleNews.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/SceneChange.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "rules/Amounts.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"

#include <charconv>

namespace {

// Whatever a refusal says.
constexpr Seconds longestRest = day;

bool isOnBoard()
{
    return scenes.currentPath() == LiveBattleParams::scenePath;
}

// The seconds that the card must still rest, if that is why the server has refused it.
std::optional<Seconds> restNamedIn(std::string_view text, int cardId)
{
    // The text must name the card first and the seconds second, with only the known words after
    // them. For card 12, a text with 12, then 340 and "seconds is passed" gives 340; for another
    // card it gives nothing.
    std::int64_t numbers[2] = {};
    for (std::int64_t& number : numbers) {
        // Without a digit the search gives npos, which the minimum turns into the whole length.
        // The text is then empty, and the parsing below fails as it should.
        text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // A number too large for 64 bits ends here too.
        if (error != std::errc())
            return {};
        text.remove_prefix(end - text.data());
    }
    const auto [named, rest] = numbers;
    const bool isMeant = named == cardId && trimmed(text) == "seconds is passed";
    return isMeant ? std::optional(std::min<Seconds>(rest, longestRest)) : std::nullopt;
}

// Power raises the cards that the player has placed. The other abilities show only after a battle.
void usePracticeAbility(LiveBattle& battle, LiveBattle::AbilityType type)
{
    LiveBattle::Ability ability{.ownerId = battle.playerId, .teamId = battle.ownerTeamId, .type = type};
    const auto* hero = battle.cardOf(battle.playerId, LiveBattles::heroRound);
    if (hero && type == LiveBattle::AbilityType::Power) {
        // With a share of 0.2, a card of 100 is raised by about 20. The benefit adds up the whole
        // amounts kept for each card, so the two agree.
        const double share = hero->card.base().powerAttribute * Constants.Hero_FakePowerModifier;
        for (const LiveBattle::PlayedCard& played : battle.cardsOf(battle.playerId))
            if (played.round != LiveBattles::heroRound)
                ability.benefit += double(ability.raisedCards[played.card.id] = wholeAmount(share * played.card.power));
    }
    // Recorded even if no card was raised; the lesson waits for just this entry.
    battle.use(ability);
}

} // namespace

LiveBattleManager::LiveBattleManager()
{
    opponents.attackedOnline.connect(life_, [this](const Opponent& opponent) { attackTo(opponent); });
    // The loading scene closes all tickets, so the call below finds none to answer. Elsewhere it
    // sends the answers that were held back while the board was open.
    sceneChange.ticketBarAllowed.connect(life_, [this](bool) {
        if (scenes.currentPath() == LoadingParams::scenePath)
            removeTickets();
        acknowledgeTickets();
    });
}

LiveBattle* LiveBattleManager::find(int battleId)
{
    return findRow(battles_, battleId);
}

LiveBattle& LiveBattleManager::battleWithId(int battleId)
{
    // A known id gives back the same battle with all that it holds, so a repeated reply doesn't
    // replace it with an empty one.
    return battles_.try_emplace(battleId, battleId, mainPlayer.id).first->second;
}

void LiveBattleManager::hearResultsAgain()
{
    // enter() reads this flag too, so these battles can be entered again.
    for (auto& [id, battle] : battles_)
        battle.isFinished = false;
}

void LiveBattleManager::reset()
{
    life.renew();
    tickets_.clear();
    ticketsChanged.emit();
    battles_.clear();
    currentId_ = 0;
}

// ---- Ways to the board.

void LiveBattleManager::begin(LiveBattle& battle, Seconds createdAt)
{
    battle.start(Constants, createdAt);
    currentId_ = battle.id;
    // What is said in it from now on is read after it.
    MessagePipe.battleMessages = {};
}

LiveBattle& LiveBattleManager::beginPractice(const std::string& enemyName, Seconds createdAt)
{
    constexpr int practiceId = -1;
    // Otherwise battleWithId() would return the last practice, with its cards still played.
    forget(practiceId);
    LiveBattle& battle = battleWithId(practiceId);
    battle.ownerTeamId = mainPlayer.id;
    battle.mainFriendName = mainPlayer.name;
    battle.mainEnemyId = -1;
    battle.mainEnemyName = enemyName;
    begin(battle, createdAt);
    return battle;
}

void LiveBattleManager::enter(LiveBattle& battle, Seconds createdAt)
{
    // After several lost replies the way in may open too late.
    if (battle.isFinished)
        return;
    // The scene's parameters name no battle, so the current one must be set before the board
    // opens.
    begin(battle, createdAt);
    scenes.gotoScene(LiveBattleParams{});
}

void LiveBattleManager::enterDuel(int battleId, int enemyId, const std::string& enemyName, std::int64_t helpCost,
                                  Seconds createdAt)
{
    // Both the one who attacks and the one who accepts an attack come here, and each sees himself
    // as the head of the own team.
    LiveBattle& battle = battleWithId(battleId);
    battle.ownerTeamId = mainPlayer.id;
    battle.mainFriendName = mainPlayer.name;
    battle.mainEnemyId = enemyId;
    battle.mainEnemyName = enemyName;
    battle.helpCost = helpCost;
    enter(battle, createdAt);
}

void LiveBattleManager::attackTo(const Opponent& opponent)
{
    // The one of the lesson, who waits on the board.
    if (opponent.isPractice())
        return scenes.gotoScene(LiveBattleParams{});
    // Both callbacks keep a copy of this hold, so the indicator outlasts this method while the
    // request is under way.
    const auto busy = activityIndicator.hold(Language["CheckingOpponentStatus"]);
    const auto open = [this, busy, id = opponent.id, name = opponent.name](const Json& data) {
        enterDuel(data["battle_id"].integer(), id, name, data["help_cost"].int64(),
                  data["created_at"].int64(serverNow()));
    };
    // The status is the one that the player saw when he attacked. If the opponent was already
    // shown as busy, a plain message will do; otherwise the failure is shown. After that the list
    // of opponents is corrected.
    const auto fail = [busy, id = opponent.id, status = opponent.status](const Failure& failure) {
        const bool isBusy = failure.text == "Opponent is BUSY";
        if (isBusy && status == Opponent::Status::busy)
            showSimpleDialog("Busy", "opponent is busy!");
        else
            showFailure("Live-battle Request Error")(failure);
        if (failure.text == "opponent is no longer online!")
            opponents.changeStatus(id, Player_Status_Offline);
        if (isBusy)
            opponents.changeStatus(id, Player_Status_Busy);
    };
    network.request({.path = API_Live_Battle,
                     .body = {{"opponent_id", opponent.id}},
                     .onFailure = fail,
                     .onReply = open,
                     .required = {"battle_id"},
                     .isRepeatable = true});
}

void LiveBattleManager::accept(const BattleTicket& ticket)
{
    if (ticket.isTutorial())
        return;
    ticket.ticketType == BattleTicket::Type::attack ? acceptAttack(ticket) : acceptHelp(ticket);
}

void LiveBattleManager::acceptAttack(const BattleTicket& ticket)
{
    const auto busy = activityIndicator.hold(Language["WaitForBattle"]);
    // The ticket is copied, since removeTickets() changes the list that it may come from.
    const auto open = [this, busy, ticket](const Json& data) {
        removeTickets();
        // If the server names no time, the battle counts from the call. The copy still has that
        // time, though the listed ticket has just been set to 0.
        enterDuel(ticket.battleId, ticket.mainEnemyId, ticket.mainEnemyName, data["help_cost"].int64(),
                  data["created_at"].int64(ticket.recivedTime));
    };
    network.request({.path = API_LiveBattleChoose,
                     .body = {{"battle_id", ticket.battleId}, {"choice", 1}},
                     .onFailure = closeIfRefused(ticket, "Live-battle ack Error"),
                     .onReply = open,
                     .isRepeatable = true});
}

void LiveBattleManager::acceptHelp(const BattleTicket& ticket)
{
    const auto busy = activityIndicator.hold(Language["WaitForBattle"]);
    const auto open = [this, busy, ticket](const Json& data) {
        removeTickets();
        LiveBattle& battle = battleWithId(ticket.battleId);
        // The player fights in the caller's team here, so the team has the caller's id, and the
        // caller joins as a participant of it.
        battle.cameForHelp = true;
        battle.ownerTeamId = ticket.callerId;
        battle.mainFriendName = ticket.callerName;
        battle.mainEnemyId = ticket.mainEnemyId;
        battle.mainEnemyName = ticket.mainEnemyName;
        battle.join({ticket.callerId, ticket.callerName, ticket.callerId});
        // What was played before he came is taken in before the board opens.
        takeBattleSoFar(data);
        enter(battle, data["created_at"].int64(ticket.recivedTime));
    };
    network.request({.path = API_LiveBattleHelpJoin,
                     .body = {{"battle_id", ticket.battleId}, {"mainEnemy", ticket.mainEnemyId}},
                     .onFailure = closeIfRefused(ticket, "Live-battle help Error"),
                     .onReply = open,
                     .isRepeatable = true});
}

// Without an answer, the player can follow the call again.
FailureCallback LiveBattleManager::closeIfRefused(const BattleTicket& ticket, const std::string& title)
{
    return [this, ticket, title](const Failure& failure) {
        // Closed by its time and not erased, so that addTicket() still knows it and the same call
        // can't open again.
        for (BattleTicket& known : tickets_)
            if (known.isSameAs(ticket) && !failure.isUnanswered)
                known.recivedTime = 0;
        ticketsChanged.emit();
        showFailure(title)(failure);
    };
}

// ---- Calls to battles.

Seconds LiveBattleManager::lifeOf(const BattleTicket& ticket) const
{
    // Take a timeout of 30 and a lesson's ticket received at 1000 and paused at 1005. At 1010 it
    // has 20 seconds left plus 5 of pause, so it stays at the 25 it had when the pause began.
    // Other tickets run on.
    const Seconds pause = ticket.isTutorial() && pausedAt_ ? serverNow() - *pausedAt_ : 0;
    return std::max<Seconds>(secondsLeft(ticket.recivedTime + Constants.LIVE_BATTLE_CHOOSE_TIMEOUT) + pause, 0);
}

// Until live battles are switched on, the server may call as it likes. It may also call to the battle that the player
// has entered another way.
std::vector<BattleTicket> LiveBattleManager::tickets() const
{
    const bool isOn = settings[Setting::liveBattleIsOn].boolean();
    std::vector<BattleTicket> open;
    // The list itself also holds closed and expired tickets; they are left out only here.
    std::ranges::copy_if(tickets_, std::back_inserter(open), [this, isOn](const BattleTicket& ticket) {
        return (ticket.isTutorial() || (isOn && ticket.battleId != currentId_)) && lifeOf(ticket) > 0;
    });
    return open;
}

void LiveBattleManager::addTicket(BattleTicket ticket)
{
    const bool isAttack = ticket.ticketType == BattleTicket::Type::attack;
    const bool isKnown =
        std::ranges::any_of(tickets_, [&ticket](const BattleTicket& known) { return known.isSameAs(ticket); });
    // A call for help that comes while the board is open is dropped and not remembered, so it can
    // be added if it comes again later. An attack is kept, but acknowledgeTickets() doesn't answer
    // it until the board is left.
    if (isKnown || (!isAttack && isOnBoard()))
        return;
    // 0 would mean a closed ticket, so one that comes without a time starts now.
    if (ticket.recivedTime == 0)
        ticket.recivedTime = serverNow();
    tickets_.push_back(std::move(ticket));
    acknowledgeTickets();
    ticketsChanged.emit();
}

void LiveBattleManager::removeTickets()
{
    // A lesson's ticket is forgotten entirely, so the same one can be added again. The others stay
    // known as closed.
    std::erase_if(tickets_, [](const BattleTicket& ticket) { return ticket.isTutorial(); });
    for (BattleTicket& ticket : tickets_)
        ticket.recivedTime = 0;
    pausedAt_.reset();
    ticketsChanged.emit();
}

void LiveBattleManager::pauseTickets()
{
    // A second call must not move the start of the pause, or the ticket would lose the time in
    // between.
    if (!pausedAt_)
        pausedAt_ = serverNow();
}

void LiveBattleManager::acknowledgeTickets()
{
    if (isOnBoard())
        return;
    for (BattleTicket& ticket : tickets_) {
        const bool isDue =
            ticket.ticketType == BattleTicket::Type::attack && !ticket.isTutorial() && lifeOf(ticket) > 0;
        // The mark is set before the request goes out, and only on a ticket that is due, so
        // repeated calls of this method answer each ticket once.
        if (isDue && !std::exchange(ticket.isAcknowledged, true))
            network.request({.path = API_LiveBattleAck,
                             .body = {{"battle_id", ticket.battleId}, {"already_in_game", "0"}},
                             .onFailure =
                                 [](const Failure& failure) {
                                     // A refusal passes silently; only silence from the server is
                                     // reported.
                                     if (failure.isUnanswered)
                                         showSimpleDialog("Live Battle", "Failed to call live battle ack");
                                 },
                             .isRepeatable = true});
    }
}

void LiveBattleManager::takeCallForHelp(LiveBattle& battle, int ownerId, Seconds at)
{
    // A call that the battle doesn't take costs no gold and gives no ticket more time.
    if (!battle.callForHelp(Constants, ownerId, at))
        return;
    // A player who is still awaited gets time too.
    for (BattleTicket& ticket : tickets_)
        if (ticket.battleId == battle.id && ticket.ticketType == BattleTicket::Type::attack &&
            at < ticket.recivedTime + Constants.LIVE_BATTLE_CHOOSE_TIMEOUT)
            ticket.recivedTime = at;
    ticketsChanged.emit();
    // Gold can't fall below zero: with a price of 500 and 300 in hand, 300 are taken. A practice
    // doesn't come through here and costs nothing.
    if (ownerId == mainPlayer.id)
        mainPlayer.gold -= std::min<std::int64_t>(battle.helpCost, mainPlayer.gold);
    changed.emit(battle.id);
}

// ---- What the player does on the board.

void LiveBattleManager::sendSelectedCardToBattle(int cardId)
{
    LiveBattle* battle = current();
    const UserCard* card = mainPlayer.card(cardId);
    if (!battle || !card)
        return;
    // The hero has a round of his own at any time; another card needs a next round, and without
    // one nothing is sent.
    const auto round = card->isPlayersHero() ? LiveBattles::heroRound : battle->nextRound(serverNow());
    if (!round || !battle->play({*card, mainPlayer.id, battle->ownerTeamId, *round}))
        return;
    // The card lies on the board before the server has agreed. If it refuses, takeRefusal() takes
    // the card back.
    changed.emit(battle->id);
    if (battle->isPractice())
        return;
    network.request(
        {.path = API_Live_Battle_SetCard,
         .body = {{"battle_id", battle->id}, {"card", cardId}, {"round", *round}},
         .onFailure = [this, id = battle->id, cardId](const Failure& failure) { takeRefusal(id, cardId, failure); },
         .onReply =
             [cardId](const Json& data) {
                 // The card is looked up again, since the player's cards may have changed before
                 // the reply. Without a time in the reply the old one stays.
                 if (UserCard* sent = mainPlayer.card(cardId))
                     sent->setLastUsageDate(data["last_used_at"].int64(sent->lastUsageDate));
             },
         .isRepeatable = true});
}

void LiveBattleManager::takeRefusal(int battleId, int cardId, const Failure& failure)
{
    const auto rest = restNamedIn(failure.text, cardId);
    if (UserCard* card = mainPlayer.card(cardId); card && rest) {
        // Set to now first, so that cooldownRemaining() gives the full rest. If that is 600 and
        // the server names 200, the last use is then moved 400 seconds back, and 200 remain.
        card->setLastUsageDate(serverNow());
        card->setLastUsageDate(serverNow() - (card->cooldownRemaining() - *rest));
    }
    // Found by its id, not through current(), because the player may be in another battle by now.
    if (LiveBattle* battle = find(battleId)) {
        battle->takeBack(cardId);
        changed.emit(battleId);
    }
}

void LiveBattleManager::requestHelp(FailureCallback onFailure)
{
    if (LiveBattle* battle = current(); battle && battle->isPractice()) {
        battle->callForHelp(Constants, mainPlayer.id, serverNow());
        return changed.emit(battle->id);
    }
    // The id is the one at the time of asking, so a late reply charges for the right battle, or
    // does nothing if that is gone.
    const auto grant = [this, id = currentId_](const Json&) {
        if (LiveBattle* battle = find(id))
            takeCallForHelp(*battle, mainPlayer.id, serverNow());
    };
    network.request({.path = API_Live_Battle_help_,
                     .body = {{"battle_id", currentId_}},
                     .onFailure = std::move(onFailure),
                     .onReply = grant});
}

void LiveBattleManager::triggerHeroAbility(int heroId, LiveBattle::AbilityType type, Action onSuccess,
                                           FailureCallback onFailure)
{
    if (LiveBattle* battle = current(); battle && battle->isPractice()) {
        // The ability is in the battle before onSuccess and the listeners hear of it.
        usePracticeAbility(*battle, type);
        callIfSet(onSuccess);
        return changed.emit(battle->id);
    }
    // The reply itself changes nothing in the battle; it only calls onSuccess.
    network.request({.path = API_LiveBattleTriggerAbility,
                     .body = {{"battle_id", currentId_}, {"hero_id", heroId}, {"ability_type", int(type)}},
                     .onFailure = std::move(onFailure),
                     .onReply = [onSuccess](const Json&) { callIfSet(onSuccess); }});
}

void LiveBattleManager::giveUp()
{
    // The battle stays in the list and remains current, so a result that comes late can still find
    // it by its id.
    activityIndicator.hideAll();
    scenes.gotoScene(HomeParams{});
    showSimpleDialog("Error", "Server Not Send Battle Finished");
}
