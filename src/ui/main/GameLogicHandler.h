// Actions of no feature of their own: free energy, peace shields, the board's colours, bundles for game currencies.
// Each checks everything, then changes the context's player, then tells the server; a refusal has changed nothing.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "schema/forward/currency.h"
#include "schema/forward/shop.h"

class GlobalContext;
struct RecordNow;

class GameLogicHandler {
public:
    explicit GameLogicHandler(GlobalContext& context) : globalContext(context) {}

    // ---- Energy, shields, colours
    void AddFreeEnergy();  // when its time has come; the next period begins now
    // Call it when the countdown to the next free spins has run out. Returns when the next countdown ends; 0: there is
    // none.
    int64_t GiveFreeSlotSpins();
    [[nodiscard]] bool ActivatePeaceShield(std::string_view shieldCurrencyTemplateId);
    [[nodiscard]] bool SetMergeGridColors(int32_t colorSetIndex);
    Event<> onMergeGridColorsChanged;

    // ---- Bundles of an event, for game currencies. False: the player cannot pay, or is buying one already; then there
    // is no answer. A refusal is a text's key.
    bool PurchaseInGameCurrencyBundle(const InGameCurrencyBundleProduct& bundle, const std::string& ladderMetaGameId,
                                      Action onBought, Callback<const char*> onRefused);
    bool IsBuyingBundle() const;

private:
    RecordNow AskForFree();

    GlobalContext& globalContext;
};
