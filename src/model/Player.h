#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "model/PlayerState.h"

// The one who plays. There is one object for the whole run: `playerLoader` refills it, and empties it first when
// another account comes.
//
// The server decides every amount. Its calls copy what it answers into the player and then run `onSuccess`. Either
// callback may be left out.
class Player : public PlayerState {
public:
    Player();

    // Forgets the account. What belongs to the device stays.
    void reset();
    bool isLoaded() const { return id != 0; }

    // The server's version of the constants and error texts, from the moment that a load is answered.
    std::optional<int> latestConstantsVersion;

    // The loading screen has its other layout.
    bool newSplash = false;

    // ---- What the player has.

    // Null if the player doesn't have it.
    UserCard* card(int cardId) { return findRow(cards, cardId); }
    Building* building(BuildingType type);
    // The newcomers' chat room doesn't count.
    bool isInTribe() const { return tribe && tribe->id > 0; }

    // A card that he has got, as the server names it. It gains by his power boost, its kind counts as seen, and a hero
    // joins the others.
    const UserCard& addCard(UserCard card);
    // He has it no longer, and nothing that he has makes use of it.
    void removeCard(int cardId);
    int numberOfCards() const { return int(cards.size()); }
    // Ready, and not at work.
    int numberOfAvailableCards() const;
    bool isSeenCardWithId(int baseId) const;
    bool haveCardWithId(int baseId) const;
    // Marks the cards that a list of records names by "id" as used by a building. Gives the ids that the player owns.
    std::vector<int> markCardsAsUsed(const Json& records);
    // Lets the cards of such a list rest, each from its "last_used_at".
    void restCards(const Json& records);

    // A fight has brought him there. Above the level for which the newcomers' room lends its fort, that closes, and
    // its workers are free.
    void reachLevel(int newLevel);
    // From the level that unlocks them, a player has a mine and a bank even before a load has reported them.
    void updatePlayerGoldBuilding();
    void updatePlayerBankBuilding();
    // Ends the server's stop of gold collections once its time is past.
    void updateGoldCollection();

    // Of the golden hour; 0 outside it.
    Seconds bonusRemainingTime() const;
    // The "check" of the requests that the server guards by its counter.
    std::string check() const;

    // He enters a tribe, leaves it for another, or is without one. The cards that worked for the old tribe begin to
    // rest.
    void changeTribe(std::optional<Tribe> newTribe, TribePosition position);
    // After each such change. Whoever keeps something that hangs on the tribe listens; a load renews all of that
    // anyway.
    Signal<> tribeChanged;

    // If the player can't pay, a dialog says how much is missing and offers the shop.
    bool checkPlayerCurrency(std::int64_t amount, bool useNectar = false) const;
    // That dialog alone, with the missing amount as it is to be read.
    static void showShortfall(const char* title, const std::string& missing, bool useNectar = false);

    // ---- Rating.

    // Asks for a rating, unless the player has given one. "Later" leads to the scene.
    void showRateOverlay(const std::string& scenePath);
    void rateMeNow();
    void rateMeLater(const std::string& scenePath);

    // ---- Account calls.

    struct NameResult {
        // False if the name is taken.
        bool changed = false;
        std::vector<std::string> suggestions{};
    };
    void sendUserNameToServer(const std::string& newName, std::function<void(const NameResult&)> onSuccess,
                              FailureCallback onFailure);
    // Answers with the number as the server has stored it.
    void sendMobileNumberToServer(const std::string& number,
                                  std::function<void(const std::optional<std::string>& stored)> onSuccess,
                                  FailureCallback onFailure);
    void sendVerificationCodeToServer(const std::string& code, std::function<void(bool verified)> onSuccess,
                                      FailureCallback onFailure);
    void captureUserEmail(const std::string& email, Action onSuccess, FailureCallback onFailure);

    // ---- Game calls.

    // Leaves `collection` as it is.
    void getCardCollection(std::function<void(const std::vector<int>& baseIds)> onSuccess, FailureCallback onFailure);
    void collectGold(std::function<void(std::int64_t collected)> onSuccess = {}, FailureCallback onFailure = {});
    // The server takes as much as there is room for.
    void depositToBank(Action onSuccess, FailureCallback onFailure);
    void withdrawFromBank(std::int64_t amount, Action onSuccess, FailureCallback onFailure);
    // Without an amount, up to the brim.
    void fillPotion(std::optional<int> amount, Action onSuccess, FailureCallback onFailure);
    void submitCaptchaResult(const std::string& answer, Action onSuccess, FailureCallback onFailure);
    void claimFBReward(Action onSuccess, FailureCallback onFailure);
    void claimInstagramReward(Action onSuccess, FailureCallback onFailure);
    void playerComeback();
    void coach(bool makeMeCoach, Action onSuccess, FailureCallback onFailure);
    // Sends `activeHeroID` and the items of `heroSet`.
    void setHeroesDetails(Action onSuccess, FailureCallback onFailure);

    struct Gift {
        std::optional<std::int64_t> addedGold{};
        std::optional<std::int64_t> addedNectar{};
        std::optional<int> addedPotion{};
    };
    void redeemRewardCode(const std::string& code, std::function<void(const Gift&)> onSuccess,
                          FailureCallback onFailure);

    struct WheelResult {
        struct Prize {
            std::int64_t gold = 0;
            std::int64_t nectar = 0;

            void fields(auto& f)
            {
                f("gold", gold);
                f("nectar", nectar);
            }
        };

        // The prizes are numbered from 1 to 3.
        std::optional<int> wonPrizeIndex{};
        Table<Prize> prizes{};
    };
    void turnTheWheel(std::function<void(const WheelResult&)> onSuccess, FailureCallback onFailure);
};

inline Player& mainPlayer = globalPlace<Player>.object;
