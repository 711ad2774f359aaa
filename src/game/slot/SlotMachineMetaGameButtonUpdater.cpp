// The button of an event that is played at the slot machine: how many spins the player has.
#include "app/GlobalContext.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"

class SlotMachineMetaGameButtonUpdater final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(SlotMachineMetaGameButtonUpdater, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override {
        return globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext->player->coreInfo,
                                                                                     CurrencyType::Spins);
    }
};
UI_TEMPLATE(SlotMachineMetaGameButtonUpdater)
