/*
 * Builds the settings box row by row and ties its buttons to the free functions above the class.
 * Music is switched at once, a new language waits for a restart, and the account buttons lead to
 * other overlays or to the Google connection, which get the path of this overlay so that they can
 * come back to it. Outside the home country the language flags and the Google button are left out.
 * create has to make form_ before the add methods run, as they put their rows into it.
 */
#include "base/Log.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/account/AccountOverlays.h"
#include "features/account/GoogleConnection.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/CurrencyCheck.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Switch.h"
#include "ui/AudioManager.h"
#include "ui/FormOverlay.h"

namespace {

constexpr int helpId = 4;
constexpr double boxWidth = 420;
constexpr double rowHeight = 30;
constexpr double gap = 10;
constexpr double widestCaption = 120;
constexpr double codeWidth = 255;
constexpr Size flagSize{44, 30};
constexpr Size buttonSize{120, 34};

// Relies on create having sent Init. The properties go first and the box is opened last, so the
// chat already has the player's details when it appears.
void openSupportChat()
{
    zarnNative.crispSDK({{"operation", "SetProperties"},
                         {"websiteId", Constants.Crisp_Website_Id},
                         {"playerId", toText(mainPlayer.id)},
                         {"nickName", mainPlayer.name},
                         {"appVersion", Toolbox::getAppVersion()},
                         {"platform", platform.device.platformName},
                         {"deviceModel", platform.device.model},
                         {"market", Build::store().name},
                         {"level", toText(mainPlayer.level)},
                         {"locale", Language.lang}});
    zarnNative.crispSDK({{"operation", "OpenChatBox"}, {"locale", Language.lang}});
}

// The saved setting is what the switch starts from when the overlay is next built, while
// musicEnabled is the state of the running game. That state is set before the music is started or
// stopped.
void switchMusic(bool isOn)
{
    settings.saveSetting(Setting::bgMusicEnabled, isOn);
    log("Music is Enabled :", isOn ? "true" : "false");
    AudioManager.musicEnabled = isOn;
    if (isOn)
        AudioManager.playMusic("GV-bg-music.mp3");
    else
        AudioManager.stopMusic();
    log(isOn ? "Music Started" : "Music Stopped");
}

// The screens that have been built keep their texts, so the game has to be started again. The back key puts that off.
void chooseLanguage(const char* code)
{
    Language.setLanguagePrefrence(code);
    showSimpleDialog({.title = "Language",
                      .text = "Language change text",
                      .buttonText = "Quit",
                      .action = [] { platform.wantsExit = true; },
                      .onBack = [] {}});
}

void changeAccount()
{
    // With previousOverlay set, closing the restore overlay comes back here and not to the
    // question for new installs.
    scenes.showOverlay(RestoreGameParams{.previousOverlay = SettingsParams::scenePath});
}

void connectToGoogle()
{
    // False means no restore, so startConnection chooses between link and unlink by the device and
    // the player's state. The path is the overlay that opens after an error.
    GoogleConnection.askAndConnect(false, SettingsParams::scenePath);
}

void changeName()
{
    // Only the price is checked here. The level is dealt with in addRenaming, which greys the
    // button.
    if (checkPlayerCurrency(Constants.PlayerChangeNameCostNectar, true))
        scenes.showOverlay(ChangeNameParams{});
}

// Support, music, language, and all about the account that is no part of the profile.
class SettingsOverlayClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        zarnNative.crispSDK({{"operation", "Init"}, {"websiteId", Constants.Crisp_Website_Id}});
        // If the chat cannot be had, a mail to support is opened instead. The connection hangs on
        // life, so it belongs to this overlay.
        zarnNative.supportChatUnavailable.connect(life, [] { phone.openURL(concat("mailto:", Build::_supportEmail)); });
        form_ = addBox({.title = Language["Settings"], .width = boxWidth, .help = {helpId, HomeParams::scenePath}});
        form_->addButtons({{.label = Language["Send Feedback"], .onRelease = openSupportChat, .id = "support"},
                           {.label = Language["Credits"],
                            .onRelease = [] { scenes.showOverlay(CreditsParams{}); },
                            .isSecondary = true,
                            .id = "credits"}});
        addMusicAndLanguage();
        form_->addDivider();
        addAccount();
        form_->addDivider();
        addRenaming();
        Analytics::logEvent("Settings Scene Shown");
    }

    void addMusicAndLanguage()
    {
        Group& row = form_->addRow(rowHeight);
        // Places in a row are counted from its middle, so -half is the edge where reading begins.
        const double half = form_->rowWidth() / 2;
        // The music counts as on as long as nothing has been saved.
        auto& music = row.add<Switch>(
            {}, {.isOn = settings[Setting::bgMusicEnabled].boolean(true), .onChange = switchMusic, .id = "music"});
        addCaption(row, Language["Background Music"] + ":", music, -half);
        if (!Build::_isMyCountry)
            return;

        auto& flags = row.add<Group>();
        // Taking flags by reference is enough, because addFlag is used only within this method.
        // The button's own action outlives it and therefore captures code by value, a pointer to a
        // literal.
        const auto addFlag = [&flags](double side, const char* picture, const char* code) {
            // The centres lie at (44 + 10) / 2 = 27 on either side, which leaves a gap of 10
            // between the flags.
            flags.add<ZNButtonView>(
                {side * (flagSize.width + gap) / 2, 0},
                {.imageName = picture, .size = flagSize, .onRelease = [code] { chooseLanguage(code); }, .id = code});
        };
        addFlag(-1, "General/Flag_of_Persia.png", "fa");
        addFlag(1, "General/british-flag.png", "en");
        // Has to follow both addFlag calls, because the caption's neighbour is placed by the width
        // of the finished group.
        addCaption(row, Language["Prefered Language:"], flags, gap);
    }

    // Both stand side by side from that place on, which counts in the direction of reading.
    static void addCaption(Group& row, std::string text, DisplayObject& control, double start)
    {
        const auto& caption = row.add<Text>({Language.mirrorX(start), 0}, {.text = std::move(text),
                                                                           .color = Palette::darkBlueColor,
                                                                           .maxWidth = widestCaption,
                                                                           .anchor = Language.leadingAnchor()});
        // The control's middle is found from the caption's real width, which maxWidth limits. With
        // a start of -200, a caption 100 wide and a control 60 wide it is -200 + 100 + 10 + 30 =
        // -60, and mirrorX then fits that to the direction of reading.
        control.x = Language.mirrorX(start + caption.width() + gap + control.width() / 2);
    }

    void addAccount()
    {
        Group& row = form_->addRow(rowHeight);
        auto& code = row.add<TextField>({}, {.size = {codeWidth, rowHeight},
                                             .text = mainPlayer.restoreKey,
                                             .fontSize = 15,
                                             .isEditable = false,
                                             .id = "linkCode"});
        addCaption(row, Language["Your link code is:"], code, -form_->rowWidth() / 2);
        form_->addText(Language["Settings link help"]).setFontSize(11);

        // Described once, because it stands alone outside the home country and beside the Google
        // button within it.
        const Form::Button change{.label = Language["Change account"],
                                  .onRelease = changeAccount,
                                  .isSecondary = true,
                                  .id = "changeAccount"};
        if (!Build::_isMyCountry) {
            form_->addButton(change);
            return;
        }
        // Matches startConnection, which unlinks only on iOS and only a player with a verified
        // address.
        const bool canUnlink = mainPlayer.hasVerifiedEmail && platform.device.isIOS();
        const Form::Button google{.label = Language[canUnlink ? "Disconnect Google" : "Connect to Google"],
                                  .onRelease = connectToGoogle,
                                  .id = "google"};
        // Google comes last in the list, so back() is its button. It is greyed for a linked player
        // who cannot unlink, as on Android; a linked player on iOS can press it to disconnect.
        form_->addButtons({change, google}).back()->setGreyed(mainPlayer.hasVerifiedEmail && !canUnlink);
    }

    void addRenaming()
    {
        Group& row = form_->addRow(buttonSize.height);
        // The note and the button share this room. In a row 400 wide the note gets 400 - 120 - 10
        // = 270, from -200 to 70, and the button's middle is at (400 - 120) / 2 = 140, so it spans
        // 80 to 200 and the gap of 10 remains.
        const Rect room = Rect::around({}, {form_->rowWidth(), buttonSize.height});
        const std::string note = Language.localizedString(
            "You can change your at level", {{"level", Constants.MinPlayerLevelForChangingName},
                                             {"price", Language.amount(Constants.PlayerChangeNameCostNectar)}});
        row.add<Text>(Language.leadingEdge(room), {.text = note,
                                                   .color = Palette::darkBlueColor,
                                                   .width = room.width - buttonSize.width - gap,
                                                   .align = Language.languageAlignment(),
                                                   .maxHeight = room.height,
                                                   .anchor = Language.leadingAnchor()});
        row.add<ZNButtonView>({Language.mirrorX((room.width - buttonSize.width) / 2), 0},
                              {.size = buttonSize,
                               .label = Language["Change Name"],
                               .fontSize = 14,
                               .onRelease = changeName,
                               .id = "changeName"})
            .setGreyed(mainPlayer.level < Constants.MinPlayerLevelForChangingName);
    }

    Ref<Form> form_;
};

} // namespace

std::unique_ptr<Scene> makeSettingsOverlay()
{
    return std::make_unique<SettingsOverlayClass>();
}
