#include "ui/rewards/UnseenRewards.h"

#include "app/LocalPlayerDataStore.h"
#include "engine/core/Contains.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

namespace {

// On the device, until the promise has been kept or called off. Where the main screen is gone by then, nobody has seen
// the prizes: the next login shows them. Chests wait in the record.
class DeviceNote {
public:
    DeviceNote(GlobalContext& context, const CurrencyList& won)
        : context(&context),
          main(context.rootUI ? context.rootUI->GetMainDialog() : nullptr),
          prizes(PlayerCurrencyService::CombineCurrencyLists(won, {}).elements) {
        auto& noted = context.localPlayerDataStore->localData->unseenPrizes.elements;
        noted.insert(noted.end(), prizes.begin(), prizes.end());
        context.localPlayerDataStore->SaveFile();
    }
    DeviceNote(const DeviceNote&) = delete;
    ~DeviceNote() {
        if (!context || !main) return;
        auto& noted = context->localPlayerDataStore->localData->unseenPrizes.elements;
        std::erase_if(noted, [this](const auto& prize) { return Contains(prizes, prize); });
        context->localPlayerDataStore->SaveFile();
    }

private:
    const Ref<GlobalContext> context;
    const Ref<MainDialog> main;
    const CurrencyList::Elements prizes;
};

}  // namespace

Promise ShowUnlessSeen(GlobalContext& context, Rewards rewards) {
    const auto note = std::make_shared<DeviceNote>(context, rewards.currencies);
    return Promise({&context, [&context, note, rewards = std::move(rewards)] { ShowRewards(context, rewards); }});
}

static void ShowPrizesOfLastTime(GlobalContext& context) {
    const CurrencyList won = std::exchange(context.localPlayerDataStore->localData->unseenPrizes, {});
    if (won.empty()) return;
    const Rewards prizes{.currencies = won, .heldBack = {*context.playerCurrencyService, won}};
    const auto show = [&context, prizes, unseen = ShowUnlessSeen(context, prizes)](const Action& whenClosed) {
        unseen.CallOff();
        ShowRewards(context, prizes, whenClosed);
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), show});
}
GREETING(25, ShowPrizesOfLastTime)
