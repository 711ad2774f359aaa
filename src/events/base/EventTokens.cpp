// Event currency on its way from where it was won to the event's button, and what it brings there.
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/base/MetaGameProgressUpdater.h"
#include "events/base/MetaGameUI.h"
#include "events/base/TokenDispenser.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/event_requests.h"
#include "social/base/LeaderboardService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyIcon.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"

// ---- Gains

std::map<std::string, int64_t> MetaGameProgressDisplayManager::EventBalances() const {
    std::map<std::string, int64_t> balances;
    for (const auto& button : buttons) {
        const MetaGameTemplate* event = button->EventTemplate();
        const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
        for (const CurrencyAmount& owned : globalContext->Player().coreInfo->currencies) {
            if (behaviour && behaviour->CountsCurrency(owned.currencyTemplateId)) {
                balances[owned.currencyTemplateId.str()] = owned.amount;
            }
        }
    }
    return balances;
}
bool MetaGameProgressDisplayManager::IsGainHidden(const MetaGameTemplate& event) const {
    const auto behaviour = MetaGame::Of(event);
    return std::ranges::any_of(globalContext->Player().coreInfo->currencies, [&](const CurrencyAmount& owned) {
        return behaviour->CountsCurrency(owned.currencyTemplateId) &&
               globalContext->playerCurrencyService->GetHeldAmount(owned.currencyTemplateId) > 0;
    });
}
// Gains since the last call, without what is held back. After spending, gains count from the lower balance.
CurrencyList MetaGameProgressDisplayManager::TakeNewCurrencies() {
    CurrencyList gained;
    for (const auto& [currency, balance] : EventBalances()) {
        const int64_t shown = balance - globalContext->playerCurrencyService->GetHeldAmount(currency);
        const int64_t before = std::exchange(countedBalances[currency], shown);
        if (shown > before) gained.Add(protobuf::Make<CurrencyAmount>(std::string_view(currency), shown - before));
    }
    return gained;
}

void MetaGameProgressDisplayManager::CountAsSeen(const MetaGameTemplate& event) {
    const auto behaviour = MetaGame::Of(event);
    for (auto& [currency, counted] : countedBalances) {
        if (behaviour->CountsCurrency(currency)) counted = AmountOf(*globalContext->Player().coreInfo, currency);
    }
}

// A claimed level takes its cost from the balance: tokens count what was gained before that.
void MetaGameProgressDisplayManager::TakeClaims(const std::vector<EventClaim>& claims) {
    hasGained = true;
    for (const EventClaim& claim : claims) {
        for (const ClaimedLevel& level : claim.levels) {
            for (const CurrencyAmount& cost : level.cost) countedBalances[cost.currencyTemplateId.str()] -= cost.amount;
        }
    }
    metaGameProgressUpdater->ShowClaims(claims);
}

static bool Gains(const MetaGameTemplate& event, const CurrencyList& gained) {
    const auto behaviour = MetaGame::Of(event);
    return std::ranges::any_of(
        gained, [&](const CurrencyAmount& won) { return behaviour->CountsCurrency(won.currencyTemplateId); });
}

void MetaGameProgressDisplayManager::ShowGains(bool hasBalanceChanged) {
    if (!globalContext) return;
    hasGained |= hasBalanceChanged;
    const std::optional<TokenSource> source = std::exchange(tokenSource, {});
    const bool isSeen = source || (rightIconList().IsActiveAndEnabled() && globalContext->rootUI->IsMainDialogTop());
    if (!hasGained || !isSeen) return;
    hasGained = false;
    const CurrencyList gained = TakeNewCurrencies();
    if (!gained.empty()) {
        Dispense(TokensOf(gained, source.value_or(TokenSource{object->WorldRect().Center()})));
        GetLatestTournamentInfo(*globalContext);  // the first points bring the player onto a board
        for (const auto& button : buttons) {
            const MetaGameTemplate* event = button->EventTemplate();
            if (event && MetaGame::Of(*event)->AsTournament()) {
                globalContext->leaderboardService->RefreshTournamentLeaderboard(*event, false);
            }
            if (event && Gains(*event, gained)) onGained(*event);
        }
    }
    RefreshMetaGameProgressUI();
}

// ---- Tokens

// Some events have a token of their own in place of the currency's picture.
static Sprite TokenFor(const GlobalContext& context, const MetaGameTemplate& event, std::string_view currencyId) {
    const GameConfig& config = context.Config();
    const std::string own(MetaGameUI::Of(event)->GetDispenseTokenSpriteName(config));
    for (const std::string& sheet : {event.spritesheet.str(), std::string("CommonUI")}) {
        if (own.empty()) break;
        if (const Sprite token = context.uiService->LoadSpriteFromSheet(sheet, own)) return token;
    }
    const CurrencyTemplate* currency = config.GetCurrencyById(currencyId);
    return currency ? CurrencyIcon(context, *currency) : Sprite();
}
// One for each point that the gain has brought.
static int64_t TokensFor(const MetaGameTemplate& event, const PlayerCoreTO& core, const CurrencyAmount& won) {
    const auto behaviour = MetaGame::Of(event);
    const int64_t owned = AmountOf(core, won.currencyTemplateId);
    return behaviour->PointsThatCount(owned) - behaviour->PointsThatCount(owned - won.amount);
}

auto MetaGameProgressDisplayManager::TokensOf(const CurrencyList& gained, const TokenSource& from) const
    -> std::vector<Tokens> {
    std::vector<Tokens> tokens;
    const GameConfig& config = globalContext->Config();
    for (const auto& button : buttons) {
        const MetaGameTemplate* event = button->EventTemplate();
        if (!event || !event->useTokenDispenser ||
            !MetaGameService::IsInProgress(*globalContext->player, config, *event,
                                           globalContext->serverTime->NowMs())) {
            continue;
        }
        for (const CurrencyAmount& won : gained) {
            if (!MetaGame::Of(*event)->CountsCurrency(won.currencyTemplateId)) continue;
            const int64_t amount = TokensFor(*event, *globalContext->Player().coreInfo, won);
            if (amount < 1) break;
            tokens.push_back(
                {.eventId = button->EventId(),
                 .amount = amount,
                 .picture = from.look ? from.look : TokenFor(*globalContext, *event, won.currencyTemplateId),
                 .from = from.place,
                 .size = from.size});
            break;
        }
    }
    return tokens;
}

void MetaGameProgressDisplayManager::Dispense(std::vector<Tokens> tokens) {
    for (const Tokens& flight : tokens) ++awaitingTokens[flight.eventId];
    if (!tokens.empty()) StartLastingRoutine(DispenseTokens(std::move(tokens)));
}
void MetaGameProgressDisplayManager::OnLanded(const std::string& eventId) {
    if (--awaitingTokens[eventId] == 0) awaitingTokens.erase(eventId);
    if (MetaGameButtonUpdater* button = GetMetaGameButton(eventId)) ShowProgress(*button);
    if (!awaitingTokens.empty()) return;
    UpdateMainMetaGameProgressBar();
    FoldAgain();
}

// One event after the other.
Routine MetaGameProgressDisplayManager::DispenseTokens(std::vector<Tokens> tokens) {
    for (const Tokens& flight : tokens) {
        co_await Fly(flight);
        OnLanded(flight.eventId);
    }
}

void MetaGameProgressDisplayManager::ShowCounted(const MetaGameTemplate& event, CurrencyType picture, int amount,
                                                 Object& source, Action whenSeen) {
    ++awaitingTokens[event.id.str()];
    StartLastingRoutine(FlyCounted(event.id.str(), picture, amount, &source, Assured(std::move(whenSeen))));
}
Routine MetaGameProgressDisplayManager::FlyCounted(std::string eventId, CurrencyType picture, int amount,
                                                   Ref<Object> source, Action whenSeen) {
    const Ref<MetaGameButtonUpdater> button = ButtonInSight(eventId);
    if (button) co_await Uncover(button);
    Answer<bool> arrived;
    ParticleCurrencyAnimator& clouds = *globalContext->particleCurrencyAnimator;
    const bool areFlying =
        button && source && clouds.AddCurrency(source.get(), *button->object, picture, amount, AssuredAnswer(arrived));
    if (areFlying) co_await arrived;
    OnLanded(eventId);
    whenSeen();
}

// Unfolds a list that hides the button, until all has been seen there.
Routine MetaGameProgressDisplayManager::Uncover(Ref<MetaGameButtonUpdater> button) {
    ExpandableUIIconList& list = ListOf(*button);
    if (!list.IsIconIndexHidden(button->object->SiblingIndex())) co_return;
    hasExpandedList |= list.CancelClose();
    if (list.expanded()) co_return;
    list.Expand();
    list.PreventClosing();
    hasExpandedList = true;
    co_await Wait{list.AnimationDuration()};
}
void MetaGameProgressDisplayManager::FoldAgain() {
    if (std::exchange(hasExpandedList, false)) CollapseAllMetaGameLists();
}

Routine MetaGameProgressDisplayManager::Fly(Tokens tokens) {
    const Ref<MetaGameButtonUpdater> button = ButtonInSight(tokens.eventId);
    if (!button) co_return;  // nobody would see them arrive
    co_await Uncover(button);
    TokenDispenser* dispenser = button ? DispenserFor(tokens.eventId) : nullptr;
    if (!dispenser) co_return;
    Answer<bool> arrived;
    const Action oneComingUp(this, [this, button] {
        if (button) ShowProgress(*button);
    });
    button->SetPace(dispenser->SecondsFor(tokens.amount), dispenser->Interval(tokens.amount));
    dispenser->Init(button->GetButtonPosition(), tokens.picture, oneComingUp);
    dispenser->SetTokenSize(tokens.size);
    dispenser->PlayDispenseAnimation(tokens.from, tokens.amount, {}, AssuredAnswer(arrived));
    co_await arrived;
}

TokenDispenser* MetaGameProgressDisplayManager::DispenserFor(const std::string& eventId) {
    Ref<TokenDispenser>& known = tokenDispensers[eventId];
    if (!known) known = TokenDispenser::Create(*globalContext, tokenDispenserParent.get(), eventId);
    return known.get();
}

bool MetaGameProgressDisplayManager::isDispensingTokens() const {
    return !awaitingTokens.empty() || metaGameProgressUpdater->isAnimatingCurrency();
}
bool MetaGameProgressDisplayManager::IsPrizeDue() const {
    return metaGameProgressUpdater->HasMore();
}

// ---- Points that merges bring

void MetaGameProgressDisplayManager::ShowSavings(const protobuf::MessageList<ProgressiveMetaGameReward>& gained,
                                                 const Object& merged) {
    std::vector<Tokens> tokens;
    for (const ProgressiveMetaGameReward& points : gained) {
        const MetaGameTemplate& event = *globalContext->Config().GetMetaGameById(points.metaGameId);
        tokens.push_back({.eventId = points.metaGameId.str(),
                          .amount = 1,
                          .picture = TokenFor(*globalContext, event, {}),
                          .from = merged.WorldRect().Center()});
    }
    Dispense(std::move(tokens));
}
