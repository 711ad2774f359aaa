#include "events/packets/PacketActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/core/Contains.h"
#include "events/base/EventRun.h"
#include "model/MetaGameService.h"
#include "model/events/PacketProgress.h"
#include "model/events/PickShufflePacketRules.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

CurrencyAmount PriceOf(const PacketActions::Game& event, bool withAlternative) {
    const CurrencyAmount& alternative = *event.alternativeCurrencyToPlay;
    return withAlternative ? CurrencyAmount(alternative.currencyTemplateId, alternative.amount)
                           : CurrencyAmount(event.associatedCurrency, 1);
}

void Tell(GlobalContext& context, const PacketActions::Game& event, int32_t position, size_t round,
          const AuditedCurrencies* atTheEnd) {
    const auto change = std::make_shared<PlayPickShufflePacketMetaGameAuditChange>();
    change->audit.metaGameId = event.id;
    change->audit.isLosingPick = atTheEnd != nullptr;
    change->audit.pickedPosition = position;
    change->audit.pickedRound = static_cast<int32_t>(round);
    if (atTheEnd) atTheEnd->Tell(change->audit);
    Enact(context, change);
}

int32_t FirstUnopened(const PacketActions::Game& event, const MetaGameProgress& progress) {
    const auto& opened = progress.roundsProgress;
    for (int32_t i = 0; i < event.amountOfPacket; ++i) {
        if (!Contains(opened, i)) return i;
    }
    return 0;
}

const char* ErrorText(StartPickShufflePacketMetaGameStatus status) {
    using Status = StartPickShufflePacketMetaGameStatus;
    if (status == Status::MetaGameNotAvailable) return "MetaGame_Invalid";
    return status == Status::NotEnoughCurrency ? "LunarNewYear_NotEnoughTickets" : "LunarNewYear_GenericFailure";
}

}  // namespace

CurrencyList PacketActions::RewardsOf(const GlobalContext& context, const PickWeight& prize) {
    return context.Config().GetRewardKeyCurrencyAmounts(prize.rewardKeys, context.LandNumber());
}

bool PacketActions::Open(GlobalContext& context, const Game& event, int32_t position, Opened& opened) {
    const MetaGameProgress& progress = ProgressOf(context, event);
    const auto& positions = progress.roundsProgress;
    const bool isOpen = Contains(positions, position);
    if (!PacketProgress::IsRunning(progress) || isOpen || position < 0 || position >= event.amountOfPacket)
        return false;
    if (IsOver(context, event)) return false;  // its end pays what was found until then

    const size_t round = positions.size();
    const PickWeight* prize = PickShufflePacketRules(event).PrizeOf(progress, round);
    if (prize) {
        opened.rewards = RewardsOf(context, *prize);
        if (opened.rewards.empty()) {
            context.LogOnLoggly("LunarNewYear",
                                "Incorrect config for rewards in Lunar New Year Dialog (empty rewards)");
        }
        Tell(context, event, position, round, nullptr);
    }
    opened.isOver = !prize || PacketProgress::AreAllPicked(event, progress);
    if (!opened.isOver) return true;

    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    opened.winnings = PickShufflePacketRules(event).Winnings(progress, core, context.Config());
    context.playerCurrencyService->TopUpCurrency(core, opened.winnings);
    opened.heldBack = HeldBack(*context.playerCurrencyService, opened.winnings);
    if (prize) {
        Tell(context, event, FirstUnopened(event, progress), round + 1, &currencies);
    } else {
        Tell(context, event, position, round, &currencies);
    }
    context.analyticsHelper->LogGainCurrency("MetaGame", opened.winnings, event.id);
    return true;
}

bool PacketActions::CanPay(const GlobalContext& context, const Game& event, bool withAlternative) {
    const CurrencyAmount price = PriceOf(event, withAlternative);
    return context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, price.currencyTemplateId,
                                                            price.amount);
}

bool PacketActions::IsStarting(GlobalContext& context, const Game& event, Action whenStarted, Action whenFailed) {
    const auto joined = [&context, event = event.Clone(), whenStarted, whenFailed] {
        if (PacketProgress::IsRunning(ProgressOf(context, *event))) {
            whenStarted();
        } else {
            whenFailed();
        }
    };
    return IsAwaited(context, event.id, {GameRequestType::StartPickShufflePacketMetaGame}, {&context, joined});
}
void PacketActions::Start(GlobalContext& context, const Game& event, bool withAlternative, Action whenStarted,
                          Action whenFailed) {
    const auto command = std::make_shared<StartPickShufflePacketMetaGameCommand>();
    command->request.metaGameId = event.id;
    command->request.useAlternativeCurrency = withAlternative;
    if (PacketProgress::IsRunning(ProgressOf(context, event))) return whenStarted();
    if (IsStarting(context, event, whenStarted, whenFailed)) return;
    const CurrencyAmount price = PriceOf(event, withAlternative);
    if (!PayFor(context, *command, price.currencyTemplateId, price.amount)) return whenFailed();
    const auto apply = [&context, whenStarted, whenFailed](const RespStartPickShufflePacketMetaGame& response) {
        if (response.status == StartPickShufflePacketMetaGameStatus::NoError) {
            MetaGameService::UpdateMetaGameProgress(*context.player->coreInfo, *response.metaGameProgress);
            return whenStarted();
        }
        whenFailed();
        context.rootUI->Say(context.localisation->GetTranslation(ErrorText(response.status)));
    };
    const auto unanswered = [&context, whenFailed, asked = Ref(context.rootUI->GetMainDialog())] {
        whenFailed();
        if (asked) context.rootUI->Say(context.localisation->GetTranslation("LunarNewYear_GenericFailure"));
    };
    AskServer(context, command, {&context, apply}, {&context, unanswered});
}
