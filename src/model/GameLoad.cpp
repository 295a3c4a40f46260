#include "model/GameLoad.h"

#include "core/Dialogs.h"

void offerReload(std::string title, std::string text)
{
    showSimpleDialog(
        {.title = std::move(title), .text = std::move(text), .buttonText = "Reload", .action = gameLoad.reload});
}

FailureCallback showFailureOrOfferReload(std::string title)
{
    return offerReloadOr(title, showFailure(title));
}

FailureCallback offerReloadOr(std::string title, FailureCallback tell)
{
    return [title = std::move(title), tell = std::move(tell)](const Failure& failure) {
        if (failure.mayHaveBeenDone())
            offerReload(title, "Network error");
        else
            callIfSet(tell, failure);
    };
}
