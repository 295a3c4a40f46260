#include "model/GameLoad.h"

#include "core/Dialogs.h"

void offerReload(std::string title, std::string text)
{
    showSimpleDialog(
        {.title = std::move(title), .text = std::move(text), .buttonText = "Reload", .action = gameLoad.reload});
}

FailureCallback showFailureOrOfferReload(std::string title)
{
    return [title = std::move(title)](const Failure& failure) {
        if (failure.isUnanswered && !failure.hasNeverLeft)
            offerReload(title, "Network error");
        else
            showSimpleDialog(title, failure.text);
    };
}
