/*
 * Compares a price with the player's gold or nectar and, if he has too little, opens a dialog that
 * names the gap and can lead to the shop's currency tab. Nothing is deducted here; a true result
 * only says that the balance suffices at this moment.
 */
#include "features/navigation/CurrencyCheck.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ShopParams.h"

bool checkPlayerCurrency(std::int64_t amount, bool useNectar)
{
    const std::int64_t balance = useNectar ? mainPlayer.nectar : mainPlayer.gold;
    // With 380 in hand and a price of 500, the dialog names 120. A balance that equals the price
    // is enough.
    if (balance < amount)
        showShortfall("Shop", Language.amount(amount - balance), useNectar);
    return balance >= amount;
}

void showShortfall(const char* title, const std::string& missing, bool useNectar)
{
    // A battle can't wait while the player shops.
    const Scene* scene = scenes.current();
    // Without a current scene nothing holds the player, so he may leave.
    const bool mayLeave = !scene || !scene->holdsPlayer();
    const ShopParams shopParams{.selectedTab = ShopParams::currencyTab, .scrollingToNectarPacks = useNectar};
    showSimpleDialog({.title = title,
                      .text = Language.localizedString(useNectar ? "You need more nectar" : "You need more money",
                                                       {{"money", missing}}),
                      .buttonText = mayLeave ? "Cancel" : "OK",
                      .buttonText2 = !mayLeave   ? ""
                                     : useNectar ? "Get Nectar"
                                                 : "Get Gold",
                      .action2 = [shopParams] { scenes.gotoScene(ShopParams::scenePath, shopParams); }});
}
