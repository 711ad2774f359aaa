// For whoever cannot pay a price in gems: the way to more.
#pragma once

class GlobalContext;

namespace ShopHelper {
void ShowNotEnoughGemsPopupImmediate(GlobalContext& context);
}
