#pragma once

#include "features/home/BuildingView.h"
#include "features/home/MineGold.h"
#include "features/home/RizazoWalks.h"
#include "scene/Text.h"

class ShopButton;
class ZNButtonView;

// The buildings on their picture, each a door to a feature. Its origin is the picture's top left corner.
class Village : public Group {
public:
    Village();

    // What the tutorial leads the player to. The screen behind that door then goes on teaching.
    enum class Lesson { none, cards, battle, quest, firstPack, other };
    Lesson lesson = Lesson::none;
    // From the word of the tutorial's script.
    static Lesson lessonNamed(std::string_view word);

    Ref<MineGold> mineGold;
    RizazoWalks walks{life};

    // Follows the player: levels, titles, the sale, the cards that are ready and the unread messages.
    void refresh();
    // Until the next refresh.
    void showButtonTitles(bool areShown);
    // What a lesson shows in place of the battle building that the player's level gives him.
    void showBattleBuilding(std::optional<bool> isThere);
    // Once the mentor has explained the sign that stands there until then.
    Action onSignExplained;

    // Until `visit` ends, the shop wiggles for a player who has yet to get a hero there.
    void inviteToShop(const Life& visit);
    // The player's cards of these ids fly from the shop to the cards building.
    void animateReceivingCards(const std::vector<int>& cardIds);

private:
    template <class View>
    View& addBuilding(Point plot);
    ZNButtonView& addDoor(Point plot, const std::string& picture, std::string name, Action onRelease);
    void standOn(Point plot, ZNButtonView& door);
    void addUnreadBadge();

    void explainBattleSign();
    void openQuests() const;
    void openShop() const;

    void updateAvailableCards();
    void updateUnreadMessagesLabel();

    Ref<BuildingView> mine_;
    Ref<BuildingView> military_;
    Ref<BuildingView> tribe_;
    Ref<ZNButtonView> battle_;
    Ref<ZNButtonView> battleSign_;
    Ref<ShopButton> shopButton_;
    std::optional<bool> hasBattleBuilding_;

    Ref<Group> titles_;
    Ref<Group> avCards_;
    Ref<Group> unreadBadge_;
    Ref<Image> unreadDisc_;
    Ref<Text> unreadLabel_;
};
