/*
 * Builds the home picture from back to front and leads each touch on to its scene. The children
 * are created once, in the constructor; `refresh()` then brings them up to date with the player
 * and can be repeated. The doors read `lesson` when they are released, so it may change after the
 * village is built. Between refreshes, events tied to `life` renew the stack of cards and the
 * unread badge.
 */
#include "features/home/Village.h"

#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/battle/FightScenes.h"
#include "features/battle/QuestManager.h"
#include "features/cards/CardView.h"
#include "features/chat/MessagePipe.h"
#include "features/home/HomeLayout.h"
#include "features/home/Ornaments.h"
#include "features/home/Scenery.h"
#include "features/navigation/CardScenes.h"
#include "features/shop/ShopButton.h"
#include "features/shop/ShopItem.h"
#include "features/tutorial/RetiredLessons.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/EffectsManager.h"
#include "ui/Label.h"
#include "ui/ShopParams.h"

namespace {

// The mean of both buildings, rounded up: 3 and 4 give 8 / 2 = 4, while 3 and 3 give 7 / 2 = 3.
// Without a tribe it is 0.
int militaryLevel()
{
    if (!mainPlayer.tribe)
        return 0;
    const Tribe::OwnBuildings& buildings = mainPlayer.tribe->buildings;
    return (buildings.offense.shownLevel() + buildings.defense.shownLevel() + 1) / 2;
}

// Outside a tribe, the player's level decides between a locked building and an open one of level
// 0.
int tribeLevel()
{
    if (mainPlayer.isInTribe())
        return mainPlayer.tribe->buildings.mainhall.level;
    return mainPlayer.level < Constants.UnlockLevel_Tribe ? TribeBuildingView::locked : 0;
}

} // namespace

Village::Village()
{
    using namespace HomeLayout;
    // The order of adding is the order of drawing. One group of walkers comes before the buildings
    // and the other after them, which lets a rizazo pass behind or in front.
    add<Scenery>();
    walks.backAnimationGroup = add<Group>();

    // This door and the sign below share one plot, and `showBattleBuilding()` shows exactly one of
    // them.
    battle_ = addDoor(battle, "Home/GV-home-battle.png", "battle",
                      [this] { scenes.gotoScene(OpponentsParams{.isTutorial = lesson == Lesson::battle}); });
    battleSign_ = addDoor(battle, underConstructionPicture, "battleSign", [this] { explainBattleSign(); });
    tribe_ = addBuilding<TribeBuildingView>(tribe);
    military_ = addBuilding<MilitaryBuildingView>(military);
    mine_ = addBuilding<GoldBuildingView>(mine);
    add<FlagModelView>(flag, Color::hex(0xffc531)).ignoresTouches = true;

    addDoor(mail, "Home/GV-home-mail.png", "mail", [] { scenes.gotoScene(MessagesParams{}); });
    addUnreadBadge();
    addDoor(quest, "Home/GV-home-quest.png", "quest", [this] { openQuests(); });
    shopButton_ = add<ShopButton>({}, [this] { openShop(); });
    standOn(shop, *shopButton_);

    auto& smoke = add<Smoke>(cardsChimney, {.spread = 4, .rise = 40});
    stage.every(life, 1900, [&smoke] { smoke.puff(); });
    addDoor(cards, "Home/GV-home-cards.png", "cards",
            [this] { scenes.gotoScene(CardsParams{.isTutorial = lesson == Lesson::cards}); });
    avCards_ = add<Group>(cardStack);
    avCards_->id = "availableCards";
    cooldownEvent.connect(life, [this] { updateAvailableCards(); });

    mineGold = add<MineGold>();
    walks.frontAnimationGroup = add<Group>();
    titles_ = add<Group>();
    titles_->ignoresTouches = true;
}

// An unknown word becomes `other` and not `none`. The difference matters in `openShop()`, where
// only `none` lets a player without a hero go to the card packs.
Village::Lesson Village::lessonNamed(std::string_view word)
{
    using enum Lesson;
    constexpr std::pair<std::string_view, Lesson> words[] = {
        {"", none}, {"cards", cards}, {"battle", battle}, {"quest", quest}, {"first show", firstPack}};
    for (const auto& [known, lesson] : words)
        if (word == known)
            return lesson;
    return other;
}

void Village::refresh()
{
    // A mine that the player owns but whose level he has not reached counts as level 0.
    const bool hasMine = mainPlayer.goldBuilding && mainPlayer.level >= Constants.UnlockLevel_Mine;
    mine_->refresh(hasMine ? mainPlayer.goldBuilding->level : 0);
    military_->refresh(militaryLevel());
    tribe_->refresh(tribeLevel());
    // Hands the stored choice back in, so that a lesson's override stays and otherwise the
    // player's present level is applied.
    showBattleBuilding(hasBattleBuilding_);

    mineGold->checkCollectedGold();
    shopButton_->update();
    // Only beginners need them.
    showButtonTitles(mainPlayer.level < (mainPlayer.durableBuildingsName ? 6 : 4));
    updateAvailableCards();
    updateUnreadMessagesLabel();
}

// An empty value leaves the choice to the player's level. A given one overrides it, also through
// later refreshes, until an empty value is passed.
void Village::showBattleBuilding(std::optional<bool> isThere)
{
    hasBattleBuilding_ = isThere;
    battle_->isVisible = isThere.value_or(mainPlayer.level >= Constants.UnlockLevel_Battle);
    battleSign_->isVisible = !battle_->isVisible;
}

void Village::inviteToShop(const Life& visit)
{
    constexpr int firstLevel = 5;
    if (awaitsFirstHero() && mainPlayer.level >= firstLevel)
        EffectsManager.wobble(*shopButton_, 2, 5000, visit);
}

// The cards leave 600 ms apart. Each new one is inserted right above the titles and so beneath
// those that left before it.
void Village::animateReceivingCards(const std::vector<int>& cardIds)
{
    constexpr int gap = 600;
    constexpr Point lift{0, -36};
    const Point goal = HomeLayout::cards + lift;
    int delay = 0;
    for (const int cardId : cardIds) {
        // A card the player does not have is skipped before the delay grows, so it leaves no pause
        // in the row.
        if (!mainPlayer.card(cardId))
            continue;
        auto& card = add<CardView>(HomeLayout::shop + lift, {.cardId = cardId});
        // The first to leave lies on top.
        insert(card, indexOf(*titles_) + 1);
        card.ignoresTouches = true;
        card.setScale(0.5);
        stage.moveTo(card, {.time = 900, .delay = delay, .x = goal.x, .y = goal.y, .easing = Easing::outSine});
        // Raised between the two movements on purpose: the fading starts 600 ms after this card
        // leaves and takes 300 ms, so it ends with the flight of 900 ms. The same sum is the next
        // card's start.
        delay += gap;
        stage.fadeAway(card, {.time = 300, .delay = delay, .scale = 0.2});
    }
}

// Shifts the view up by its base line, so that the foot of the building and not its origin stands
// on the plot.
template <class View>
View& Village::addBuilding(Point plot)
{
    return add<View>(plot + HomeLayout::plotToBase - Point{0, BuildingView::baseLine});
}

ZNButtonView& Village::addDoor(Point plot, const std::string& picture, std::string name, Action onRelease)
{
    auto& door =
        add<ZNButtonView>({}, {.imageName = picture, .onRelease = std::move(onRelease), .id = std::move(name)});
    // The door must exist first, because its place depends on the height of its picture.
    standOn(plot, door);
    return door;
}

// Sets the lower edge of the picture on the base of the plot: with a picture 80 high, the middle
// comes 40 above it.
void Village::standOn(Point plot, ZNButtonView& door)
{
    door.setPosition(plot + HomeLayout::plotToBase - Point{0, door.image->height() / 2});
    door.scaleDecreaseAmount = 0.04;
    door.intensityBrightnessAmount = -0.35;
}

void Village::addUnreadBadge()
{
    unreadBadge_ = add<Group>(HomeLayout::unreadBadge);
    unreadBadge_->ignoresTouches = true;
    unreadDisc_ = unreadBadge_->add<Image>({}, {.name = "Home/GV-unreadMessageBG.png"});
    unreadLabel_ = unreadBadge_->add<Text>({}, {.size = 11, .font = Font::Title, .id = "unread"});
    MessagePipe.unreadChanged.connect(life, [this] { updateUnreadMessagesLabel(); });
}

void Village::explainBattleSign()
{
    const char* text = settings[Setting::newTutorial].boolean() ? "Battle building under construction description2"
                                                                : "Battle building under construction description";
    // The action is taken out before it is called, so it runs once however often the sign is
    // touched, and it may set a new one itself. It is dropped if the village is gone by the time
    // the explanation ends.
    explainLockedBuilding(Language.localizedString(text, {{"level", Constants.UnlockLevel_Battle}}), "right",
                          life.guard([this] { callIfSet(std::exchange(onSignExplained, {})); }));
}

void Village::openQuests() const
{
    // With the quest map finished there is nothing to choose on it, so the player goes straight to
    // the choice of a deck.
    if (QuestManager::isFinishedQuestMap())
        return scenes.gotoScene(ChooseDeckParams{.mode = OperationType::quest, .previousScene = HomeParams::scenePath});
    scenes.gotoScene(WorldMapParams{.isTutorial = RetiredLessons::isOnQuests() || lesson == Lesson::quest});
}

void Village::openShop() const
{
    // The card packs open for their own lesson, or outside lessons for a player who still awaits a
    // hero. During another lesson the shop opens without a chosen tab.
    const bool isTutorial = lesson == Lesson::firstPack;
    if (isTutorial || (lesson == Lesson::none && awaitsFirstHero()))
        scenes.gotoScene(ShopParams{ShopParams::cardPacksTab, isTutorial});
    else
        scenes.gotoScene(ShopParams{});
}

void Village::showButtonTitles(bool areShown)
{
    // The titles are made anew on each call, so repeated calls do not pile them up, and a building
    // unlocked since then gets its title.
    titles_->removeChildren();
    if (!areShown)
        return;

    // A title with a level stays away until the player reaches it. The others have 0 and show
    // whenever titles do.
    const auto addTitle = [this](const char* key, Point place, int fromLevel = 0) {
        if (mainPlayer.level >= fromLevel)
            titles_->add<Label>(place, {.text = Language[key],
                                        .size = 14,
                                        .color = Constants.Is_Winter ? Palette::blackColor : Color::white(),
                                        .outline = Constants.Is_Winter ? Color::white() : Theme::ink,
                                        .maxWidth = 76});
    };
    constexpr Point below = HomeLayout::plotToTitle;
    addTitle("Cards", HomeLayout::cards + below);
    addTitle("Battle", HomeLayout::battle + below, Constants.UnlockLevel_Battle);
    addTitle("Messages", HomeLayout::mailTitle());
    addTitle("Shop", HomeLayout::shop + below);
    addTitle("Quest", HomeLayout::quest + below);
    addTitle("Mine", HomeLayout::mine + below, Constants.UnlockLevel_Mine);
}

// Twelve ready cards still make a stack of eight. Each lies 3 higher than the one before, so the
// top one is at -21, and the tilt alternates to keep them apart.
void Village::updateAvailableCards()
{
    constexpr int tallestStack = 8;
    avCards_->removeChildren();
    for (int index = 0; index < std::min(mainPlayer.numberOfAvailableCards(), tallestStack); ++index)
        avCards_->add<Image>({0, -3 * index}, {.name = "Home/GV-tiny-card.png"}).rotation = index % 2 ? 9 : -7;
}

// The badge needs a tribe or a first chat. With nothing unread it stays, but loses its colour and
// shows zero.
void Village::updateUnreadMessagesLabel()
{
    unreadBadge_->isVisible = mainPlayer.tribe || mainPlayer.firstChatId;
    unreadDisc_->isMonotone = MessagePipe.unreadMessage == 0;
    unreadLabel_->setText(Language.adjustNumber(MessagePipe.unreadMessage));
}
