#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/ads.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "shop/VideoRewardsService.h"
#include "ui/MainDialog.h"

namespace {

int64_t Balance(const DebugConsole& console, CurrencyType type) {
    return PlayerCurrencyService().GetTotalAvailableCurrencyAmount(*console.Player().coreInfo, type);
}

// What a product brings on this land, so that the amounts fit the player.
int64_t AmountOf(const DebugConsole& console, const char* productId) {
    const GameConfig& config = console.Context().Config();
    const int32_t land = console.Player().coreInfo->landProgress->landNumber;
    if (const InGameProduct* product = config.GetInGameProductById(productId)) {
        return product->GetRewardAmount(land, config);
    }
    for (const IAPProduct& product : config.products) {  // "com.company.game.gemsproduct3"
        if (product.iapId.view().ends_with("." + std::string(productId))) return product.GetRewardAmount(land, config);
    }
    return 0;
}

void AddWithShow(const DebugConsole& console, int64_t amount, CurrencyType type) {
    console.AddCurrency(amount, type);
    const CurrencyAmount shown(CurrencyHelper::CurrencyTemplateId(type), amount);
    if (MainDialog* main = console.Main()) main->AddCurrencyWithRewardAnimation(shown, {});
}

void FillAdPool(DebugConsole& console) {
    PlayerTO& player = console.Player();
    const int64_t earned = player.gameData->dailyData->standardCurrencyEarnedToday;
    const int32_t gain = console.Context().Config().root->adsPoolConfig->gainAdsCurrencyAmountOnMerge;
    console.Context().videoRewardsService->UpdateAdPool(player, earned + gain);
    console.Context().videoRewardsService->onAdPoolChanged();
}

bool HasRoomForShield(DebugConsole& console) {
    const bool hasRoom =
        Balance(console, CurrencyType::Shields) < console.Context().Config().root->maxShieldsConfig->maxShields;
    if (!hasRoom) console.Refuse("all shields are there");
    return hasRoom;
}

constexpr ConsoleEntry kCurrencyEntries[] = {
    {"Currency/Add Gems",
     [](DebugConsole& console) { console.AddCurrency(AmountOf(console, "gemsproduct3"), CurrencyType::Premium); }},
    {"Currency/Add Coins",
     [](DebugConsole& console) { console.AddCurrency(AmountOf(console, "coinproducts6"), CurrencyType::Standard); }},
    {"Currency/Remove Coins",
     [](DebugConsole& console) { console.AddCurrency(-AmountOf(console, "coinproducts5"), CurrencyType::Standard); }},
    {"Currency/Remove Energy",  // leaves one
     [](DebugConsole& console) {
         const int64_t energy = Balance(console, CurrencyType::Energy);
         if (energy > 1) {
             console.AddCurrency(1 - energy, CurrencyType::Energy);
         } else {
             console.Refuse("no more than one is left");
         }
     }},
    {"Currency/Add Coins W Anim",
     [](DebugConsole& console) { AddWithShow(console, AmountOf(console, "coinproducts3"), CurrencyType::Standard); }},
    {"Currency/Add Energy W Anim",
     [](DebugConsole& console) { AddWithShow(console, AmountOf(console, "energyproduct3"), CurrencyType::Energy); }},
    {"Currency/Add Stars W Anim", [](DebugConsole& console) { AddWithShow(console, 20, CurrencyType::Stars); }},
    {"Currency/Add Gems W Anim",
     [](DebugConsole& console) { AddWithShow(console, AmountOf(console, "gemsproduct3"), CurrencyType::Premium); }},
    {"Currency/Add Shield",
     [](DebugConsole& console) {
         if (HasRoomForShield(console)) console.AddCurrency(1, CurrencyType::Shields);
     }},
    {"Currency/Add Shield with Anim",
     [](DebugConsole& console) {
         if (HasRoomForShield(console)) AddWithShow(console, 1, CurrencyType::Shields);
     }},
    {"Currency/Add 100 Halloween Pumpkin",
     [](DebugConsole& console) { console.AddCurrency(100, CurrencyType::Pumpkin); }},
    {"Currency/Add Candy", [](DebugConsole& console) { console.AddCurrency(4, CurrencyType::Candy); }},
    {"Currency/Add Scratchcard", [](DebugConsole& console) { console.AddCurrency(1, CurrencyType::ScratchCard); }},
    {"Currency/Add Mana Potions", [](DebugConsole& console) { console.AddCurrency(4, CurrencyType::ManaPotion); }},
    {"Currency/Add Pet XP Potions", [](DebugConsole& console) { console.AddCurrency(4, CurrencyType::XPPotion); }},
    {"Currency/Add Silver Wildcard", [](DebugConsole& console) { console.AddCurrency(2, "WildCard_Silver"); }},
    {"Currency/Add Gold Wildcard", [](DebugConsole& console) { console.AddCurrency(2, "WildCard_Gold"); }},
    {"Currency/Add Silver PeaceShield", [](DebugConsole& console) { console.AddCurrency(1, "PeaceShieldSilver"); }},
    {"Currency/Add Free Spin Ticket",
     [](DebugConsole& console) { console.AddCurrency(1, CurrencyType::LuckySpinFreeTicket); }},
    {"Currency/Add Bingo Points",
     [](DebugConsole& console) { console.AddCurrency(10, CurrencyType::BingoTournamentPoints); }},
    {"Currency/Egg Tournament Ticket",
     [](DebugConsole& console) { console.AddCurrency(1, CurrencyType::PickOrBankTicket); }},
    {"Currency/Egg Tournament Tournament Token",
     [](DebugConsole& console) { console.AddCurrency(10, CurrencyType::PickOrBankTournamentToken); }},
    {"Currency/Egg Tournament Special Token",
     [](DebugConsole& console) { console.AddCurrency(3, CurrencyType::PickOrBankSpecialToken); }},
    {"Currency/Revenge Warrant", [](DebugConsole& console) { console.AddCurrency(1, CurrencyType::RevengeWarrant); }},
    {"Currency/Remove Shield",
     [](DebugConsole& console) {
         const bool hasAny = Balance(console, CurrencyType::Shields) > 0;
         if (hasAny) {
             console.AddCurrency(-1, CurrencyType::Shields);
         } else {
             console.Refuse("no shield is left");
         }
     }},
    {"Currency/Add Tribe Coins", [](DebugConsole& console) { console.AddCurrency(100, CurrencyType::TribeCoin); }},
    {"Currency/Add Level Stars 100", [](DebugConsole& console) { console.AddCurrency(100, CurrencyType::Stars); }},
    {"Currency/AdPool", FillAdPool},
    {"Currency/Add 5 Slot Spins", [](DebugConsole& console) { console.AddCurrency(5, CurrencyType::Spins); }},
    {"Currency/Add 20 Slot Spins", [](DebugConsole& console) { console.AddCurrency(20, CurrencyType::Spins); }},
    {"Currency/Add 20 Slot Spins W Anim", [](DebugConsole& console) { AddWithShow(console, 20, CurrencyType::Spins); }},
    {"Currency/Christmas Spins", [](DebugConsole& console) { console.AddCurrency(10, CurrencyType::ChristmasSpins); }},
    {"Currency/Lunar New Year", [](DebugConsole& console) { console.AddCurrency(10, "PickShufflePacketTicket"); }},
    {"Currency/Deal Or No Deal", [](DebugConsole& console) { console.AddCurrency(10, "DealOrNoDealTicket"); }},
    {"Currency/Deal Or No Deal Special Token",
     [](DebugConsole& console) { console.AddCurrency(10, "DealOrNoDealSpecialToken"); }},
};

}  // namespace

void AddCurrencyEntries(DebugConsole& console) {
    console.Add(kCurrencyEntries);
}
