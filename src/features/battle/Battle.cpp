#include "base/Log.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/battle/FightScenes.h"
#include "features/battle/OpponentLessons.h"
#include "features/battle/OpponentView.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/Card.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"
#include "ui/ZNMultilineButtonView.h"

namespace {

constexpr int helpId = 16;

constexpr double gap = 7;
constexpr double boxHeight = 52;
constexpr double narrowestColumn = OpponentPortrait::nameBoxSize.width + 2 * gap;
constexpr double dimmedAlpha = 0.5;

// A caption above a power, in a box of its own.
class PowerBox : public Group {
public:
    PowerBox(Size size, const char* captionKey, std::string valueId)
    {
        add<Shape>({}, {.size = size, .radius = 10, .fill = Palette::lightBlueColor});
        figure = add<Group>();
        figure->add<Text>({0, -13}, {.text = Language[captionKey] + " :",
                                     .size = 10,
                                     .color = Palette::darkBlueColor,
                                     .maxWidth = size.width - 10});
        value_ = figure->add<Text>({0, 8}, {.size = 21,
                                            .font = Font::Title,
                                            .color = Palette::darkBlueColor,
                                            .maxWidth = size.width - 40,
                                            .id = std::move(valueId)});
    }

    Ref<Group> figure;

    void setPower(std::int64_t power) { value_->setText(Language.mediumAmount(power)); }

private:
    Ref<Text> value_;
};

void goHomeAfter(std::string text, const char* buttonText)
{
    showSimpleDialog({.title = "Fetch Opponents", .text = std::move(text), .buttonText = buttonText, .action = [] {
                          scenes.gotoScene(HomeParams{});
                      }});
}

// Where the player leafs through his opponents, scouts them, and picks one to attack.
class Battle final : public Screen {
    void create(const SceneParams&) override
    {
        const Rect room = addNavigationBar({.title = Language["Choose Opponent"], .helpId = helpId}).grown(-gap);
        potionButton_ = navBar->add<ZNButtonView>({70, TopBar::centreY}, {.imageName = "CardScene/GV-potion-botton.png",
                                                                          .size = {34, 34},
                                                                          .onRelease = openLab,
                                                                          .id = "potionButton"});
        addChatButton([this] { return !isTutorial_ && !isPractice_; });

        // The picture is as large as the boxes beneath it and the column beside it allow.
        constexpr Size full = OpponentPicture::fullSize;
        const Size picture =
            full * std::min((room.width - narrowestColumn) / full.width, (room.height - boxHeight - gap) / full.height);
        const double height = picture.height + gap + boxHeight;
        const Rect first = Language.mirrored({room.x, -height / 2, picture.width, height});
        picture_ = content->add<OpponentPicture>({first.centre().x, first.y + picture.height / 2}, picture);
        addLowerBoxes({first.centre().x, first.bottom() - boxHeight / 2}, first.width);
        const double taken = picture.width + gap;
        addColumn(Language.mirrored({room.x + taken, first.y, room.width - taken, height}));
        takeList({.scoutCost = Opponents::usualScoutCost});

        opponents.statusChanged.connect(life, [this](int playerId, Opponent::Status status) {
            change(playerId, [status](Opponent& opponent) { opponent.status = status; });
        });
        offerLessons();
    }

    void addLowerBoxes(Point centre, double width)
    {
        const Size size{(width - gap) / 2, boxHeight};
        const Point apart{Language.mirrorX(size.width + gap) / 2, 0};
        lowerInfoGroup_ = content->add<Group>(centre);
        ownPower_ = lowerInfoGroup_->add<PowerBox>(apart * -1, size, "Max Power", "maxPower");
        opponentPower_ = lowerInfoGroup_->add<PowerBox>(apart, size, "Opponent Power", "opponentPower");
        scoutButton_ = opponentPower_->add<ZNMultilineButtonView>({}, {.button = {.size = {size.width - 24, 42},
                                                                                  .label = Language["Scout"],
                                                                                  .onRelease = [this] { scout(); },
                                                                                  .id = "Scout"}});
    }

    void addColumn(const Rect& room)
    {
        column_ = content->add<Group>(room.centre());
        const double avatarY = -room.height / 2 + (room.height - boxHeight) / 2 - 30;
        portrait_ = column_->add<OpponentPortrait>({0, avatarY});
        const auto addArrow = [&](int step, const char* name) {
            const double x = Language.mirrorX(step * std::min(room.width / 2 - 19, 76.0));
            arrows_.emplace_back(column_->add<ZNButtonView>(
                {x, avatarY}, {.imageName = x < 0 ? "BattleItems/Arrows/previous.png" : "BattleItems/Arrows/next.png",
                               .size = {38, 38},
                               .onRelease = [this, step] { leaf(step); },
                               .id = name}));
        };
        addArrow(-1, "Previous Button");
        addArrow(1, "Next Button");
        attackButton_ = column_->add<ZNButtonView>(
            {0, (room.height - boxHeight) / 2}, {.imageName = "BattleItems/next.png",
                                                 .size = {OpponentPortrait::nameBoxSize.width - 2 * gap, boxHeight - 4},
                                                 .label = Language["attack"],
                                                 .fontSize = 22,
                                                 .onRelease = [this] { attack(); },
                                                 .id = "Attack Button"});
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase == Phase::Did)
            return begin();
        isTutorial_ = params.as<OpponentsParams>().isTutorial;
        isPractice_ = isScoutForced_ = false;
        setupForTutorialSequence(isTutorial_);
        potionButton_->isVisible = mainPlayer.level >= Constants.UnlockLevel_Combos;
        ownPower_->setPower(Card.maxAttackPowerOfPlayer(mainPlayer));
    }

    void begin()
    {
        if (isTutorial_)
            TutorialManager2.whenAtRest(shown, [this] { setupForTutorialSequence(isTutorial_ = false); });
        TutorialManager::checkForTutorial("Battle");
        if (!isPractice_ && (!isReturn() || shownList_.empty() || shownOpponent()->isPractice()))
            fetchOpponents();
    }

    static void openLab()
    {
        scenes.gotoScene(LaborParams{.selectedTab = LaborParams::labTab, .previousScene = OpponentsParams::scenePath});
    }

    // ---- The list.

    void fetchOpponents()
    {
        isFetching_ = true;
        const auto onList =
            [this, busy = activityIndicator.hold(Language["Fetching Opponents"])](const Opponents::List& list) {
                takeList(list);
                if (list.players.empty() && shown.isAlive()) {
                    endLesson(false);
                    goHomeAfter("No opponents for battle", "OK");
                }
            };
        const auto onFailure = [this](const Failure& failure) {
            takeList({.scoutCost = scoutCost_});
            if (shown.isAlive()) {
                endLesson(failure.isUnanswered);
                goHomeAfter(failure.text, "Go Back");
            }
        };
        opponents.fetchBattleOpponent(life.guard(onList), life.guard(onFailure));
    }

    void takeList(const Opponents::List& list)
    {
        if (list.isNew)
            shownIndex_ = 0;
        shownList_ = list.players;
        Opponents::opponentArrayAttackInToday(shownList_);
        scoutCost_ = list.scoutCost;
        scoutButton_->setSubText(scoutCost_);
        for (const Ref<ZNButtonView>& button : {arrows_[0], arrows_[1], attackButton_, {*scoutButton_}})
            button->setGreyed(shownList_.empty());
        adjustUIForSelectionChange(0);

        isFetching_ = false;
        if (!shownList_.empty())
            callIfSet(std::exchange(waitingLesson_, {}));
    }

    const Opponent* shownOpponent() const { return shownList_.empty() ? nullptr : &shownList_[shownIndex_]; }

    void change(int playerId, const std::function<void(Opponent&)>& edit)
    {
        for (Opponent& opponent : shownList_)
            if (opponent.id == playerId)
                edit(opponent);
        adjustUIForSelectionChange(0);
    }

    void adjustUIForSelectionChange(int step)
    {
        if (const int count = int(shownList_.size()))
            shownIndex_ = (shownIndex_ + step + count) % count;
        const Opponent* opponent = shownOpponent();
        picture_->show(opponent);
        portrait_->show(opponent);

        showPower(opponent && opponent->isPowerVisit && !isScoutForced_);
        if (step != 0)
            isScoutForced_ = false;
    }

    void showPower(bool isScouted)
    {
        scoutButton_->isVisible = !isScouted;
        opponentPower_->figure->isVisible = isScouted;
        if (isScouted)
            opponentPower_->setPower(shownOpponent()->power);
    }

    void leaf(int step)
    {
        adjustUIForSelectionChange(step);
        picture_->bringIn(int(Language.mirrorX(step)));
    }

    // ---- What can be done with the one who is shown.

    void scout()
    {
        if (!checkPlayerCurrency(scoutCost_))
            return;
        const int playerId = shownOpponent()->id;
        const Action goOn = std::exchange(onScouted_, {});
        if (goOn)
            spotlight.remove();
        const auto showScouted = life.guard([this, playerId, goOn] {
            isScoutForced_ = false;
            change(playerId, [](Opponent& opponent) { opponent.isPowerVisit = true; });
            callIfSet(goOn);
        });
        const auto didSuccessScout = [showScouted, busy = activityIndicator.hold(Language["Scout"])] {
            if (Screen* screen = Screen::current())
                screen->updateGold();
            showScouted();
        };
        const auto failedToScout = [this, goOn](const Failure& failure) {
            showFailureOrOfferReload("Scout")(failure);
            afterOverlay(shown, [goOn] { callIfSet(goOn); });
        };
        opponents.scout(playerId, scoutCost_, didSuccessScout, shown.guard(failedToScout));
    }

    void attack()
    {
        const Opponent& opponent = *shownOpponent();
        switch (opponent.shownStatus()) {
        case Opponent::Status::offline:
            return scenes.gotoScene(ChooseDeckParams{.mode = OperationType::battle,
                                                     .opponent = opponent,
                                                     .previousScene = OpponentsParams::scenePath,
                                                     .tutorial = isTutorial_ ? "battle" : ""});
        case Opponent::Status::online: return opponents.attackedOnline.emit(opponent);
        case Opponent::Status::shield: return showSimpleDialog("Shield", "opponent is in shield");
        case Opponent::Status::busy: return showSimpleDialog("Busy", "opponent is busy!");
        }
    }

    // ---- The lesson on the first battle.

    void offerLessons()
    {
        tutorialHosts.host(*this);
        const auto offer = [this](const char* key, void (Battle::*lesson)(const TutorialStep&, const Action&)) {
            tutorialHosts.offer(*this, key, [this, lesson](const TutorialStep& step, const Action& done) {
                whenListed([this, lesson, step, done] { (this->*lesson)(step, done); });
            });
        };
        offer("showImageDetails", &Battle::showImageDetails);
        offer("sparklePowersBackGround", &Battle::sparklePowersBackGround);
        offer("makeVisibleScoutButton", &Battle::makeVisibleScoutButton);
        offer("pointAtScout", &Battle::pointAtScout);
        offer("pointAtAttackButton", &Battle::pointAtAttackButton);
    }

    // The bar is away and all is dim until the picture has been explained.
    void setupForTutorialSequence(bool isTaught)
    {
        navBar->isVisible = !isTaught;
        setDimmed(isTaught);
    }

    void setDimmed(bool isDimmed)
    {
        for (const Ref<Group>& part : {column_, lowerInfoGroup_, picture_->topStrip})
            part->alpha = isDimmed ? dimmedAlpha : 1;
    }

    void whenListed(Action lesson)
    {
        if (isFetching_)
            waitingLesson_ = std::move(lesson);
        else if (shownList_.empty())
            TutorialManager2.passOverSequence();
        else
            lesson();
    }

    // There is nobody to teach it on. It may begin again at home if only the line has failed.
    void endLesson(bool mayBeginAgain)
    {
        waitingLesson_ = {};
        if (TutorialManager2.activeTutorialId)
            mayBeginAgain ? TutorialManager2.resetTutorialState() : TutorialManager2.passOverSequence();
    }

    void showImageDetails(const TutorialStep& step, const Action& done)
    {
        // The mentor speaks first, for the pictures leave him no room.
        TutorialManager2.processInformativeTutorial(step, life.guard([this, done] {
            add<PlayerComparison>(stage.centre(), [this, done] {
                setDimmed(false);
                done();
            });
        }));
    }

    void sparklePowersBackGround(const TutorialStep&, const Action& done)
    {
        for (const Ref<PowerBox>& box : {ownPower_, opponentPower_}) {
            const Rect area = box->bounds();
            EffectsManager.sparkle(*box, 1000, Rect::around({}, Size{area.width, area.height} * 0.5), 50);
        }
        done();
    }

    // Also for the next opponent, even if he has been scouted.
    void makeVisibleScoutButton(const TutorialStep&, const Action& done)
    {
        showPower(false);
        isScoutForced_ = true;
        done();
    }

    void pointAtScout(const TutorialStep&, const Action& done)
    {
        if (!scoutButton_->isVisible || mainPlayer.gold < scoutCost_)
            return done();
        onScouted_ = done;
        spotlight.shineOn(*scoutButton_);
    }

    void pointAtAttackButton(const TutorialStep&, const Action& done) { spotlight.shineOn(*attackButton_, done); }

    // ---- The lesson on live battles, in which one opponent plays all parts.

    void startTutorialSequence(const std::string& state) override
    {
        const bool isWeak = state == "liveBattleState1";
        isPractice_ = isWeak || state == "liveBattleState2" || state == "liveBattleHero" || state == "liveBattleState3";
        if (state == "liveBattleState3")
            return explainStatus(0);
        if (!isPractice_)
            return;
        showPractice(!isWeak, Opponent::Status::online);
        spotlight.shineOn(*attackButton_, [] {});
    }

    void showPractice(bool isStrong, Opponent::Status status)
    {
        takeList({.players = {practiceOpponent(isStrong, status)}, .scoutCost = scoutCost_, .isNew = true});
    }

    void explainStatus(int step)
    {
        using enum Opponent::Status;
        constexpr Opponent::Status statuses[] = {online, busy, offline};
        if (step == std::ssize(statuses)) {
            log1("Live Battle Tut State 3 Finished");
            settings.saveSetting(Setting::activeTutorialState, "liveBattleState4");
            return scenes.gotoScene(HomeParams{});
        }
        showPractice(true, statuses[step]);
        openLessonMentor({Language[concat("LiveBattleTutState3Step", step + 1)]}, ZNDialogView::Side::left,
                         shown.guard([this, step] { explainStatus(step + 1); }));
    }

    // A copy, which outlasts the list that `opponents` keeps.
    std::vector<Opponent> shownList_;
    int shownIndex_ = 0;
    std::int64_t scoutCost_ = 0;
    bool isFetching_ = false;

    bool isTutorial_ = false;
    bool isPractice_ = false;
    // The next opponent can be scouted, whether or not he has been.
    bool isScoutForced_ = false;
    // A step that has come before the list.
    Action waitingLesson_;
    // Ends the step that waits for the player to scout.
    Action onScouted_;

    Ref<ZNButtonView> potionButton_;
    Ref<OpponentPicture> picture_;
    Ref<Group> lowerInfoGroup_;
    Ref<PowerBox> ownPower_;
    Ref<PowerBox> opponentPower_;
    Ref<ZNMultilineButtonView> scoutButton_;
    Ref<Group> column_;
    Ref<OpponentPortrait> portrait_;
    std::vector<Ref<ZNButtonView>> arrows_;
    Ref<ZNButtonView> attackButton_;
};

} // namespace

std::unique_ptr<Scene> makeBattle()
{
    return std::make_unique<Battle>();
}
