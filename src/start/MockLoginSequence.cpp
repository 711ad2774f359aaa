#include "start/MockLoginSequence.h"

#include "app/DateUtils.h"
#include "app/ExitFiles.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/rewards.h"
#include "start/MockGameRpcService.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MockLoginSequence)

namespace {

// None when the file is missing or holds no player.
Shared<PlayerTO> LoadSavedPlayer() {
    const std::string file = MockGameRpcService::PlayerFile();
    const auto bytes = DeviceFiles::Read(file);
    if (!bytes) return {};
    try {
        Shared<PlayerTO> saved = protobuf::MessageReader::Read<PlayerTO>(*bytes);
        if (saved->coreInfo && saved->gameData && saved->social) return saved;
        Log::Write(Log::Warning, "the saved player is incomplete");
    } catch (const protobuf::ParseError& error) {
        Log::Write(Log::Warning, std::string("the saved player cannot be read: ") + error.what());
    }
    DeviceFiles::SetAside(file);
    return {};
}

// One who has come some way: the first lands are still to come.
Shared<PlayerTO> NewPlayer() {
    const auto bytes = Resources::Read("readyplayer.bytes");
    if (!bytes) throw std::runtime_error("this build has no player to start with");
    return protobuf::MessageReader::Read<PlayerTO>(*bytes);
}

// Until the shop sells spins, a login brings as many as a new player has to those who have none left.
void RefillSpins(PlayerTO& player, const GameConfig& config) {
    PlayerCurrencyService balances;
    for (const CurrencyAmount& initial : std::as_const(config.root->newPlayerConfig->initialCurrencies)) {
        if (initial.currencyTemplateId != CurrencyHelper::CurrencyTemplateId(CurrencyType::Spins)) continue;
        Shared<CurrencyAmount> balance = balances.GetCurrency(*player.coreInfo, initial.currencyTemplateId);
        if (balance->amount <= 0) balance->amount = initial.amount;
    }
}

}  // namespace

void MockLoginSequence::Login(const LoginWay&) {
    globalContext->StartMockGameNet();
    Shared<PlayerTO> player = LoadSavedPlayer();
    if (!player) player = NewPlayer();
    RefillSpins(*player, globalContext->Config());
    globalContext->SetPlayerAndInitComponents(std::move(player), {});
    OpenMainDialog();
    GiveOfflineRewards();
    GreetPlayer();
    ResumeGame();
    CloseLoginDialog();
}

// For who was away for long enough, by the land that they have reached.
void MockLoginSequence::GiveOfflineRewards() {
    const GameConfig& config = globalContext->Config();
    const int64_t exitTime = ExitFiles::ReadExitTime();
    const int64_t away = globalContext->serverTime->NowMs() - exitTime;
    if (exitTime == 0 || away <= DateUtils::MinutesToMillis(config.root->minsOfflineBeforeGettingReward)) return;
    const OfflineRewards* best = nullptr;
    for (const OfflineRewards& row : config.offlineRewards) {
        const bool isReached = row.landOrder <= globalContext->player->coreInfo->landProgress->landNumber;
        if (isReached && (!best || row.landOrder > best->landOrder)) best = &row;
    }
    if (best) globalContext->rootUI->AddOfflineRewardsToPopupQueue(best->rewards);
}

void MockLoginSequence::ReloadPlayer() {
    StopAllRoutines();
    StartRoutine(LoginOnceLoaded());
}
Routine MockLoginSequence::LoginOnceLoaded() {
    constexpr double kSeconds = 0.5;  // the player sees that the game starts again
    if (auto* dialog = globalContext->rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID)) {
        dialog->UpdateLoadingProgress(1);
    }
    co_await Wait{kSeconds};
    Login({});
}
