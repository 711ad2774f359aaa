#include "events/screens/PrizeRow.h"

#include "app/GlobalContext.h"
#include "model/PlayerCurrencyService.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(PrizeRow, currencyDisplays, chestDisplays, iconPrefix, showSingleAmount, widest)

using ChestCount = std::pair<protobuf::Str, int64_t>;

static std::vector<ChestCount> CountEach(const protobuf::List<protobuf::Str>& chestIds) {
    std::vector<ChestCount> counts;
    for (const protobuf::Str& id : chestIds) {
        if (!std::ranges::count(counts, id, &ChestCount::first))
            counts.emplace_back(id, std::ranges::count(chestIds, id));
    }
    return counts;
}

void PrizeRow::Show(GlobalContext& context, const EventPrizes& prizes) {
    const CurrencyList amounts = PlayerCurrencyService::CombineCurrencyLists(prizes.currencies, {});
    ScrollItemManager<CurrencyDisplay> currencyItems(currencyDisplays);
    currencyItems.GetScrollItems(static_cast<int>(amounts.size()));
    for (size_t i = 0; i < amounts.size(); ++i) {
        currencyDisplays[i]->InitDependencies(context);
        currencyDisplays[i]->ShowCurrency(amounts[i], {.iconPrefix = iconPrefix, .showSingleAmount = showSingleAmount});
    }
    const std::vector<ChestCount> chests = CountEach(prizes.chestIds);
    ScrollItemManager<ChestDisplay> chestItems(chestDisplays);
    chestItems.GetScrollItems(static_cast<int>(chests.size()));
    for (size_t i = 0; i < chests.size(); ++i) {
        chestDisplays[i]->InitDependencies(context);
        chestDisplays[i]->Init(chests[i].first, chests[i].second, false);
        chestDisplays[i]->object->MoveToFront();  // behind the currencies
    }
    if (widest > 0) object->SetScale(std::min(1.f, widest / std::max(object->Measure(-1).x, 1.f)));
}

Object& PrizeRow::PlaceOf(std::string_view currencyId) const {
    for (const auto& display : currencyDisplays) {
        if (display->object->IsActive() && display->Shows(currencyId)) return display->Icon();
    }
    return *object;
}
