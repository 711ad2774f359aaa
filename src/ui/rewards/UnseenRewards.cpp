#include "ui/rewards/UnseenRewards.h"

#include "app/LocalPlayerDataStore.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

namespace {

// Notes prizes on the device until the promise has been kept or called off. Without a main screen nobody has seen them,
// so the next login shows them. Chests need no note: they wait in the record.
class DeviceNote {
public:
    DeviceNote(GlobalContext& context, const CurrencyList& won, const std::string& words)
        : main(context.rootUI ? context.rootUI->GetMainDialog() : nullptr), context(&context) {
        prizes->words = words;
        prizes->currencies = PlayerCurrencyService::CombineCurrencyLists(won, {});
        context.localPlayerDataStore->localData->unseenPrizes.Add(prizes);
        context.localPlayerDataStore->SaveFile();
    }
    DeviceNote(const DeviceNote&) = delete;
    ~DeviceNote() {
        if (!context || !main) return;
        std::erase(context->localPlayerDataStore->localData->unseenPrizes.elements, prizes);
        context->localPlayerDataStore->SaveFile();
    }

    const Ref<MainDialog> main;

private:
    const Ref<GlobalContext> context;
    Shared<LocalPrizes> prizes = protobuf::Make<LocalPrizes>();
};

}  // namespace

Promise ShowUnlessSeen(GlobalContext& context, Rewards rewards) {
    const auto note = std::make_shared<DeviceNote>(context, rewards.currencies, "");
    return Promise({&context, [&context, note, rewards = std::move(rewards)] { ShowRewards(context, rewards); }});
}

void ShowWhenFree(GlobalContext& context, Rewards rewards, const std::string& words) {
    rewards.heldBack = HeldBack(*context.playerCurrencyService, rewards.currencies);
    const auto note = std::make_shared<DeviceNote>(context, rewards.currencies, words);
    const auto show = [&context, rewards, words, note](const Action& whenClosed) {
        const Action read(&context,
                          [&context, rewards, note, whenClosed] { ShowRewards(context, rewards, whenClosed); });
        if (words.empty()) {
            read();
        } else {
            context.rootUI->Say(words, Assured(read));
        }
    };
    context.dialogQueue->AddPopupToQueue({note->main.get(), show});
}

static void ShowPrizesOfLastTime(GlobalContext& context) {
    std::map<std::string, CurrencyList> all;  // by the words that announce them
    for (const LocalPrizes& prizes : std::exchange(context.localPlayerDataStore->localData->unseenPrizes, {})) {
        CurrencyList& alike = all[prizes.words.str()];
        alike = PlayerCurrencyService::CombineCurrencyLists(alike, prizes.currencies);
    }
    for (const auto& [words, won] : all) {
        if (won.empty()) continue;  // chests come by themselves
        ShowWhenFree(context, {.currencies = won}, words);
    }
}
GREETING(25, ShowPrizesOfLastTime)
