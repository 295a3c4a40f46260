/*
 * Writes a shop reply into mainPlayer and then brings the loaded screens up to date. takeGrants
 * does the first and returns what a caller may want to present. updateUIAfterRewards has to follow
 * it, so that the screens find the new state.
 */
#include "features/payments/Grants.h"

#include "core/Constants.h"
#include "features/avatars/AvatarSets.h"
#include "features/cards/CardsScreen.h"
#include "features/navigation/HomeScreen.h"
#include "features/navigation/ShopScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "scene/SceneManager.h"

namespace {

void takeAmounts(const Json& data)
{
    // These overwrite the balances, so the reply has to carry totals and not differences.
    data["gold"].into(mainPlayer.gold);
    data["nectar"].into(mainPlayer.nectar);
    if (data["fill_potion"].boolean())
        mainPlayer.potionAmount = Constants.Potion_Capacity;
}

// Gives whether it has grown.
bool takeBankBalance(const Json& data)
{
    if (!mainPlayer.bankBuilding)
        return false;
    const std::int64_t former = mainPlayer.bankBuilding->gold;
    data["bank_account_balance"].into(mainPlayer.bankBuilding->gold);
    return mainPlayer.bankBuilding->gold > former;
}

void takeBoosts(const Json& data, int boostId)
{
    if (const auto time = data["xpboost_created_at"].asInteger())
        mainPlayer.xpBoost = Boost{boostId, *time};
    if (const auto time = data["pwboost_created_at"].asInteger()) {
        mainPlayer.powerBoost = Boost{boostId, *time};
        // A power boost also changes the cards themselves, so each one owned is updated.
        for (auto& [id, card] : mainPlayer.cards)
            card.applyPowerBoostToCard();
    }
}

} // namespace

Grants takeGrants(const Json& data, int boostId)
{
    // Read before takeAmounts overwrites it, for the comparison in isBanked.
    const std::int64_t pocket = mainPlayer.gold;
    takeAmounts(data);
    takeBoosts(data, data["boost_id"].integer(boostId));
    if (mainPlayer.ladder)
        data["step"].into(mainPlayer.ladder->step);
    data["wheel_of_fortune_opens_in"].into(mainPlayer.chanceBoxOpenningTime);

    // takeBankBalance stands before the && so that the balance is stored in any case. If the bank
    // goes from 500 to 800 while the gold stays at 200, isBanked is true; if the gold changes too,
    // it is false.
    Grants grants{.cards = readUserCards(data["cards"]),
                  .avatars = data["avatars"].as<std::vector<int>>(),
                  .isBanked = takeBankBalance(data) && mainPlayer.gold == pocket};
    // The reply's card is replaced by what addCard returns, so the caller presents the player's
    // version.
    for (auto& [id, card] : grants.cards)
        card = mainPlayer.addCard(card);
    if (!grants.cards.empty()) {
        AchievementManager.checkColletionAchievements();
        AchievementManager.checkSecretAchievements();
    }
    for (const int id : grants.avatars)
        addAvatar(id);
    // Its avatar pack and gold packs may have none left to give.
    if (!grants.avatars.empty())
        SKComponent.productList.reset();
    return grants;
}

void retireBundle(int bundleId)
{
    // Erasing comes first, so the search below can't pick the same bundle again. An unknown id, or
    // a bundle that isn't the active one, leaves activeBundleId as it is.
    if (mainPlayer.bundles.erase(bundleId) == 0 || mainPlayer.activeBundleId != bundleId)
        return;
    const auto next = std::ranges::find_if(mainPlayer.bundles, [](const auto& row) { return row.second.showOnHome; });
    mainPlayer.activeBundleId = next == mainPlayer.bundles.end() ? std::nullopt : std::optional(next->first);
}

void updateUIAfterRewards()
{
    CardsScreen::refreshIfLoaded();
    if (auto* shop = scenes.find<ShopScreen>())
        shop->refreshBundles();
    if (auto* home = scenes.find<HomeScreen>()) {
        home->updateGold();
        home->updateUI();
    }
}
