// What there is to win, side by side: each currency once, then each kind of chest with its number.
//
//     prizes: PrizeRow+row            # or a grid; the theme has the displays as `smallPrize` and `smallChest`
//       currencyDisplays: smallPrize
//       chestDisplays: smallChest
#pragma once

#include "engine/template/Fields.h"
#include "model/MetaGame.h"

class ChestDisplay;
class CurrencyDisplay;
class GlobalContext;

class PrizeRow final : public Component {
    UI_COMPONENT(PrizeRow, Component)
public:
    void Show(GlobalContext& context, const EventPrizes& prizes);
    Object& PlaceOf(std::string_view currencyId) const;  // its icon, or the row while there is none

private:
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    std::vector<Ref<ChestDisplay>> chestDisplays;
    std::string iconPrefix;        // of other pictures of the currencies, such as "reward_"
    bool showSingleAmount = true;  // off: one of a thing needs no number; one chest never has one
    float widest = 0;              // a longer row shrinks; 0: as long as it likes
};
