#include "server/Tutorial.h"

#include "core/Endpoints.h"
#include "data/TutorialData.h"

namespace standin {

namespace {

Answer setState(Call& call, Account& account)
{
    account.tutorialId = call.body["id"].integer();
    account.tutorialIndex = call.body["index"].integer();
    return {};
}

} // namespace

bool isAtStartOfTutorial(const Account& account)
{
    return account.tutorialIndex == 1;
}

void describeTutorial(const Account& account, Json& data)
{
    // The last step does nothing: whoever stands there has had it all.
    static const std::vector<TutorialStep> steps = TutorialScript::read(builtInFile("TutorialData"))->steps;
    const bool isInTutorial = account.tutorialId > 0;
    data.set("tutorial_id", isInTutorial ? account.tutorialId : steps.back().id);
    data.set("tutorial_index", isInTutorial ? account.tutorialIndex : int(steps.size()));
}

void addTutorial(Routes& routes)
{
    routes.post(API_TutorialStateSet, withAccount(setState));
}

} // namespace standin
