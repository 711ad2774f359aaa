#include "events/screens/EventDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "events/base/EventKeeper.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/base/TokenDispenser.h"
#include "events/screens/LeaderboardButton.h"
#include "events/screens/PrizeRow.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "shop/InGameProductPurchasePopup.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(EventDialog, titleText, endTimeDisplay, leaderboardButton, tips, infoButton, music)

void BehindWave(GlobalContext& context, Action change, const std::string& transition) {
    auto* wave = context.rootUI->ShowDialog<ScreenTransitionDialog>(transition);
    if (wave) {
        wave->Init(std::move(change), {});
    } else {
        change();
    }
}

bool EventDialog::IsRunning() const {
    const GameConfig& config = globalContext->Config();
    const MetaGameTemplate* event = config.GetMetaGameById(shownEvent->id);
    return event &&
           MetaGameService::IsInProgress(*globalContext->player, config, *event, globalContext->serverTime->NowMs());
}
bool EventDialog::HasEnded() const {
    return wasRunning && !IsRunning();
}
MetaGameProgress& EventDialog::Progress() const {
    return ProgressOf(*globalContext, *shownEvent);
}

void EventDialog::ShowEvent(Shared<MetaGameTemplate> event, Action whenClosed) {
    onClosed = Assured(std::move(whenClosed));
    shownEvent = std::move(event);
    wasRunning = IsRunning();
    if (music) globalContext->musicPlayer->PlayAudio(music, true);
    titleText->SetText(globalContext->localisation->GetMetaGameName(shownEvent->nameTextId));
    endTimeDisplay->Init(EndOfRun(*globalContext, *shownEvent), *globalContext);
    if (infoButton) infoButton.get()->SetAction<&EventDialog::ShowInfo>(this);
    if (LeaderboardButton* place = leaderboardButton.get()) {
        place->InitDependencies(*globalContext);
        place->Init(*shownEvent);
    }
    globalContext->eventKeeper->onEnding.Add<&EventDialog::FinishWhenOver>(this);
}
void EventDialog::FinishWhenOver() {
    if (!HasEnded()) return;
    if (auto* offer = globalContext->rootUI->GetPopup<InGameProductPurchasePopup>()) {  // it is of no use any more
        offer->Close();
        ShowMessage(kIsOver);
    }
    if (leaderboardButton && !HasRankingLeft()) leaderboardButton.get()->object->SetActive(false);
    OnEventOver();
}
bool EventDialog::HasRankingLeft() const {
    const auto behaviour = MetaGame::Of(*shownEvent);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    return tournament && tournament->DaysToSeeRanking() > 0 &&
           MetaGameService::IsPlayerInLeaderboard(*globalContext->Player().coreInfo, *tournament);
}
void EventDialog::ShowInfo() {
    globalContext->rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/" + tips);
}
void EventDialog::ShowBalance(CurrencyDisplay& display, const CurrencyId& currency) const {
    const int64_t owned =
        globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, currency);
    display.InitDependencies(*globalContext);
    display.ShowCurrency(CurrencyAmount(std::string_view(currency), owned),
                         {.iconPrefix = "inventory_", .showSingleAmount = true});
}
void EventDialog::ShowMessage(const char* key, Action whenRead) const {
    globalContext->rootUI->Say(Translate(key), std::move(whenRead));
}

void EventDialog::OnClosed() {
    if (music) globalContext->musicPlayer->PlayGameMusic();
    std::exchange(onClosed, {})();
}

void EventDialog::FlyPoints(const Object& from, int64_t points) {
    LeaderboardButton* place = leaderboardButton.get();
    if (!place || points < 1) return;
    if (!pointDispenser) pointDispenser = TokenDispenser::Create(*globalContext, object);
    if (!pointDispenser) return place->Refresh();
    const auto behaviour = MetaGame::Of(*shownEvent);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const CurrencyTemplate* point =
        tournament ? globalContext->Config().GetCurrencyById(tournament->GetTournamentCurrencyID()) : nullptr;
    if (!point) return;
    pointDispenser->Init(place->object->WorldRect().Center(),
                         globalContext->uiService->LoadSpriteFromSheet("CommonUI", point->iconName));
    pointDispenser->PlayDispenseAnimation(from.WorldRect().Center(), points,
                                          Action::To<&LeaderboardButton::Pulse>(place),
                                          Action::To<&LeaderboardButton::Refresh>(place));
}
void EventDialog::FlyPrizes(const CurrencyList& prizes, Object& from, const PrizeRow& tray) const {
    constexpr int64_t kMost = 12;
    for (const CurrencyAmount& prize : prizes) {
        const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(prize.currencyTemplateId);
        if (!currency) continue;
        globalContext->particleCurrencyAnimator->AddCurrency(
            &from, tray.PlaceOf(prize.currencyTemplateId), currency->currencyType,
            static_cast<int>(std::min<int64_t>(prize.amount, kMost)), {});
    }
}
