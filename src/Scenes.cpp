/*
 * Lists the game's scenes by path, each with its kind, a way to make it and, for some, sample
 * parameters. sceneTable builds the whole list anew at each call, but nothing in it is made yet:
 * the rows hold functions, which create a scene or its parameters only when they are called.
 * Scenes that aren't open yet have rows too, and share one maker.
 */
#include "Scenes.h"

// Screens have no headers, so a row declares the function that it names: a maker, or one that gives sample parameters.
#define MAKER(function)                                                                                                \
    [] {                                                                                                               \
        extern std::unique_ptr<Scene> function();                                                                      \
        return function();                                                                                             \
    }
// The declaration inside the lambda stands for a function in the global namespace, because the
// macro is used in sceneTable, which is there. So the function has to be defined outside any
// namespace, and not as static. A misspelt name compiles, and shows only when the program is
// linked.
#define SAMPLE(function)                                                                                               \
    [] {                                                                                                               \
        extern SceneParams function();                                                                                 \
        return function();                                                                                             \
    }

// Has to stay outside the unnamed namespace below. Declared in there, it would be a different
// function, one that this file would have to define itself.
std::unique_ptr<Scene> makeNotOpenYet();

namespace {

// To open such a scene, replace its row with one that has the same path and kind, its own MAKER
// and, if it needs parameters, a sample.
SceneRow notOpenYet(std::string path, SceneRow::Kind kind)
{
    return {.path = std::move(path), .kind = kind, .make = makeNotOpenYet, .isOpen = false};
}

// Keeps only the pointer, so give it a string literal, which lasts as long as the program. The
// text is parsed at each call and not when the table is built, so a mistake in it shows only once
// that row's sample is asked for.
std::function<SceneParams()> sample(const char* json)
{
    return [json] { return Json::parse(json).value(); };
}

} // namespace

// A row without a fourth entry has no sample. Use sample for parameters that fit into a line of
// JSON, and SAMPLE where a function has to put them together.
std::vector<SceneRow> sceneTable()
{
    using enum SceneRow::Kind;
    // In alphabetical order.
    return {
        {"Scenes.AlertOverlay", Overlay, MAKER(makeAlertOverlay),
         sample(R"({"title": "Error", "text": "Error occurred", "buttonText2": "Cancel"})")},
        {"Scenes.AssignCardScene", Screen, MAKER(makeAssignCardScene),
         sample(R"({"previousScene": "Scenes.DepartmentofLabor"})")},
        notOpenYet("Scenes.Battle", Screen),
        {"Scenes.BattleAnimationScene", Screen, MAKER(makeBattleAnimationScene), SAMPLE(sampleBattleAnimation)},
        notOpenYet("Scenes.BundleDetailsView", Overlay),
        {"Scenes.CaptchaOverlay", Overlay, MAKER(makeCaptchaOverlay)},
        notOpenYet("Scenes.CaptureEmailOverlay", Overlay),
        {"Scenes.CardOverlay", Overlay, MAKER(makeCardOverlay), SAMPLE(sampleCardOverlay)},
        {"Scenes.Cards", Screen, MAKER(makeCards)},
        {"Scenes.ChooseDeck", Screen, MAKER(makeChooseDeck), sample(R"({"mode": "quest"})")},
        notOpenYet("Scenes.Collection", Screen),
        notOpenYet("Scenes.ComboListScene", Screen),
        notOpenYet("Scenes.DailyRewardsOverlay", Overlay),
        {"Scenes.DepartmentofLabor", Screen, MAKER(makeDepartmentofLabor)},
        notOpenYet("Scenes.Enhance", Screen),
        notOpenYet("Scenes.Evolve", Screen),
        notOpenYet("Scenes.ExistingPlayerOverlay", Overlay),
        {"Scenes.Gallery", Screen, MAKER(makeGallery)},
        {"Scenes.GalleryCards", Screen, MAKER(makeGalleryCards)},
        {"Scenes.GalleryList", Screen, MAKER(makeGalleryList)},
        {"Scenes.GalleryTabs", Screen, MAKER(makeGalleryTabs)},
        notOpenYet("Scenes.HelpScene", Screen),
        notOpenYet("Scenes.HeroEvolveScene", Screen),
        notOpenYet("Scenes.HeroScene", Screen),
        {"Scenes.Home", Screen, MAKER(makeHome)},
        notOpenYet("Scenes.LadderDetailsView", Overlay),
        notOpenYet("Scenes.LeagueScene", Screen),
        notOpenYet("Scenes.LiveBattle", Screen),
        {"Scenes.Loading", Screen, MAKER(makeLoading)},
        notOpenYet("Scenes.MessagesScene", Screen),
        {"Scenes.Military", Screen, MAKER(makeMilitary)},
        notOpenYet("Scenes.NewInstallOverlay", Overlay),
        notOpenYet("Scenes.RankingsScene", Screen),
        notOpenYet("Scenes.RestoreGameOverlay", Overlay),
        {"Scenes.Sample", Screen, MAKER(makeSample)},
        notOpenYet("Scenes.SettingsOverlay", Overlay),
        notOpenYet("Scenes.Shop", Screen),
        notOpenYet("Scenes.SocialScene", Screen),
        notOpenYet("Scenes.StoreLeague", Overlay),
        notOpenYet("Scenes.StoryScene", Overlay),
        notOpenYet("Scenes.TribeFinderScene", Screen),
        notOpenYet("Scenes.TribeManager", Screen),
        notOpenYet("Scenes.VasSubscriptionOverlay", Overlay),
        {"Scenes.WarningOverlay", Overlay, MAKER(makeWarningOverlay),
         sample(R"({"description": "Kiwi77", "image": "Shop/4. Gold Pack.png", "goldAmount": 1500})")},
        {"Scenes.WheelOfFortuneView", Overlay, MAKER(makeWheelOfFortuneView),
         sample(R"({"winnerBoxText": "15,000", "firstBoxText": "3,750", "secondBoxText": "12"})")},
        {"Scenes.WithdrawOverlay", Overlay, MAKER(makeWithdrawOverlay)},
        {"Scenes.WorldMap", Screen, MAKER(makeWorldMap)},
    };
}
