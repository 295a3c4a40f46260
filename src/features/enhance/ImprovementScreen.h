#pragma once

#include "features/cards/CardView.h"
#include "ui/Screen.h"

// The base of the screens that make one of the player's cards stronger. A visit without parameters, on the way back
// from the help or the chat, goes on with the last one. Without its card a screen gives way to the cards.
class ImprovementScreen : public Screen {
protected:
    struct Visit {
        int cardId = 0;
        // The cards if empty.
        std::string previousScene{};
        // Without the bar, and so without a way out.
        bool isTutorial = false;
    };

    static constexpr Size cardSize{178, 250};

    virtual Visit readVisit(const SceneParams& params) const = 0;
    // The player's cards and money may have changed even if the visit is not new.
    virtual void showCard(bool isNewVisit) = 0;

    // As it is now, or as it last was.
    const UserCard& card();
    bool isTutorial() const { return visit_.isTutorial; }

    // What the lesson asks for has been tried, and may fail.
    void allowLeaving();
    // For that try, which doesn't count if there is no connection.
    FailureCallback tellOfFailure(const std::string& title);
    // It has been done. A lesson without an end is passed over when the player leaves.
    void endLesson();

    static CardView::Options bigCard(int cardId);
    // A button that can't be pressed is pale.
    static void setButtonEnabled(ZNButtonView& button, bool isEnabled);

private:
    void show(Phase phase, const SceneParams& params) final;

    Visit visit_;
    bool hasTried_ = false;
    UserCard card_;
};
