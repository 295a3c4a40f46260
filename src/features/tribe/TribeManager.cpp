#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/tribe/CreateTribeView.h"
#include "features/tribe/Invitation.h"
#include "features/tribe/TribeMemberView.h"
#include "features/tribe/TribeUpgradeView.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/Form.h"
#include "ui/Screen.h"

namespace {

constexpr int membersHelpId = 5;
constexpr int upgradeHelpId = 6;
constexpr int editHelpId = 7;
constexpr double formWidth = 400;

// Asks a player into the tribe by his name.
class InviteView final : public TabContentView {
public:
    InviteView()
    {
        Form& form = add<Form>({0, body.top() + 16}, formWidth);
        name_ = form.addField({.caption = Language["Player name"] + ":", .id = "playerName"});
        form.addText(Language["Invite description"]);
        form.addButton({.label = Language["Invite"], .onRelease = [this] { invite(); }});
        form.layOut();
    }

private:
    void invite()
    {
        if (name_->text().empty())
            return showSimpleDialog("Invite", "You need to enter someone's name, otherwise who would we invite???");
        invitePlayer(name_->text());
    }

    Ref<TextField> name_;
};

void goHome()
{
    scenes.gotoScene(HomeParams{});
}

// The player's tribe, with a tab for all that his position allows.
class TribeManager final : public Screen {
    void create(const SceneParams&) override { addChatButton(); }

    // His position, or the tribe, may have changed since the last visit.
    void show(Phase phase, const SceneParams&) override
    {
        if (phase != Phase::Will)
            return;
        // He may have been away in the chat or the help when he was removed.
        if (!mainPlayer.isInTribe())
            return goHome();
        mainPlayer.tribeChanged.connect(shown, goHome);
        // What he has typed stays, but he may have admitted somebody in his inbox.
        if (std::exchange(position_, mainPlayer.positionInTribe) == mainPlayer.positionInTribe && isReturn())
            return members_->reload();

        const bool isChief = position_ == TribePosition::Chief;
        addTabBar();
        members_ = bar->addTab<TribeMemberView>({Language["Tribe Members"], membersHelpId});
        bar->addTab<TribeUpgradeView>({Language["Tribe Upgrade"], upgradeHelpId});
        if (isChief)
            bar->addTab<CreateTribeView>({Language["Edit Tribe"], editHelpId}, CreateTribeView::Mode::edit);
        if (mayInvitePlayers())
            bar->addTab<InviteView>({Language["Invite Player"], membersHelpId});
    }

    // For which the tabs were made.
    TribePosition position_ = TribePosition::None;
    Ref<TribeMemberView> members_;
};

} // namespace

std::unique_ptr<Scene> makeTribeManager()
{
    return std::make_unique<TribeManager>();
}
