#pragma once

#include "base/Global.h"
#include "base/Life.h"
#include "data/BaseAchievements.h"
#include "data/BaseHeroItems.h"
#include "data/BaseShopItems.h"
#include "data/CardComboData.h"
#include "data/FullHelpContent.h"
#include "data/ProfileTables.h"
#include "data/TutorialData.h"

// The client's tables, with their texts in the player's language. Each is made when it is first asked for.
// Fruits and cards are in model/Card.h.
class GameData {
public:
    GameData();

    // These rows live as long as the game, and all who hold one see what is written into it.
    const Table<Achievement>& baseAchievements();
    const Table<AchievementsSet>& baseAchievementsSet();
    Table<BaseShopItem>& baseShopItems();
    Table<HelpTopic>& fullHelpChunks();
    const Table<Medal>& medals();
    const Table<Mood>& moods();
    const Table<GenderLabel>& genderData();
    const Table<TribePositionLabel>& tribePositionData();

    // Any id has an avatar and any number a set; 0 stands for 1. Looking up an avatar makes its set too.
    const Avatar& getAvatarByID(int id);
    const AvatarSet& getAvatarSetByID(int id);
    int findAvatarSet(int avatarId);
    // Those looked up so far.
    const Table<AvatarSet>& avatarSets() const { return avatarSets_; }

    // A download replaces these whole while the player loads: keep ids or copies, not pointers.
    const Table<BaseHeroItem>& baseHeroItems();
    const Table<CardCombo>& cardComboData();
    const TableTexts& fruitTexts();
    const TutorialScript& tutorialData();
    const TutorialTexts& tutorialTexts();

    // Gives the boosts the prices that hold until the server names its own. Call it when the player has loaded.
    void priceBoosts(int playerLevel, double nectarPrice);
    // Writes the golden hours as they are now into their help topic.
    void updateGoldenTimeContent();

private:
    struct Modules {
        std::optional<Table<BaseHeroItem>> heroItems{};
        std::optional<Table<CardCombo>> combos{};
        std::optional<TableTexts> fruitTexts{};
        std::optional<TutorialScript> tutorial{};
        std::optional<TutorialTexts> tutorialTexts{};
    };

    Life life_;
    Modules modules_;
    // Empty until first asked for.
    Table<Achievement> achievements_;
    Table<AchievementsSet> achievementsSets_;
    Table<BaseShopItem> shopItems_;
    Table<HelpTopic> helpTopics_;
    Table<Medal> medals_;
    Table<Mood> moods_;
    Table<GenderLabel> genders_;
    Table<TribePositionLabel> tribePositions_;
    Table<Avatar> avatars_;
    Table<AvatarSet> avatarSets_;
};

inline GameData& gameData = globalPlace<GameData>.object;
