// A player without a plan, on a line that can't be trusted. All that he does follows from a seed:
//
//     GROVANTA_SEEDS=100-400 build/sanitize/grovanta-tests --gtest_filter='*Monkey*'
#include "base/Log.h"
#include "core/ErrorCode.h"
#include "core/Tuning.h"
#include "model/Player.h"
#include "platform/DrawList.h"
#include "platform/Phone.h"
#include "platform/practice/PracticePhone.h"
#include "rules/Levels.h"
#include "rules/Quests.h"
#include "scene/Pictures.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "server/Captcha.h"
#include "tests/Belongings.h"
#include "tests/Launch.h"
#include "tests/Learner.h"
#include "ui/ZNNumberLabelView.h"

#include <numeric>

namespace {

using standin::Account;
using standin::Fault;
using standin::Substitute;

constexpr int roundCount = 3;
constexpr int movesPerRound = 70;
// A failure prints the last 40 notes, enough for the way into it without all the moves of a run.
constexpr std::size_t journalLength = 40;

// What may happen to a request in a round. Only a spoiled answer can leave the client wrong about the account.
enum class Line { sound, refusing, spoiling };

// By chance alone he would hardly ever get to the end of these.
using Errand = std::vector<std::string>;
// Each step is the ending of a name as nameOf() gives it, without digits, so "tab" finds tab2 as
// well as tab3. A leading slash asks for the start of an id: "/card" doesn't take "slot.card".
// Steps that can't be reached are skipped, so an errand may list what shows up in some cases
// alone.
const std::vector<Errand> errands{
    {"/quest", "world", "station", "/card", "/card", "/card", "attack", "arena", "dimBackground", "gotoButton"},
    {"/battle", "Next Button", "Scout", "Attack Button", "/card", "/card", "attack", "arena", "gotoButton"},
    {"/battle", "Attack Button", "/card", "chooseButton", "/card", "chooseButton", "/card", "chooseButton",
     "requestHelpButton", " Attribute"},
    {"ticketTab", "/ticket", "/card", "chooseButton", "/tab", "/messageField", "/send"},
    {"/mine", "tab", "slot", "/card", "/card", "accept"},
    {"/military", "tab", "slot.card", "/card", "accept"},
    {"/mine", "tab", "Deposit", "Done Button", "Withdrawal", "/amount", "withdrawButton"},
    {"/mine", "tab", "tab", "by one", "out potion", "Done Button"},
    {"/quest", "world", "station", "cooldownViewButton"},
    {"/social", "privatePageButton", "Real Name", "/text", "confirm", "privatePageButton"},
    {"/cards", "heroButton", "/item", "buyItem", "Done Button", "useItem", "/slot", "heroes.right", "help"},
    {"/cards", "/card", "/Enhance", "list.row", "list.row", "enhanceButton", "Done Button", "background"},
    {"/cards", "/card", "/Evolve", "/card", "/card", "fillOutButton", "Done Button", "evolveButton"},
    {"/shop", "tab", ".buy", "Buy Again", "choose"},
    {"/shop", ".buy", "/Pay"},
    {"/cards", "/card", "/sell", "Done Button", "close", "/shop", "tab", "modes.row", "lot.button"},
    {"/shop", "tab", "/Fruit", "/kinds", "/levels", "accept", "/Price", "accept"},
    {"/ladder", ".buy", ".buy", ".buy"},
    {"/tribe", "/search", "recommended", "/join", "Done Button"},
    {"/tribe", "tab", "/tribeName", "/tribeDescription", "tribeStatus", "send", "Done Button"},
    {"/league", "ranks.row", "Profile", "close", "tab", "/olderWeek", "ranks.row"},
    {"/storeCompetition", "Done Button", "Sign up", "Back to the game"},
    {"/mail", "tab", "/Accept", "Done Button", "/Reject", "/Profile", "close"},
    {"/mail", "tab", "trainerStatus", "Done Button", "/newTrainee", "/messageField", "/send"},
    {"/tribe", "tab", "/donate", "/amount", "/giveGold", ".upgrade", "Done Button"},
    {"/tribe", "tab", "members.row", "Profile", "close", "/playerName", "/visibility"},
    {"/tribeRank", "tab", "ranks.row", "Profile"},
    {"/openButton", "/settings", "/music", "/changeName", "/name", "change name"},
    {"/openButton", "/settings", "/changeAccount", "Done Button", "/restoreKey", "/restore"},
    {"/openButton", "/help", "back"},
    {"/freeGold", "Done Button"},
    {"/chanceBox", "Done Button", "Box", "/claim"},
    {"/bundle", "/purchase", "/Pay"},
    {"/rizazo", "/rizazo", "/rizazo"},
    {"/chatButton", "/messageField", "/send", "chatLines.row"},
    {"/cards", "collectionButton", "fruits.row", "/slot", "cardUI"},
    {"/cards", "comboButton", "combos.row", "/sample"},
    {"/social", "/avatar", "sets.set", "/avatar", "/accept"},
    {"/social", "tab", "Reward Code Title", "/code", "/consume", "sets.row"},
};

std::vector<int> seeds()
{
    int first = 1;
    int last = 4;
    // A single number such as "100" fills just the first place and means that one seed; "100-400"
    // fills both. Without the variable it is 1 to 4.
    if (const char* range = std::getenv("GROVANTA_SEEDS"); range && std::sscanf(range, "%d-%d", &first, &last) == 1)
        last = first;
    // Both ends count: 100 to 400 makes 301 seeds.
    std::vector<int> all(last - first + 1);
    std::iota(all.begin(), all.end(), first);
    return all;
}

// The ids from the scene down, without their numbers: all cards of a list go by one name.
std::string nameOf(const DisplayObject& object)
{
    std::string name = object.id;
    // Changes the copy, not the object's id. An id of digits alone becomes empty and adds no slash
    // below.
    std::erase_if(name, [](char letter) { return std::isdigit(letter); });
    return !object.parent() ? name : nameOf(*object.parent()) + (name.empty() ? "" : "/") + name;
}

// The place is that of the moment of the search. Once the game goes on, something else may lie
// there, so targets are looked up anew before each use.
struct Target {
    std::string name;
    Point place;
};

// All that a finger can reach, at its middle or near a corner, and whose name ends so.
std::vector<Target> targets(std::string_view ending = {})
{
    std::vector<Target> found;
    const Rect screen{0, 0, stage.width(), stage.height()};
    stage.root.forEachDescendant([&](const DisplayObject& object) {
        // The name comes last in the test because it climbs through all parents, which is wasted
        // on objects that can't be touched.
        if (!(object.onTouch || object.onTap) || !object.isShowing() || !nameOf(object).ends_with(ending))
            return;
        // The second place lies 35 percent of the size away from the middle: for a box of 100 by
        // 40 that is 35 across and 14 down, still inside. It finds objects whose middle is covered
        // by another. The first place that works is taken, so an object is listed once.
        const Rect box = object.contentBounds();
        for (const Point place : {box.centre(), box.centre() + Point{box.width, box.height} * 0.35})
            if (screen.contains(place) && TestGame::takerAt(place) == &object)
                return found.push_back({nameOf(object), place});
    });
    // The phone's own sheets are not part of the stage, so their parts have to be added
    // separately.
    for (const PhoneSheetView::Part& part : phone.practice->screen.parts())
        if (part.onPress && part.id.ends_with(ending))
            found.push_back({"/phone/" + part.id, part.box.centre()});
    return found;
}

// Plays one seed. The choices below are drawn from the member random, which is what makes a
// failure repeatable; adding, removing or moving a draw changes what each seed does from there on.
// A test first calls begin() or beginAsBeginner(), which fill the options and start the game, and
// then alternates rounds of moves on a bad line with checks on a sound one.
class Monkey : public testing::TestWithParam<int> {
protected:
    // ---- Who he is.

    void begin()
    {
        const Size screens[] = {{1136, 640}, {960, 640}, {1024, 640}, {1024, 768}};
        options.device.screen = random.pick(screens);
        options.language = random.chance(0.5) ? "fa" : "en";
        // An iPhone has no back key.
        const char* const stores[] = {"myket", "bazar", "parsian"};
        if (random.chance(0.2))
            options.store = random.pick(stores);
        // Only there does a failed check count as an error.
        if (random.chance(0.5))
            options.world->settings.buildType = "debug";
        if (random.chance(0.8)) {
            options.player = random.chance(0.6) ? TestGame::Who::Rich : TestGame::Who::Fresh;
            // A short-lived game creates the account in the world that the options hold, and
            // vary() changes it there. The real game starts afterwards.
            TestGame(options).changeAccount([this](standin::Call& call, Account& account) { vary(call, account); });
        }
        // Some of them are online, for live battles.
        if (random.chance(0.3))
            options.others = standin::Others::Active;
        // The account, if there is one, is already in the world, so the game must not bring one of
        // its own. Restarts rely on this too.
        options.player = TestGame::Who::None;
        startGame();
    }

    // Somebody with all lessons before him.
    void beginAsBeginner()
    {
        options.language = random.chance(0.5) ? "fa" : "en";
        options.player = TestGame::Who::None;
        // Has to be set before the game starts, since that is when he is welcomed.
        options.world->server.welcome(standin::Newcomers::Beginners);
        startGame();
    }

    // To the eve of whatever is rare: a boss, a new level, an empty purse, the end of a boost, a captcha.
    void vary(standin::Call& call, Account& account)
    {
        const int quests[] = {9, 10, 29, 40, 130, 390};
        const int levels[] = {6, 9, 14, 20, 50};
        if (random.chance(0.7)) {
            account.totalQuests = random.pick(quests);
            // The counter is derived from the total, so the two have to be changed together.
            account.q = Quests::counterAt(account.totalQuests);
        }
        // Never below the level he has: at level 30 a draw of 14 still means 30. He is then left
        // one point short of the next level: if that takes 1000 and he has 400, he gets 599.
        if (const int level = std::max(random.pick(levels), account.level); random.chance(0.6))
            account.addExperience(call.tuning, Levels::xpForNextLevel(call.tuning, level) - account.xp - 1);
        if (random.chance(0.2))
            account.gold = account.nectar = 1;
        // The power boost began so long ago that it ends between 5 and 150 from now: with a draw
        // of 60 the end is at now + 60, in the middle of play. The other boost has just begun.
        if (random.chance(0.3)) {
            account.powerBoost =
                Boost{.id = 24, .creationTime = call.now - call.tuning.POWER_BOOST_TOTAL_TIME + random.between(5, 150)};
            account.xpBoost = Boost{.id = 19, .creationTime = call.now};
        }
        if (random.chance(0.15)) {
            // One call over the limit, so the captcha is due.
            standin::RobotCheck check{.id = account.id, .calls = standin::RobotCheck::mostCalls + 1};
            call.database.save(check);
        }
    }

    void startGame()
    {
        // Replaces a game that is running, so this serves for a restart as well.
        game.emplace(options);
        // The game's own dice are seeded from here, so that its chances follow from the seed too.
        dice = Random(random.between(0, 1'000'000));
        // Set before the start, so that the very first requests can fail as well.
        game->transport().meddle = [this](const std::string& path) { return meddle(path); };
        game->start();
    }

    // ---- The line.

    std::optional<Substitute> meddle(const std::string& path)
    {
        // An empty result lets the request through. Otherwise one in four is touched.
        if (line == Line::sound || !random.chance(0.25))
            return {};
        const int codes[] = {ErrorCode::NotEnoughGold, ErrorCode::CardNotFound, ErrorCode::Inconsistency, 9999};
        const Substitute refusals[] = {standin::Refusal{random.pick(codes)}, Fault::NoConnection, Fault::Hiccup,
                                       standin::WholeReply{{{"status", false}}}};
        const Substitute spoils[] = {Fault::Garbage, Fault::Empty,   Fault::CutInHalf,
                                     Fault::Lost,    Json::object(), Json("yes")};
        const bool spoilsIt = line == Line::spoiling && random.chance(0.6);
        // Stays set until the test has reloaded the account, however many good answers come in
        // between.
        mayBeWrong |= spoilsIt;
        note(concat(spoilsIt ? "spoiled: " : "refused: ", path));
        return spoilsIt ? random.pick(spoils) : random.pick(refusals);
    }

    // ---- His moves.

    // Up to the first failure, on one kind of line. It is sound again at the end.
    void playRound(bool maySpoil)
    {
        // Relies on the order of the enumerators: spoiling has to be the last, so that leaving out
        // 2 leaves it out.
        line = Line(random.between(0, maySpoil ? 2 : 1));
        for (int moves = 0; moves < movesPerRound && !HasFailure(); ++moves) {
            move();
            // Counts down after the blocking move itself, so a value of 1 frees the line right
            // away. When nothing is blocked the number just sinks below zero and doesn't hit it
            // again.
            if (--blockedFor == 0)
                freeTheLine();
            expectNothingAmiss();
        }
        // The line has to be sound before what follows, which expects to get through. This holds
        // after a failure too.
        line = Line::sound;
        freeTheLine();
    }

    void move()
    {
        // The first number is a weight, not a percentage; they add up to 95 and may be changed
        // freely, since the sum is computed below.
        const std::pair<int, void (Monkey::*)()> moves[] = {
            {50, &Monkey::tapSomething}, {4, &Monkey::tapAnywhere}, {3, &Monkey::linger},  {5, &Monkey::drag},
            {4, &Monkey::type},          {6, &Monkey::pressBack},   {6, &Monkey::wait},    {10, &Monkey::runErrand},
            {4, &Monkey::blockTheLine},  {2, &Monkey::leave},       {1, &Monkey::restart},
        };
        int draw = random.between(1, std::accumulate(std::begin(moves), std::end(moves), 0,
                                                     [](int sum, const auto& each) { return sum + each.first; }));
        // Takes the weights off the draw until nothing is left: 52 less 50 leaves 2, less 4 is
        // below zero, so he taps anywhere.
        for (const auto& [weight, act] : moves)
            if ((draw -= weight) <= 0)
                return (this->*act)();
    }

    // He likes what he has seldom touched, which takes him to the far corners of the game.
    std::optional<Target> chooseTarget()
    {
        std::optional<Target> best;
        double bestAppeal = 0;
        // Three earlier touches halve the appeal, eight cut it to a third. The names have no
        // digits, so all cards of a list share one count and don't crowd out a lone button.
        for (const Target& target : targets())
            if (const double appeal = random.real() / std::sqrt(1 + touches[target.name]); appeal > bestAppeal)
                std::tie(best, bestAppeal) = std::tie(target, appeal);
        if (best)
            ++touches[best->name];
        return best;
    }

    void tapSomething()
    {
        const auto target = chooseTarget();
        // During an animation there may be nothing to touch; time has to pass or the next moves
        // would find the same.
        if (!target)
            return wait();
        tap(*target);
        pause();
    }

    void tap(const Target& target)
    {
        // The second tap goes to the same place without a pause by him, even if the first has
        // changed what is there. That is how an action gets started twice.
        for (int taps = random.chance(0.15) ? 2 : 1; taps > 0; --taps) {
            note("tap " + target.name);
            game->tapAt(target.place);
        }
    }

    void tapAnywhere()
    {
        note("tap anywhere");
        game->tapAt(anywhere());
    }

    // The finger stays down while the game goes on.
    void linger()
    {
        const auto target = chooseTarget();
        if (!target)
            return;
        note("linger on " + target->name);
        // Whatever was touched may be gone by the time the finger is lifted, yet the end of the
        // touch is sent all the same, at the place where it began.
        game->send(Touch{TouchPhase::Began, target->place});
        random.chance(0.5) ? wait() : pressBack();
        game->send(Touch{TouchPhase::Ended, target->place});
    }

    void drag()
    {
        note("drag");
        game->drag(anywhere(), anywhere(), random.between(30, 300));
    }

    void type()
    {
        // Amounts to refuse as well as to accept: zero, a negative one, one beyond 64 bits,
        // Persian digits, an emoji and a mere blank.
        const char* const texts[] = {"1", "250", "۱۲۰۰", "0", "-5", "99999999999999999999", "kiwi", "سیب 🍎", " "};
        const char* const keys[] = {"return", "backspace", "left"};
        const std::string text = random.pick(texts);
        note("type " + text);
        game->type(text);
        game->press({random.pick(keys)});
    }

    void pressBack()
    {
        note("back");
        // Asked before the press, which may change the scene. At home with nothing open, leaving
        // the game is right.
        const bool mayQuit = scenes.currentPath() == "Scenes.Home" && !scenes.overlay();
        game->pressBack();
        EXPECT_TRUE(mayQuit || !platform.wantsExit) << "the back key has ended the game";
        // Cleared so that the next press is judged by itself, and play goes on even where he was
        // allowed to quit.
        platform.wantsExit = false;
        pause();
    }

    void wait()
    {
        note("wait");
        game->advance(random.between(100, 3000));
    }

    // Takes those steps of it that he can, after backing out of where he can take none.
    void runErrand()
    {
        // Each seed has a favourite, so that it gets further into one matter than a fresh draw
        // each time would.
        const Errand& errand = random.chance(0.6) ? favourite : random.pick(errands);
        const auto isInReach = [](const std::string& step) { return !targets(step).empty(); };
        for (int tries = 0; tries < 3 && std::ranges::none_of(errand, isInReach); ++tries)
            pressBack();
        for (const std::string& step : errand) {
            // Up to 1000 for a step to come into reach. The targets are then searched anew, for
            // what was seen while waiting isn't kept.
            game->advanceUntil([&] { return isInReach(step); }, 1000);
            const std::vector<Target> found = targets(step);
            if (found.empty())
                continue;
            tap(random.pick(found));
            // A tap that opened a text field would be pointless without something typed into it.
            if (stage.input.keyboardFocus())
                type();
            game->advance(step == "world" ? 2000 : 300);
        }
    }

    void blockTheLine()
    {
        // A cut makes requests fail, which a sound line must not do; there he just holds the
        // answers back for a while.
        const bool isCut = line != Line::sound && random.chance(0.3);
        note(isCut ? "cut the line" : "hold");
        isCut ? game->transport().setReachable(false) : game->hold();
        blockedFor = random.between(1, 6);
    }

    void freeTheLine()
    {
        // Undoes both ways of blocking without asking which it was, so it may also be called when
        // nothing is blocked.
        game->transport().setReachable(true);
        game->release();
    }

    void leave()
    {
        // From a glance at another app to 25 hours, which takes him into another day.
        const Seconds absences[] = {2, 100, 400, 90'000};
        const Seconds away = random.pick(absences);
        note(concat("away for ", away));
        // A load that is under way isn't begun anew, and his lots may end meanwhile.
        mayBeWrong |= launcher.isAtWork();
        // The order counts: the game is suspended before the time jumps, and the server catches up
        // before the game resumes, so that the client meets a world in which all that was due has
        // happened.
        game->send(SystemEvent{SystemEvent::Type::applicationSuspend});
        game->skip(away);
        // The world hasn't slept.
        game->server().tick();
        game->send(SystemEvent{SystemEvent::Type::applicationResume});
    }

    void restart()
    {
        note("restart");
        // The world in the options outlives the game, so he comes back to the account he left. The
        // kind of line stays too.
        startGame();
        pause();
    }

    // Mostly he lets the game answer, but not always.
    void pause() { game->advance(random.chance(0.3) ? 0 : random.between(50, 450)); }
    Point anywhere() { return {random.real(0, stage.width()), random.real(0, stage.height())}; }

    // ---- What must hold.

    // By the back key where it works, and else by whatever there is to tap. An animation gets the time to end first, or
    // he would buy pack after pack.
    bool findsTheWayHome()
    {
        // A captcha or a missing name is dealt with where it shows up. Otherwise nine tries in ten
        // press back, and the tenth taps something, for a screen that the back key can't leave.
        // After 200 tries he counts as lost.
        for (int tries = 0; tries < 200; ++tries) {
            game->advanceUntil([this] { return game->isIdle() && !launcher.isAtWork(); });
            if (game->canReach("quest"))
                return true;
            if (stage.input.keyboardFocus() && scenes.overlayPath() == "Scenes.CaptchaOverlay")
                answerCaptcha();
            else if (scenes.overlayPath() == "Scenes.NewProfileOverlay" && game->canReach("name"))
                giveAName();
            else
                tries % 10 < 9 ? pressBack() : tapSomething();
            game->advance(500);
        }
        return false;
    }

    void answerCaptcha()
    {
        note("answer the captcha");
        // The right answer is read from the server's database; he can't read pictures.
        submit(game->server().database().find<standin::RobotCheck>(mainPlayer.id).value().answer);
    }

    void giveAName()
    {
        note("give a name");
        game->tap("name");
        submit(concat("Monkey", random.between(1, 9999)));
    }

    void submit(const std::string& text)
    {
        // Needs a focused text field. What earlier moves have typed there would otherwise stand
        // before the answer.
        stage.input.keyboardFocus()->setText({});
        game->type(text);
        game->press({"return"});
    }

    void expectNothingAmiss()
    {
        // Painting comes before the checks, so that trouble which shows up while drawing is put
        // down to the move just made.
        DrawList list;
        game->game().paint(list);
        EXPECT_EQ(game->takeErrors(), std::vector<std::string>{});
        EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
        EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
    }

    void expectHomeInOrder()
    {
        // The label may still be on its way to the new amount, so it is given time before it is
        // judged.
        const auto showsGold = [this] { return game->get<ZNNumberLabelView>("goldLabel").value() == mainPlayer.gold; };
        EXPECT_TRUE(game->advanceUntil(showsGold)) << "the gold on the screen is stale";
        // At home the press has to ask for the end of the game. If it doesn't, something that is
        // closed by now still takes the key. The exchange clears the request again.
        game->pressBack();
        EXPECT_TRUE(std::exchange(platform.wantsExit, false)) << "the back key is still somebody else's";
        expectNothingAmiss();
    }

    void note(const std::string& what)
    {
        log("monkey:", what);
        // Scene and overlay are those at the time of the note, which for most moves is before they
        // act.
        journal.push_back(concat(scenes.currentPath(), ' ', scenes.overlayPath(), ": ", what));
        if (journal.size() > journalLength)
            journal.pop_front();
    }

    void TearDown() override
    {
        if (HasFailure())
            for (const std::string& entry : journal)
                std::puts(entry.c_str());
    }

    // Has to stay above favourite: members are initialised in this order, and the choice of the
    // favourite is already a draw.
    Random random{std::uint64_t(GetParam())};
    const Errand& favourite = random.pick(errands);
    Line line = Line::sound;
    bool mayBeWrong = false;
    // In moves.
    int blockedFor = 0;
    // Kept through all rounds and restarts, so later rounds go on to what the earlier ones have
    // left out.
    std::map<std::string, int> touches;
    std::deque<std::string> journal;

    TestGame::Options options;
    // Empty until the options have been drawn, and filled anew at each restart.
    std::optional<TestGame> game;
};

} // namespace

TEST_P(Monkey, BreaksNothing)
{
    begin();
    for (int round = 0; round < roundCount; ++round) {
        playRound(true);
        ASSERT_FALSE(HasFailure());
        // Comes before the comparison, because it also waits for loads and requests to end.
        ASSERT_TRUE(findsTheWayHome()) << game->tree();
        // Twice, for gold that is pushed during a load may be newer than what that brings.
        for (int loads = std::exchange(mayBeWrong, false) ? 2 : 0; loads > 0; --loads) {
            note("reload");
            launcher.reload();
            ASSERT_TRUE(findsTheWayHome()) << game->tree();
        }
        // What a live battle has brought is pushed.
        game->advanceUntil([this] { return belongings().dump() == belongings(game->account()).dump(); }, 2000);
        // The same comparison once more, now to fail with both texts shown if the wait above has
        // run out.
        ASSERT_EQ(belongings().dump(), belongings(game->account()).dump());
        expectHomeInOrder();
    }
}

// Whatever he has pressed, the mentors lead him on as soon as he listens.
TEST_P(Monkey, NeverLosesHisTeachers)
{
    // From this lesson on he counts as taught, so that a round doesn't wait for a next lesson that
    // may not come yet.
    constexpr int lessonOfLevelFive = 1800;
    beginAsBeginner();
    for (int round = 0; round < roundCount; ++round) {
        // No spoiled answers here, since this test doesn't reload the account and so couldn't put
        // right what they leave wrong.
        playRound(false);
        ASSERT_FALSE(HasFailure());
        // A sheet of the phone may still be open from his last move and would be in the learner's
        // way.
        for (int tries = 0; tries < 10 && !phone.practice->screen.parts().empty(); ++tries)
            pressBack();
        // Noted after the wild round, so that progress made by chance isn't taken for what the
        // mentors achieve.
        const int lesson = TutorialManager2.tutorialId;
        const auto hasLearnt = [lesson] {
            return TutorialManager2.tutorialId > lesson || TutorialManager2.tutorialId >= lessonOfLevelFive;
        };
        Learner learner(*game);
        ASSERT_TRUE(learner.playUntil(hasLearnt)) << learner.lastEntries() << game->tree();
    }
}

// Each seed runs both tests, under names that end in its number, such as
// Seed/Monkey.BreaksNothing/3, so a failing one can be picked out.
INSTANTIATE_TEST_SUITE_P(Seed, Monkey, testing::ValuesIn(seeds()), testing::PrintToStringParamName());
