#include "events/tournament/TournamentRewardDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/core/Assured.h"
#include "engine/core/ColorX.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/tribes.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(TournamentRewardDialog, currencyDisplays, rewardGraphicChanger, confirmButton, titleText, positionText,
            alternativeText, positionTextColor, openAudioClip)

void TournamentRewardDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    rewardItems = ScrollItemManager<CurrencyDisplay>(currencyDisplays);
}

void TournamentRewardDialog::Init(const Result& result, Action whenClosed) {
    shown = result;
    onClosed = Assured(std::move(whenClosed));
    const LocalisationRepository& texts = *globalContext->localisation;
    const bool hasRewards = !shown.rewards.empty();
    confirmButton->SetLabelText(texts.GetTranslation(hasRewards ? "Standard_Collect" : "Standard_OK"));
    confirmButton->SetAction<&TournamentRewardDialog::Close>(this);
    titleText->SetText(Title());
    const std::string position =
        TextFormatSettings::ApplyColorToText(std::to_string(shown.position), ColorX::ToHex(positionTextColor));
    positionText->SetText(texts.GetFormattedTranslation("Tournament_PositionFormat", Markup{position}));
    const bool wasTooFar = shown.minPositionForRewards < shown.position;
    alternativeText->SetText(texts.GetTranslation(hasRewards  ? "Tournament_Rewards"
                                                  : wasTooFar ? "Tournament_TooBadNextTime"
                                                              : "Tournament_AlreadyClaimed"));
    rewardItems.GetScrollItems(static_cast<int>(shown.rewards.size()));
    for (size_t i = 0; i < shown.rewards.size(); ++i) {
        rewardItems.items()[i]->InitDependencies(*globalContext);
        rewardItems.items()[i]->ShowCurrency(
            shown.rewards[i], {.iconPrefix = "reward_", .showSingleAmount = true, .showAnimation = true});
    }
    Sounds::Play(openAudioClip);
    rewardGraphicChanger->SetActive(hasRewards);
}

std::string TournamentRewardDialog::Title() const {
    const LocalisationRepository& texts = *globalContext->localisation;
    const GameConfig& config = globalContext->Config();
    const MetaGameTemplate* event = config.GetMetaGameById(shown.metaGameId);
    if (!event || event->nameTextId.empty()) {
        const bool isOfTribes = shown.metaGameId == config.root->tribeConfig->tribeTournamentConfig->tournamentId;
        return texts.GetTranslation(isOfTribes ? "Tribe_Leaderboard_TournamentTab" : "Standard_Ranking");
    }
    std::string title;
    const std::string key = event->nameTextId.str();
    texts.TryGetTranslation(key + "_Title", title) || texts.TryGetTranslation(key + "_MetaTitle", title);
    return title;
}

void TournamentRewardDialog::Close() {
    Credit(*globalContext, shown);  // before the clip: a login that closes all dialogs is about to ask for the record
    AnimatedDialog::Close();
}
// The player has just seen the rewards here: they only fly to the balances.
void TournamentRewardDialog::OnClosed() {
    Credit(*globalContext, shown);
    if (!shown.rewards.empty()) {
        ShowRewards(*globalContext,
                    {.currencies = shown.rewards, .heldBack = std::move(shown.heldBack), .showRewardCard = false});
    }
    std::exchange(onClosed, {})();
}

void TournamentRewardDialog::Credit(GlobalContext& context, Result& result) {
    if (std::exchange(result.areCredited, true)) return;
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, result.rewards);
    result.heldBack = HeldBack(*context.playerCurrencyService, result.rewards);
    if (!result.notificationId.empty()) {
        const auto change = std::make_shared<ProcessTournamentRewardsAuditChange>();
        change->audit.notificationId = result.notificationId;
        currencies.Tell(change->audit);
        context.gameRpcService->QueueAuditChange(change);
    }
    context.analyticsHelper->LogGainCurrency("MetaGame", result.rewards, "Tournament");
}
