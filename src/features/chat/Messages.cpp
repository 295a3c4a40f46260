#include "core/Language.h"
#include "data/TutorialData.h"
#include "features/chat/ChatView.h"
#include "features/chat/InboxView.h"
#include "features/chat/MessagePipe.h"
#include "features/chat/SchoolView.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/Screen.h"

namespace {

constexpr int inboxHelpId = 14;
constexpr int chatHelpId = 15;
constexpr int schoolHelpId = 38;

bool isAtSchool()
{
    constexpr int lowestLevel = 5;
    return mainPlayer.coachTest && mainPlayer.level >= lowestLevel;
}

// The chat of the player's room, his inbox, and the chief's news or the school.
class Messages final : public Screen {
    void create(const SceneParams&) override
    {
        tutorialHosts.host(*this);
        tutorialHosts.offer(*this, "goToThirdTab", [this](const TutorialStep&, const Action& done) {
            if (mainPlayer.coachTest && mainPlayer.tribe)
                bar->selectButtonWithId(MessagesParams::schoolTab);
            done();
        });
        tutorialHosts.offer(*this, "pointAtTrainerStatus", [this](const TutorialStep& step, Action done) {
            if (!school_ || !school_->isShowing())
                return TutorialManager2.passOverSequence();
            school_->pointAtTrainerStatus(step.isTutorial, std::move(done));
        });
        addTabs();
        // Not at once, for whoever accepts an invitation leaves the screen first.
        mainPlayer.tribeChanged.connect(life, [this] { stage.after(life, 0, [this] { renewTabs(); }); });
    }

    void show(Phase phase, const SceneParams& params) override
    {
        if (phase != Phase::Will)
            return;
        readChats();
        // Help, and whatever a banner has led to, come back without parameters, to all as it was.
        if (params.isAbsent())
            return;
        if (scenes.previousPath() != HelpParams::scenePath)
            previousScene_ = wayBackTo(scenes.previousPath());
        addTabs();
        select(params.as<MessagesParams>().selectedTab);
    }

    // All that is said counts as read while the player is here, whatever tab he looks at.
    void readChats()
    {
        const auto readSoon = [this] {
            reading_.renew();
            stage.after(reading_, 0, [] { MessagePipe.markAsRead(); });
        };
        MessagePipe.message.connect(shown, readSoon);
        MessagePipe.coachMessage.connect(shown, readSoon);
        MessagePipe.markAsRead();
    }

    void addTabs()
    {
        addTabBar({.previousScene = previousScene_});
        const bool hasRoom = !MessagePipe.room().empty();
        if (hasRoom)
            bar->addTab<ChatView>({Language["Tribe Chat"], chatHelpId});
        bar->addTab<InboxView>({Language["Notifications"], inboxHelpId}, fetchSystemMessages);
        if (hasRoom && isAtSchool())
            school_ = bar->addTab<SchoolView>({Language["School"], schoolHelpId});
        else if (hasRoom)
            bar->addTab<InboxView>({Language["Tribe Chief Message"], inboxHelpId}, fetchTribeBroadcastMessages);
    }

    // The player has another room, or none.
    void renewTabs()
    {
        const int tab = bar->selectedTab();
        addTabs();
        if (isShowing())
            select(tab);
    }

    void select(int tab) { bar->selectButtonWithId(bar->button(tab) ? tab : 1); }

    std::string previousScene_ = HomeParams::scenePath;
    Ref<SchoolView> school_;
    Life reading_{life};
};

} // namespace

std::unique_ptr<Scene> makeMessages()
{
    return std::make_unique<Messages>();
}
