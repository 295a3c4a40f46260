#pragma once

#include "features/chat/ChatRoom.h"
#include "features/chat/TrainerStatusButtonView.h"
#include "ui/TabBar.h"

class ZNProgressBarView;

// The page of the school: for trainers its chat and what they have achieved, for everybody else what it is about.
class SchoolView final : public TabContentView {
public:
    SchoolView();

    void show() override;
    // For a step of the tutorial, which ends when the player has become a trainer. It may let him only say yes.
    void pointAtTrainerStatus(bool isTutorial, Action done);

private:
    void addTrainerItems();
    void refresh();
    void showReward() const;

    // What trainers see.
    Group& chatItems_ = add<Group>();
    Ref<ChatRoom> room_;
    Ref<ZNProgressBarView> traineeProgressBar_;

    // What all others see.
    Group& introduction_ = add<Group>();
    Ref<Text> schoolDescription_;

    Ref<TrainerStatusButtonView> trainerStatusButton_;
};
