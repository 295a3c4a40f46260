/*
 * Builds the panel that tells how a fight ended, wholly inside the constructor. The functions that
 * fill a row ask nextRow for a strip, so the order of their calls is the order on the panel, and
 * bottom_ ends up as the panel's height. Scale, position, background and buttons depend on that
 * height and therefore come after the last row. Things are created at their final places; `enter`
 * and `at` lay the entrance over them or, with Pace::AtOnce, leave out the motion and run the
 * actions straight away.
 */
#include "features/battle/OutcomeSheet.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "core/Leagues.h"
#include "core/Toolbox.h"
#include "model/Player.h"
#include "rules/Levels.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/Panel.h"
#include "ui/ZNButtonView.h"
#include "ui/ZNNumberLabelView.h"
#include "ui/ZNProgressBarView.h"

namespace {

constexpr double panelWidth = 340;
// Three reward plates with their gaps fill it exactly: 3 * 96 + 2 * 6 = 300.
constexpr double innerWidth = 300;
// The banner and the buttons sit astride the panel's edges.
constexpr double bannerAbove = 48;
constexpr double bannerBelow = 21;
constexpr double buttonHeight = 36;
constexpr double roomForNews = 54;
constexpr double leastMargin = 6;
constexpr Size rewardSize{96, 26};
constexpr double rewardGap = 6;

constexpr Color winBorder = Color::hex(0xf2b632);
constexpr Color sunshine = Color::hex(0xffa726).withAlpha(0.6);
constexpr Color lossBorder = Color::hex(0xa79fae);

// The entrance, in milliseconds from the opening.
constexpr int firstEntry = 500;
constexpr int slideTime = 400;
// The experience plate enters at 600 and slides for 400, so its number starts to count together
// with the level bar.
constexpr int countStart = 1000;
constexpr int countTime = 900;
constexpr int giftEntry = 1300;
// Later than the other entrances, the last of which is the gift's at 1300.
constexpr int buttonEntry = 3000;

// They leave the corner to the banner of a mate who arrives, which is a quarter of the screen wide.
Size buttonSize()
{
    // On a stage 480 wide a button gets 480 / 4 - 15 = 105, and from a width of 572 on the full
    // 128. It begins 10 from the middle, so beside the narrower ones a quarter of the stage and 5
    // more stay free.
    return {std::min(128.0, stage.width() / 4 - 15), buttonHeight};
}

Text::Options lettering(std::string text, double size, std::string id)
{
    return {.text = std::move(text),
            .size = size,
            .font = Font::Title,
            .color = Theme::ink,
            .maxWidth = innerWidth,
            .id = std::move(id)};
}

std::string subtitleOf(const Operation& result)
{
    if (!result.isQuest())
        return result.opponentName;
    // A lost quest has no subtitle, and addSubtitle then takes no row for it.
    if (!result.outcome)
        return {};
    return result.isBoss ? Language["Boss beaten"] : Language.localizedString("Quest done", {{"num", result.quest}});
}

// The server may have leagues that we have no picture for.
std::string leaguePicture(int leagueId)
{
    const auto league = leagueInfoWithId(leagueId);
    return league ? concat("League/", league->League_Image) : "General/GV-star.png";
}

} // namespace

// One plate of a reward row. The braces in addRewards fill it by position, so the order of the
// fields matters. `entry` is in milliseconds from the opening.
struct OutcomeSheet::Reward {
    std::string id;
    std::string image;
    std::int64_t amount;
    int entry;
    // It doesn't count up, but sparkles.
    bool isGift = false;
};

OutcomeSheet::OutcomeSheet(Options options) : BaseView("outcomeSheet"), options_(std::move(options))
{
    // The buttons need a group of their own, since this one gets no touches.
    page_.ignoresTouches = true;
    buttons = add<Group>();
    // The rows begin below the part of the banner that hangs into the panel.
    bottom_ = bannerBelow;
    addSubtitle();
    addHeroBenefits();
    addLevel();
    addRewards();
    addReadyCards();
    // Room for the upper half of the buttons, whose middle lies on the panel's lower edge.
    nextRow(buttonHeight / 2 + 2);

    // In the middle, or a little higher and smaller, for news slides in below the buttons.
    const double height = bannerAbove + bottom_ + buttonHeight / 2;
    // With a subtitle, one reward row and no hero, bottom_ is 159 and the height 48 + 159 + 18 =
    // 225. A stage of 320 has 260 for it, so the scale stays 1. The hero's and the league's rows
    // make it 283, and the scale 260 / 283, about 0.92.
    setScale(std::min(1.0, (stage.height() - leastMargin - roomForNews) / height));
    const double spare = stage.height() - height * yScale;
    // For 225 on a stage of 320, spare is 95. Centring would leave 47.5 below, too little for the
    // news, so 41 go above and 54 below. In the scaled case spare is 60, and the top keeps
    // leastMargin.
    const double above = std::min(spare / 2, std::max(spare - roomForNews, leastMargin));
    // The sheet's origin is the middle of the screen and the sheet is scaled, so a distance in
    // screen units is divided by the scale. bannerAbove then leads from the banner's top down to
    // the panel's edge.
    page_.y = buttons->y = (above - stage.height() / 2) / yScale + bannerAbove;
    // Made after the rows, as its height is their sum, and then sent behind them. The sunbeams are
    // sent back later still, and so lie behind the panel.
    auto& panel = page_.add<Panel>({0, bottom_ / 2}, {.size = {panelWidth, bottom_},
                                                      .fill = Palette::paperColor,
                                                      .border = result_.outcome ? winBorder : lossBorder});
    panel.toBack();
    enter(panel, {.time = 250, .scale = 0.8, .easing = Easing::outBack});
    if (result_.outcome)
        page_.add<Sunbeam>({}, {.radius = 330, .color = sunshine}).toBack();
    addBanner();

    againButton = addButton(-1, Theme::battleOutcomeButtonImage, result_.isQuest() ? "go to quest" : "go to battle",
                            options_.onAgain);
    homeButton = addButton(1, "BattleItems/next.png", "Go Home", options_.onHome);
}

// Takes the fight's gains off the player again to find where the bar stood. From 30 to 45 within a
// level the increment is 15. From 80 to 0 of the next level it is 100 - 80 + 1 = 21, which fills
// the bar and goes 1 into the new level.
OutcomeSheet::Progress OutcomeSheet::calculateXPProgressBarValues(const Operation& result)
{
    const int before = Levels::levelProgressForLevelAndXP(Constants, mainPlayer.level - result.levelChange,
                                                          mainPlayer.xp - result.xpGain);
    const int now = mainPlayer.levelProgress();
    // A new level that has only just begun must still be seen to begin.
    return {before, result.levelChange > 0 ? 100 - before + std::max(now, 1) : now - before};
}

void OutcomeSheet::addBanner()
{
    auto& banner = page_.add<Group>();
    exhibits.add(banner);
    banner.add<Image>({0, (bannerBelow - bannerAbove) / 2},
                      {.name = result_.outcome ? "BattleItems/GV-Outcome-popup-youwin.png"
                                               : "BattleItems/GV-Outcome-popup-youlost.png",
                       .id = "outcomeImage"});
    banner.add<Label>(
        {0, -2},
        {.text = Language[result_.outcome ? "Victory" : "Defeat"], .size = 23, .maxWidth = 160, .id = "verdict"});
    enter(banner, {.time = 500, .delay = 100, .scale = 3.5, .rotation = 15, .easing = Easing::outBounce});
    if (result_.outcome && options_.pace == Pace::Animated)
        EffectsManager.showFireworkEffect(stage.centre() + page_.position());
}

void OutcomeSheet::addSubtitle()
{
    const std::string subtitle = subtitleOf(result_);
    if (subtitle.empty())
        return;
    auto& label = page_.add<Text>({0, nextRow(22)}, lettering(subtitle, 14, "subtitle"));
    enter(label, {.time = 500, .delay = firstEntry, .y = label.y - 25, .scale = 1.5, .easing = Easing::outBounce});
}

void OutcomeSheet::addHeroBenefits()
{
    const auto hero = result_.attackerHeroData.value_or(Fights::HeroBenefits{});
    // Without a benefit no row is taken. If just one is above zero, all three badges are shown.
    if (hero.powerBenefit <= 0 && hero.cooldownBenefit <= 0 && hero.goldBenefit <= 0)
        return;
    const std::pair<const char*, std::string> benefits[] = {
        {"blessing", Language.shortAmount(hero.goldBenefit)},
        {"power", Language.shortAmount(hero.powerBenefit)},
        {"wisdom", Toolbox::getTimeStringFromNumberOfSeconds(hero.cooldownBenefit)}};

    const double y = nextRow(28);
    // The index gives both the place (-84, 0 and 84 before mirroring) and the delay (500, 800 and
    // 1100). It goes up in the last statement, so whatever uses it must stand before that.
    for (int index = 0; const auto& [name, amount] : benefits) {
        auto& badge = page_.add<Group>({Language.mirrorX((index - 1) * 84), y});
        badge.id = concat(name, "Benefit");
        badge.add<Shape>({}, {.size = {74, 20}, .radius = 10, .fill = Theme::ink.withAlpha(0.12)});
        badge.add<Image>({Language.mirrorX(-26), 0},
                         {.name = concat("Heroes/", name, "Icon-Small.png"), .size = {25, 25}});
        auto look = lettering(amount, 13, {});
        look.maxWidth = 44;
        look.isLeftToRight = true;
        badge.add<Text>({Language.mirrorX(10), 0}, look);
        enter(badge, {.time = 450, .delay = firstEntry + 300 * index++, .scale = 2, .easing = Easing::outBounce});
    }
}

void OutcomeSheet::addLevel()
{
    constexpr double labelWidth = 66;
    constexpr Size barSize{innerWidth - labelWidth, 18};
    const double y = nextRow(28);

    auto look =
        lettering(concat(Language["Level"], ' ', Language.adjustNumber(mainPlayer.level)), 15, "currentLevelLabel");
    look.maxWidth = labelWidth - 6;
    // The label reaches from -150 to -90 and the bar, 234 wide around 33, from -84 to 150.
    // Together they fill innerWidth with a gap of 6.
    auto& label = page_.add<Text>({Language.mirrorX((look.maxWidth - innerWidth) / 2), y}, look);
    enter(label, {.time = 1000, .delay = firstEntry, .scale = 1.5, .easing = Easing::outElastic});

    auto& bar = page_.add<ZNProgressBarView>(
        {Language.mirrorX(labelWidth / 2), y},
        {.size = barSize,
         .label = Language.localizedString("more to level up", {{"xp", Language.amount(mainPlayer.xpTillLevelUp())}}),
         .id = "xpProgress"});
    exhibits.add(bar);
    enter(bar, {.time = 200, .delay = firstEntry, .xScale = 0.5, .easing = Easing::outSine});
    const Progress progress = calculateXPProgressBarValues(result_);
    const Pace pace = options_.pace;
    // The bar is first brought to where it stood before the fight, and the increase is handed to
    // setValue as its follow-up. The label beside it shows the new level from the start.
    at(countStart, [=, &bar] {
        bar.setValue(progress.start, pace, countTime, [=, &bar] { bar.increaseBar(progress.increment, pace); });
    });
}

void OutcomeSheet::addRewards()
{
    auto& heading = page_.add<Text>({0, nextRow(18)}, lettering(Language["Rewards"], 13, "awardslabel"));
    enter(heading, {.time = slideTime, .delay = firstEntry, .scale = 0.5, .easing = Easing::outSine});

    // Experience is kept from going below zero, while gold goes in as it is.
    std::vector<Reward> own{
        {"xpLabel", "BattleItems/GV-Outcome-XP.png", std::max<std::int64_t>(result_.xpGain, 0), 600},
        {"goldLabel", "BattleItems/GV-Outcome-gold.png", result_.goldGain, 700}};
    // At most one gift gets a plate, and the potion goes before the nectar.
    if (result_.giftPotion > 0)
        own.push_back({"rareGiftLabel", "BattleItems/potion.png", result_.giftPotion, giftEntry, true});
    else if (result_.giftNectar > 0)
        own.push_back({"rareGiftLabel", Theme::nectarIconImage, result_.giftNectar, giftEntry, true});
    addRewardRow(own);
    // Without the check on the pace, `at` would play the sound at once on a sheet that doesn't
    // count.
    if (result_.goldGain > 0 && options_.pace == Pace::Animated)
        at(countStart, [] { AudioManager.playEffect(Theme::goldCollectSoundEffectName); });

    // No league and league 0 both end it here, so leagueId has a value where it is dereferenced
    // below.
    if (mainPlayer.leagueId.value_or(0) == 0)
        return;
    std::vector<Reward> ofLeague;
    if (result_.scoreAdded)
        ofLeague.push_back({"seedLabel", "LiveBattle/score.png", *result_.scoreAdded, 770});
    if (result_.leagueBonus)
        ofLeague.push_back({"leagueBonusLabel", leaguePicture(*mainPlayer.leagueId),
                            std::max<std::int64_t>(*result_.leagueBonus, 0), 820});
    // An empty row would still take its height from nextRow.
    if (!ofLeague.empty())
        addRewardRow(ofLeague);
}

void OutcomeSheet::addRewardRow(const std::vector<Reward>& rewards)
{
    const double y = nextRow(rewardSize.height + 4);
    // Columns are centred around 0. Two plates stand at -0.5 and 0.5, which is 51 to either side,
    // and three at -1, 0 and 1, which is 102.
    double column = -(double(rewards.size()) - 1) / 2;
    for (const Reward& reward : rewards)
        addReward({Language.mirrorX(column++ * (rewardSize.width + rewardGap)), y}, reward);
}

void OutcomeSheet::addReward(Point place, const Reward& reward)
{
    auto& plate = page_.add<Group>(place);
    exhibits.add(plate);
    plate.add<Shape>({}, {.size = rewardSize,
                          .radius = rewardSize.height / 2,
                          .fill = Theme::progressGrooveColor,
                          .stroke = Theme::ink,
                          .strokeWidth = 1.5});
    // A gift has its amount from the start. The others begin at 0 and get theirs once the plate
    // has slid in: gold enters at 700 and counts from 1100.
    auto& line = plate.add<ZNGoldLabelView>({}, {.value = reward.isGift ? reward.amount : 0,
                                                 .fontSize = 16,
                                                 .labelColor = Color::white(),
                                                 .showSign = true,
                                                 .maxWidth = rewardSize.width - 38,
                                                 .image = reward.image,
                                                 .imageSize = {21, 21},
                                                 .mode = Align::Start,
                                                 .scaleIncreaseAmount = 0,
                                                 .id = reward.id});
    enter(plate,
          {.time = slideTime, .delay = reward.entry, .scale = reward.isGift ? 2 : 0.4, .easing = Easing::outBack});
    if (!reward.isGift)
        at(reward.entry + slideTime,
           [&line, amount = reward.amount, pace = options_.pace] { line.setValue(amount, pace); });
    else if (options_.pace == Pace::Animated)
        at(reward.entry, [&plate] { EffectsManager.sparkle(plate, 300, Rect::around({}, rewardSize), 5); });
}

void OutcomeSheet::addReadyCards()
{
    const std::string text =
        concat(Language["available cards"], ": ", Language.adjustNumber(mainPlayer.numberOfAvailableCards()));
    auto& label = page_.add<Text>({0, nextRow(20)}, lettering(text, 13, "availableCardsLabel"));
    enter(label, {.time = slideTime, .delay = firstEntry, .x = Language.mirrorX(-60), .easing = Easing::outSine});
}

// Side -1 is the "again" button and 1 the way home; mirrorX may swap their places. The button's
// middle is put at bottom_, so this has to be called after the last nextRow.
DisplayObject& OutcomeSheet::addButton(int side, const char* picture, const char* label, const Action& action)
{
    const bool isAgain = side < 0;
    auto& button = buttons->add<ZNButtonView>({Language.mirrorX(side * (buttonSize().width / 2 + 10)), bottom_},
                                              {.imageName = picture,
                                               .size = buttonSize(),
                                               .label = Language[label],
                                               .fontSize = 16,
                                               .onRelease = action,
                                               .id = isAgain ? "gotoButton" : "homeButton"});
    enter(button,
          {.time = 400, .delay = buttonEntry + (isAgain ? 0 : 150), .scale = 0.3, .easing = Easing::outElastic});
    return button;
}

// From 21, a row of 22 moves bottom_ to 43 and gives 32. Each call uses up a strip, so call it
// once per row and keep the result if several things share it.
double OutcomeSheet::nextRow(double height)
{
    bottom_ += height;
    return bottom_ - height / 2;
}

// The object must already have its final place and look, as the motion names the values it starts
// from. The fade is begun first because it needs the delay of `from`, which is then moved away.
void OutcomeSheet::enter(DisplayObject& object, Motion from) const
{
    if (options_.pace == Pace::AtOnce)
        return;
    stage.moveFrom(object, {.time = 150, .delay = from.delay, .alpha = 0});
    stage.moveFrom(object, std::move(from));
}

// At once means inside the constructor, so what the action uses must exist before the call.
// Otherwise the sheet's `life` goes along with the timer: the actions hold references to the
// sheet's children, and must not run after those are gone.
void OutcomeSheet::at(int time, Action action) const
{
    if (options_.pace == Pace::AtOnce)
        action();
    else
        stage.after(life, time, std::move(action));
}
