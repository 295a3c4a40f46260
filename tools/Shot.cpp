/*
 * Takes a screen or overlay of the game through a list of scripted steps in an offscreen window
 * and saves what is then drawn as a PNG. The command line is first parsed into settings for a test
 * game and an ordered list of steps. Making the Shoot object does the work: it prepares the
 * player, opens the scene and performs the steps, and the picture is asked of it afterwards.
 * Problems from the game, bad arguments and missing texts or pictures meet in one reporting
 * function, which decides the exit code.
 */
#include "app/Scenes.h"
#include "base/Log.h"
#include "core/Language.h"
#include "core/Stores.h"
#include "core/Toolbox.h"
#include "features/account/AccountCalls.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/AccountScenes.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "platform/Window.h"
#include "scene/Pictures.h"
#include "tests/TestGame.h"

#include <cstdio>
#include <stdexcept>

namespace {

// Doubles as the text of the exception for wrong arguments, so it reaches stderr through report()
// and the program ends with 1.
constexpr const char* usage = R"(usage: tools/shot SCENE FILE.png [options] [steps]

Draws a screen or an overlay without a display. SCENE is a row of src/app/Scenes.cpp, with or without "Scenes.".

  --lang fa|en       the language (fa)
  --size 1136x640    in pixels; it also decides the device class (960x640, 1024x640; 1024x768 is an iPad)
  --player WHO       rich, the sample player; new, at level 5 after the tutorial; or beginner, before it (rich)
  --level N          that player at another level: up to 3 with the first card art, from 15 with the potion lab
  --switches JSON    more for the load to say, such as {"retouched_tutorial": true}
  --store TYPE       a store type in place of the build's; appstore and sibche make the device an iPhone
  --params JSON      in place of the sample parameters
  --settings JSON    written into the player's settings, such as {"activeTutorial": "liveBattle"}
  --tree             prints the display tree, with names, places and sizes

Steps run in their order. Without any --wait or --frames, a second passes before each step and after the last.

  --wait MS          lets time pass
  --tap ID           taps the object with that id or text, or the place X,Y
  --drag X,Y,X,Y     drags from one place to another
  --type TEXT        types into the focused field
  --key NAME         presses a key: back, return, left, ...
  --push JSON        brings a record from the hub, such as a line of a chat
  --teach JSON       runs a step of the tutorial, such as {"type": "action", "key": "pointAtShop"}, on what is in sight
  --phone WHAT       asks the practice phone for signIn, permission or message, or for a page: URL, or popup:URL
  --frames N,MS      takes N pictures, MS apart; FILE then shows all such pictures side by side
)";

// The words differ from the enumerators: "new" gives Fresh, while "beginner" gives New.
const std::map<std::string, TestGame::Who> players{
    {"rich", TestGame::Who::Rich}, {"new", TestGame::Who::Fresh}, {"beginner", TestGame::Who::New}};

// Kept as plain text, for what counts as a valid value depends on the name and is decided in
// Shoot::take().
struct Step {
    std::string name;
    std::string value;
};

// The optional fields tell "not given" from a given value. The settings start as an empty object
// instead, so that going through their members does nothing without --settings.
struct Arguments {
    std::string scene;
    std::string file;
    std::string language = "fa";
    TestGame::Who player = TestGame::Who::Rich;
    std::optional<int> level;
    std::optional<Json> switches;
    std::string store;
    Size size{1136, 640};
    std::optional<Json> params;
    Json settings = Json::object();
    bool printsTree = false;
    std::vector<Step> steps;
};

// An option whose value fails its condition isn't refused here but falls through to the steps. So
// "--player bob" becomes a step of that name, which take() turns down with the usage text once its
// turn comes, after the scene has been opened.
Arguments readArguments(const std::vector<std::string>& words)
{
    if (words.size() < 2)
        throw std::invalid_argument(usage);
    Arguments arguments{scenePathOf(words[0]), words[1]};
    for (size_t index = 2; index < words.size(); ++index) {
        // The reference stays on the option's name while the index moves on to its value in the
        // conditions below. --tree is tested before that move, because it takes no value.
        const std::string& option = words[index];
        if (option == "--tree")
            arguments.printsTree = true;
        else if (++index == words.size())
            throw std::invalid_argument(usage);
        else if (option == "--lang")
            arguments.language = words[index];
        else if (option == "--player" && players.contains(words[index]))
            arguments.player = players.at(words[index]);
        else if (option == "--level" && Json(words[index]).integer() > 0)
            arguments.level = Json(words[index]).integer();
        else if (option == "--store" && Stores::named(words[index]).type != StoreType::none)
            arguments.store = words[index];
        else if (option == "--size")
            arguments.size = Size::parse(words[index]);
        else if (option == "--switches")
            arguments.switches = Json::parse(words[index]).value();
        else if (option == "--params")
            arguments.params = Json::parse(words[index]).value();
        else if (option == "--settings")
            arguments.settings = Json::parse(words[index]).value();
        else
            arguments.steps.push_back({option, words[index]});
    }
    return arguments;
}

// Empty unless all of it is numbers.
std::vector<double> numbersIn(const std::string& text)
{
    // "10,20" gives {10, 20}, but "10,x" gives nothing at all, so callers can tell a place from a
    // name by the count.
    std::vector<double> numbers;
    for (const std::string& piece : split(text, ',')) {
        const auto number = Json(piece).asNumber();
        if (!number)
            return {};
        numbers.push_back(*number);
    }
    return numbers;
}

// Half size, three in a row.
Bitmap sideBySide(const std::vector<Bitmap>& frames)
{
    // There must be at least one frame, since the first one sets the cell size. All frames are
    // expected to be equally large.
    const int count = int(frames.size());
    const int columns = std::min(count, 3);
    const Bitmap cell = frames[0].halved();
    // The number of rows is rounded up: 4 frames make 3 columns and (4 + 2) / 3 = 2 rows.
    Bitmap sheet{cell.width * columns, cell.height * ((count + columns - 1) / columns)};
    sheet.pixels.resize(size_t(sheet.width) * sheet.height);
    for (int index = 0; index < count; ++index) {
        // Copied line by line, since a line of the sheet is wider than one of a frame. With halves
        // of 568 by 320, frame 4 goes to row 4 / 3 = 1 and column 4 % 3 = 1, so its corner is at
        // 568, 320.
        const Bitmap half = frames[index].halved();
        for (int y = 0; y < half.height; ++y)
            std::copy_n(
                &half.pixels[y * half.width], half.width,
                &sheet.pixels[(index / columns * half.height + y) * sheet.width + index % columns * half.width]);
    }
    return sheet;
}

// As the game would.
void askPhoneFor(const std::string& what)
{
    constexpr std::string_view popup = "popup:";
    if (what == "signIn")
        zarnNative.initCon();
    else if (what == "permission")
        Toolbox::checkContactsPermission({}, SettingsParams::scenePath);
    else if (what == "message")
        sendMobileNumberToServer("09123456789", {}, {});
    else if (what.starts_with(popup))
        phone.webPopup.show({.frame = Rect::around(stage.centre(), {340, 235}), .url = what.substr(popup.size())});
    else if (!phone.openURL(what))
        throw std::invalid_argument(usage);
}

// Keeps a reference to the window, which therefore has to outlive it.
class Shoot {
public:
    Shoot(const Arguments& arguments, Window& window)
        : window_(window), game_({.player = arguments.player,
                                  .language = arguments.language,
                                  .device = deviceFor(arguments.size),
                                  .store = arguments.store,
                                  .others = standin::Others::Active})
    {
        window.setContentSize(stage.contentSize());
        // Level, switches and settings are in place before the scene opens, so that it is built
        // with them.
        if (arguments.level)
            game_.setLevel(*arguments.level);
        if (arguments.switches)
            game_.setSwitches(*arguments.switches);
        for (const auto& [key, value] : arguments.settings.members())
            settings.setSettingForKey(key, value);
        MessagePipe.createHub();
        MessagePipe.initHub();
        // Null for a scene outside the table, which then opens with empty parameters unless
        // --params gives some.
        const SceneRow* row = scenes.row(arguments.scene);
        game_.open(arguments.scene, arguments.params ? *arguments.params : row ? row->sampleParams() : SceneParams{});

        const auto setsTime = [](const Step& step) { return step.name == "--wait" || step.name == "--frames"; };
        // Two taps thus take 3000 ms in all, and no steps at all still leave 1000 ms for the scene
        // to settle. A single --wait or --frames sets every pause to 0.
        const double pause = std::ranges::any_of(arguments.steps, setsTime) ? 0 : 1000;
        for (const Step& step : arguments.steps) {
            game_.advance(pause);
            take(step);
        }
        game_.advance(pause);
        if (arguments.printsTree)
            std::fputs(game_.tree().c_str(), stdout);
    }

    // Once --frames has taken pictures, the file shows just those, and later steps leave no trace
    // in it. Even a single one comes out at half size.
    Bitmap picture() { return frames_.empty() ? capture() : sideBySide(frames_); }

private:
    static Device deviceFor(Size size)
    {
        // 1024 by 768 gives 1.33 and so an iPad, 960 by 640 gives 1.5 and so a desktop.
        return {.model = size.width / size.height < 1.4 ? "iPad" : "Desktop",
                .utcOffset = minutesEastOfUtc(),
                .screen = size};
    }

    void take(const Step& step)
    {
        // Empty for ordinary text, so the counts checked below also validate the values: "--wait
        // soon" matches no branch and ends in the usage text.
        const std::vector<double> numbers = numbersIn(step.value);
        if (step.name == "--wait" && numbers.size() == 1) {
            game_.advance(numbers[0]);
        } else if (step.name == "--tap") {
            // A text that reads as two numbers, such as "3,4", is taken for a place, never for an
            // id.
            numbers.size() == 2 ? game_.tapAt({numbers[0], numbers[1]}) : game_.tap(step.value);
        } else if (step.name == "--drag" && numbers.size() == 4) {
            game_.drag({numbers[0], numbers[1]}, {numbers[2], numbers[3]});
        } else if (step.name == "--type") {
            game_.type(step.value);
        } else if (step.name == "--key") {
            game_.press({step.value});
        } else if (step.name == "--push") {
            game_.server().hub().publish(standin::Hub::everyone, Json::parse(step.value).value());
        } else if (step.name == "--teach") {
            // Looked up when the step runs, so earlier steps decide which screen the lesson points
            // at.
            const TutorialHosts::Host host = tutorialHosts.inSight();
            const auto lesson = Json::parse(step.value).value().as<TutorialStep>();
            TutorialManager2.processTutorial(lesson, host.name, host.view.get());
        } else if (step.name == "--phone") {
            askPhoneFor(step.value);
        } else if (step.name == "--frames" && numbers.size() == 2) {
            for (int count = 0; count < numbers[0]; ++count) {
                // The wait comes before the picture: "3,100" takes them 100, 200 and 300 ms after
                // the step begins. Further --frames steps add to the same sheet.
                game_.advance(numbers[1]);
                frames_.push_back(capture());
            }
        } else {
            throw std::invalid_argument(usage);
        }
    }

    Bitmap capture()
    {
        DrawList list;
        game_.game().paint(list);
        return window_.capture(list);
    }

    Window& window_;
    TestGame game_;
    std::vector<Bitmap> frames_;
};

bool hasProblems = false;

// Doesn't stop the run, so the picture is still written where possible, though the exit code
// becomes 1.
void report(const std::string& problem)
{
    std::fprintf(stderr, "%s\n", problem.c_str());
    hasProblems = true;
}

} // namespace

int main(int argc, char** argv)
{
    // Set before the game is made, so that problems during its start are reported too.
    TestGame::onProblem = report;
    try {
        const Arguments arguments = readArguments({argv + 1, argv + argc});
        const auto window = Window::open({.size = arguments.size, .isOffscreen = true});
        if (!window)
            return 1;
        // Declared after the window and so destroyed before it, as its reference requires.
        Shoot shoot(arguments, *window);
        if (!shoot.picture().savePng(arguments.file))
            report("could not write " + arguments.file);
        // Asked after the picture is done, so that the lookups of the whole run are covered.
        for (const std::string& key : Language.missingKeys())
            report("missing text: " + key);
        for (const std::string& name : pictures.missingNames())
            report("missing picture: " + name);
    } catch (const std::exception& error) {
        report(error.what());
    }
    return hasProblems ? 1 : 0;
}
