#include "tribes/TribeReplies.h"

#include "app/GameLogger.h"
#include "game/board/MergePage.h"
#include "game/board/items/MergeItemService.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/ReceivedCardDialog.h"
#include "game/cards/ReceivedCards.h"
#include "model/News.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/board.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "social/base/PromptNews.h"
#include "ui/DialogQueue.h"
#include "ui/LoginDialogBase.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr double kSecondsBeforeShown = 2;

void ShowCards(GlobalContext& context, const CurrencyList& cards, const CardActions::CompletedSets& completed,
               const Action& whenClosed) {
    auto* dialog = context.rootUI->Open<ReceivedCardDialog>(cards);
    if (!dialog) return;
    dialog->AllowClose(true);
    dialog->Closed.Add({&context, [&context, completed, whenClosed](const std::string&) {
                            if (completed.sets.empty()) return whenClosed();
                            context.rootUI->Open<CardSetCompleteDialog>(completed, whenClosed);
                        }});
}

Routine QueueCards(Ref<GlobalContext> context, CurrencyList cards, CardActions::CompletedSets completed) {
    co_await Wait{kSecondsBeforeShown};
    const OpenPopupAction show(context.get(), [context, cards, completed](const Action& whenClosed) {
        ShowCards(*context, cards, completed, whenClosed);
    });
    context->dialogQueue->AddPopupToQueueForPage(show, MainDialogPageType::Merge);
}

// A login brings all who have helped since the last one at once: one of them speaks, and the news name the others.
bool IsAnotherThere(const GlobalContext& context, const EventInfo& help) {
    constexpr int64_t kMomentMs = 1000;
    return std::ranges::any_of(context.Player().social->recentEvents, [&](const EventInfo& other) {
        return other.eventType == help.eventType && other.notificationId != help.notificationId &&
               std::abs(other.time - help.time) < kMomentMs;
    });
}

// The record that a login is about to bring would be without what is taken now.
bool IsLoginUnderWay(const GlobalContext& context) {
    return context.rootUI && context.rootUI->IsDialogOpen(LoginDialogBase::DialogID);
}

Routine TakeHelp(Ref<GlobalContext> context, std::string notificationId, Shared<TribeMessageNotificationTO> message) {
    co_await Wait{kSecondsBeforeShown};
    while (IsLoginUnderWay(*context)) co_await NextFrame{};
    const Shared<EventInfo> news = NewsOf(notificationId, *message, PlayersRecord(*context));
    context->mergeItemService->CreateMergeItemCrates(message->rewardCrates);
    MainDialog* main = context->rootUI ? context->rootUI->GetMainDialog() : nullptr;
    MergePage* board = main ? main->GetPage<MergePage>() : nullptr;
    if (board) board->RefreshCrateHolderVisibility();
    if (news && !IsAnotherThere(*context, *news)) PromptNews(*context, *news);
    if (news) AddNews(*context->player, news);
    const auto change = std::make_shared<TribeProcessReplyMessageAuditChange>();
    change->audit.notificationId = notificationId;
    AuditedCurrencies(context->player->coreInfo->currencies).Tell(change->audit);  // balances stay as they are
    context->gameRpcService->QueueAuditChange(change);
}

// Whether the cards complete a set depends on those that the player has already, so it waits until a chest that is
// being opened has brought its cards.
Routine TakeCards(Ref<GlobalContext> context, std::string notificationId, CurrencyList cards) {
    while (IsAnswerDue(*context) || IsLoginUnderWay(*context)) co_await NextFrame{};
    const auto accepted = [context, cards](const CardActions::CompletedSets& completed) {
        context->notificationRepository->StartRoutine(QueueCards(context, cards, completed));
    };
    const auto refused = [](const std::string& status) {
        if (status == ReceivedCards::kNotHandled) return;  // the server tells of them again after the next login
        GameLogger::Error(GameLogger::GeneralError, "ProcessTribeDonateCardMessageCommand Error: " + status);
    };
    ReceivedCards::Accept(*context, std::make_shared<ProcessTribeDonateCardMessageCommand>(), notificationId, cards,
                          "TribeDonation", {context.get(), accepted}, {context.get(), refused});
}

}  // namespace

void TribeReplies::ReceiveCards(GlobalContext& context, const std::string& notificationId,
                                const TribeMessageNotificationTO& message) {
    context.notificationRepository->StartRoutine(TakeCards(&context, notificationId, message.gift));
}

void TribeReplies::ReceiveHelp(GlobalContext& context, const std::string& notificationId,
                               const TribeMessageNotificationTO& message) {
    context.notificationRepository->StartRoutine(TakeHelp(&context, notificationId, message.Clone()));
}
