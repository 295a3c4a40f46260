#pragma once

#include "features/profile/ProfileLesson.h"
#include "features/profile/ProfileManager.h"
#include "ui/TabBar.h"

class FactTable;
class MedalCase;
class PrivatePane;

// A player's page: the medal case and two tables of facts. In its tab the player may change avatar and mood, and slide
// the page aside for the private details. In an overlay it can only be read.
class ProfileView final : public TabContentView {
public:
    // Without an id it is the player's own. Another's page is blank until the server has answered.
    explicit ProfileView(std::optional<int> playerID = {}, bool isOverlay = false);

    // Of the case and the tables, which lie around the origin in an overlay.
    static Size pageSize();

    // Reads the profile again.
    void checkForUpdate();
    void sendPrivateInfoToServer();
    // The lesson on this page begins, or goes on.
    void profileTutorialSteps();

    void show() override;
    void hide() override;

private:
    // It tells the page when the server has taken the choice.
    template <class Params>
    Action opensPicker(ProfileLesson::Step step);
    void addPrivatePane();
    void repaint(const ProfileInfo& profile);
    void didPressPrivatePageButton();

    std::optional<int> playerID_;
    bool isOverlay_;
    // All that slides.
    Group& page_ = add<Group>();
    Ref<MedalCase> middleBoxView_;
    Ref<FactTable> leftTable_;
    Ref<FactTable> rightTable_;
    Ref<ZNButtonView> privatePageButton_;
    Ref<PrivatePane> privatePane_;
    bool isPaneOpen_ = false;
    ProfileLesson lesson_{page_};
};
