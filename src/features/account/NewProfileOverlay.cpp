/*
 * Takes a first name and, depending on whether a player is loaded, either sends it to the server
 * or creates a player with it. A refused name brings suggestions as buttons, which only fill the
 * field, so OK must still be pressed. A created player who has come back with a temporary name
 * goes through send once more. Success ends in finish, which reloads the game if there was no
 * player when the overlay was built, and then calls the completion callback.
 */
#include "core/Language.h"
#include "features/account/AccountCalls.h"
#include "features/account/NameOverlay.h"
#include "features/navigation/AccountScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"

namespace {

constexpr int mostOfferedNames = 4;
constexpr int namesPerLine = 2;
constexpr Size namePitch{135, 34};
constexpr int bouncePause = 3000;

// A name that contains NEWBIE anywhere counts as temporary, and so does the lack of a loaded
// player.
bool hasOwnName()
{
    return mainPlayer.isLoaded() && mainPlayer.name.find("NEWBIE") == std::string::npos;
}

// Where a player chooses his first name, and is offered others if it is taken. If there is no player yet, it makes him.
class NewProfileOverlayClass final : public NameOverlay {
    void create(const SceneParams& params) override
    {
        completionCallback_ = params.as<NewProfileParams>().completionCallback;
        Form& form = addNameBox(false);
        form.addButton({.label = Language["OK"], .onRelease = [this] { submit(); }, .id = "createAccountButton"});
        offerHeading_ = {form.addDivider(), form.addText(Language["Select Another Name"])};
        for (const auto& row : offerHeading_)
            row->isVisible = false;
        // 4 names at 2 to a line give 2 rows, each 34 - 8 = 26 high. They are made once and stay
        // empty until names are offered.
        for (int line = 0; line < mostOfferedNames / namesPerLine; ++line)
            offerLines_.emplace_back(form.addRow(namePitch.height - 8));
    }

    void show(Phase phase, const SceneParams& params) override
    {
        NameOverlay::show(phase, params);
        // A player who already has a name of his own needs no question: the overlay goes at once,
        // but the callback still runs.
        if (phase == Phase::Did && hasOwnName()) {
            scenes.hideOverlay();
            finish();
        }
    }

    void send(const std::string& name) override
    {
        if (!mainPlayer.isLoaded())
            return createPlayer(name);
        // The hold on the indicator lives inside the callback, so it needs no release of its own
        // on success or failure.
        const auto takeAnswer = [this, busy = activityIndicator.hold()](const NameResult& result) {
            result.changed ? didGetName() : createOfferedNames(result.suggestions);
        };
        sendUserNameToServer(name, life.guard(takeAnswer), offerReloadOr(title, complainOfFailure(title)));
    }

    // A load offers no names. So if it has brought a temporary one, the server is asked for the chosen one again.
    void createPlayer(const std::string& name)
    {
        // Once the player is loaded, send takes its server branch and does not come back here to
        // create another.
        const auto didLoad = [this, name, busy = activityIndicator.hold()] {
            hasOwnName() ? didGetName() : send(name);
        };
        gameLoad.createNewPlayerWithUsername(
            name, {.didFinishLoading = life.guard(didLoad), .failedToLoad = complainOfFailure(title)});
    }

    void didGetName()
    {
        hideWithAnimation();
        finish();
    }

    void finish()
    {
        if (startsTheGame_)
            gameLoad.reload();
        // The callback is moved out before it is called, so a second finish would find it empty.
        callIfSet(std::exchange(completionCallback_, {}));
    }

    void createOfferedNames(const std::vector<std::string>& names)
    {
        for (const auto& row : offerHeading_)
            row->isVisible = true;
        // The names of an earlier refusal have to go first, or the new buttons would lie on top of
        // them.
        for (const auto& line : offerLines_)
            line->removeChildren();
        const int count = std::min(int(names.size()), mostOfferedNames);
        for (int index = 0; index < count; ++index)
            addOfferedName(names[index], index, count);
        fitBox();
    }

    void addOfferedName(const std::string& name, int index, int count)
    {
        const int line = index / namesPerLine;
        // Counts the other names on the same line, so that the line is centred. With 3 names, the
        // first line has 1 neighbour each and places them at -67.5 and 67.5; the third name has 0
        // and stands at 0.
        const int neighbours = std::min(namesPerLine, count - line * namesPerLine) - 1;
        const double x = (index % namesPerLine - neighbours / 2.0) * namePitch.width;
        auto& button = offerLines_[line]->add<ZNButtonView>({Language.mirrorX(x), 0},
                                                            {.imageName = "General/GV-smallCellBG.png",
                                                             .size = {namePitch.width - 4, namePitch.height - 2},
                                                             .label = name,
                                                             .font = Font::Text,
                                                             .labelColor = Palette::darkBlueColor,
                                                             .onRelease = [this, name] { nameField->setText(name); },
                                                             .id = concat("offeredName", index + 1)});
        // The delay grows with the index, 3000 for the first name and 6000 for the second, so the
        // labels bounce in turn.
        animateOfferedName(*button.label, bouncePause * (index + 1));
    }

    void animateOfferedName(Text& label, int delay)
    {
        stage.moveTo(label, {.time = 400,
                             .delay = delay,
                             .y = label.y + 5,
                             .xScale = 0.75,
                             .yScale = 0.5,
                             .easing = Easing::inOutSine,
                             .goesBack = true});
    }

    // The launcher has given up before this overlay, and waits to be set going again.
    const bool startsTheGame_ = !mainPlayer.isLoaded();
    Action completionCallback_;
    std::vector<Ref<DisplayObject>> offerHeading_;
    std::vector<Ref<Group>> offerLines_;
};

} // namespace

std::unique_ptr<Scene> makeNewProfileOverlay()
{
    return std::make_unique<NewProfileOverlayClass>();
}
