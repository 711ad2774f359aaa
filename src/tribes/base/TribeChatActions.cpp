#include "tribes/base/TribeChatActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Contains.h"
#include "game/cards/CardCache.h"
#include "model/Days.h"
#include "model/TribeHelp.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/tribe_audits.h"
#include "schema/tribes.h"
#include "tribes/base/ChatCache.h"
#include "tribes/base/WishTreeActions.h"

namespace {

CurrencyList Credit(GlobalContext& context, const CurrencyAmount* reward, const char* channel,
                    const std::string& tribeId, const std::string& eventId = {}) {
    if (!reward) return {};
    const CurrencyList rewards = ListOf(*reward);
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, rewards);
    context.analyticsHelper->LogGainCurrency(channel, rewards, eventId, tribeId);
    return rewards;
}

// Cards stand before the other balances when one of them is given away.
CurrencyList BalancesToTell(const PlayerCoreTO& core, bool withCards) {
    auto told = withCards ? AuditedCurrencies::Copy(core.lessUsedCurrencies) : CurrencyList();
    for (const CurrencyAmount& balance : core.currencies) told.Add(balance.Clone());
    return told;
}

// What a member does may lift the tribe to its next level.
template <class Change>
void EnactFor(TribeTO& tribe, GlobalContext& context, const std::shared_ptr<Change>& change) {
    const int64_t before = tribe.tribeBasicInfo.Ensure().xpLevel;
    Enact(context, change);
    const int64_t level = tribe.tribeBasicInfo->xpLevel;
    if (level > before) context.analyticsHelper->LogTribeLevelUp(tribe.tribeId, before, level);
}

}  // namespace

// ---- Once a day

bool TribeChatActions::CanCheckIn(const GlobalContext& context) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    return core.playerTribeInfo->lastResetTimeCheckIn < EndOfDay(context.serverTime->NowMs());
}

CurrencyList TribeChatActions::CheckIn(GlobalContext& context) {
    Shared<TribeTO> tribe = WishTreeActions::OwnTribe(context);
    if (!tribe || !CanCheckIn(context)) return {};
    const TribeXpAndCurrencyRewards& rules = *context.Config().root->tribeConfig->tribeXpAndCurrencyRewards;
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    const CurrencyList rewards = Credit(context, rules.currencyGainOnCheckIn.get(), "CheckIn", tribe->tribeId.str());
    const auto change = std::make_shared<TribeCheckInAuditChange>();
    change->audit.tribeId = tribe->tribeId;
    change->audit.time = context.serverTime->NowMs();
    currencies.Tell(change->audit);
    EnactFor(*tribe, context, change);
    context.analyticsHelper->LogTribeAction("CheckIn", tribe->tribeId);
    return rewards;
}

// ---- Requests

bool TribeChatActions::IsRequest(const TribeChatTO& chat) {
    switch (chat.tribeChatType) {
        case TribeChatType::CardRequest:
        case TribeChatType::LottoRequest:
        case TribeChatType::ChristmasRequest:
        case TribeChatType::JigsawRequest:
        case TribeChatType::MetaRequest:
            return bool(chat.requestedCurrency);
        default:
            return false;
    }
}
void TribeChatActions::NoteAsked(GlobalContext& context, const TribeChatTO& own, std::string_view tribeId) {
    if (!IsRequest(own)) return;
    ++RequestsToTribe(*context.player, own.tribeChatType, own.helpMetaId, context.serverTime->NowMs()).done;
    const char* action = own.tribeChatType == TribeChatType::CardRequest        ? "AskCard"
                         : own.tribeChatType == TribeChatType::LottoRequest     ? "AskLotto"
                         : own.tribeChatType == TribeChatType::ChristmasRequest ? "AskChristmas"
                         : own.tribeChatType == TribeChatType::JigsawRequest    ? "AskJigsaw"
                                                                                : "AskMetaGame";
    context.analyticsHelper->LogTribeAction(action, tribeId);
}
bool TribeChatActions::IsShown(const TribeChatTO& chat) {
    return chat.tribeChatType == TribeChatType::Text || chat.tribeChatType == TribeChatType::CheckIn || IsRequest(chat);
}
bool TribeChatActions::IsOver(const GlobalContext& context, const TribeChatTO& chat) {
    return IsRequestOver(chat, context.Config(), context.serverTime->NowMs());
}
bool TribeChatActions::HasHelped(const GlobalContext& context, const TribeChatTO& chat) {
    const auto& helpers = chat.helperPlayerIds;
    return context.chatCache->HaveSentChatRequest(chat.tribeChatId.str()) ||
           Contains(helpers, context.player->playerId);
}
bool TribeChatActions::IsFulfilled(const GlobalContext& context, const TribeChatTO& chat) {
    if (chat.tribeChatType == TribeChatType::CardRequest) return chat.cardDonated;
    const int needed = TribeHelpFor(chat, context.Config()).wanted;  // 0: the event that it is for is gone
    return needed > 0 && chat.helpProgress >= needed;
}
int64_t TribeChatActions::SpareCopies(const GlobalContext& context, const TribeChatTO& chat) {
    return std::max<int64_t>(0, context.cardCache->GetCopies(chat.requestedCurrency->currencyTemplateId) - 1);
}
bool TribeChatActions::CanAnswer(const GlobalContext& context, const TribeChatTO& chat) {
    const bool isOpen = IsRequest(chat) && chat.fromPlayerId != context.player->playerId && !IsOver(context, chat) &&
                        !IsFulfilled(context, chat) && !HasHelped(context, chat);
    return isOpen && (chat.tribeChatType != TribeChatType::CardRequest || SpareCopies(context, chat) > 0);
}

CurrencyList TribeChatActions::Answer(GlobalContext& context, const TribeChatTO& chat) {
    Shared<TribeTO> tribe = WishTreeActions::OwnTribe(context);
    if (!tribe || !CanAnswer(context, chat)) return {};
    const bool isForCard = chat.tribeChatType == TribeChatType::CardRequest;
    const TribeHelp help = TribeHelpFor(chat, context.Config());
    PlayerCoreTO& core = *context.player->coreInfo;
    const protobuf::Str& wanted = std::as_const(chat).requestedCurrency->currencyTemplateId;
    const auto change = std::make_shared<TribeReplyMessageAuditChange>();
    change->audit.currenciesBefore = BalancesToTell(core, isForCard);
    if (isForCard) {
        const auto given = context.playerCurrencyService->ConsumeCurrency(core.lessUsedCurrencies, wanted, 1);
        if (given.status != ConsumeCurrencyStatus::Success) return {};
        context.cardCache->UpdateCardCache(CurrencyAmount(wanted, 1), false, false);
    }
    const CurrencyList rewards =
        Credit(context, help.reward, help.channel, tribe->tribeId.str(), chat.helpMetaId.str());
    change->audit.currenciesAfter = BalancesToTell(core, isForCard);
    change->audit.tribeId = tribe->tribeId;
    change->audit.tribeChatId = chat.tribeChatId;
    change->audit.currenciesGift = ListOf(wanted, help.atOnce);
    EnactFor(*tribe, context, change);
    context.analyticsHelper->LogTribeAction(
        chat.tribeChatType == TribeChatType::MetaRequest ? chat.helpMetaId : help.channel, tribe->tribeId, wanted);
    context.chatCache->LogChatRequestSent(chat.tribeChatId.str());
    return rewards;
}
