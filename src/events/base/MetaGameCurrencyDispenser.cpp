#include "events/base/MetaGameCurrencyDispenser.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "events/base/TokenDispenser.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency.h"
#include "ui/UIService.h"

UI_TEMPLATE(MetaGameCurrencyDispenser, icons)

void MetaGameCurrencyDispenser::PlayDispenseAnimation(const Object& target, const CurrencyChange& gain,
                                                      const std::string& spritesheet, Callback<int> onIconReachedTarget,
                                                      Action onCompleted) {
    constexpr int64_t kMostIcons = 20;
    const CurrencyTemplate* currency =
        globalContext->Config().GetCurrencyById(CurrencyHelper::CurrencyTemplateId(gain.currencyType));
    if (!currency) return onCompleted();
    const int64_t count = std::min(gain.newValue - gain.previousValue, kMostIcons);
    const auto oneArrived = [count, arrived = std::make_shared<int64_t>(0), onIconReachedTarget] {
        onIconReachedTarget(static_cast<int>(++*arrived * 100 / count));
    };
    icons->Init(target.WorldRect().Center(),
                globalContext->uiService->LoadSpriteFromSheet(spritesheet, currency->iconName));
    icons->SetTokenSize(target.Size());
    icons->PlayDispenseAnimation(object->WorldPosition(), count, {this, oneArrived}, std::move(onCompleted));
}
