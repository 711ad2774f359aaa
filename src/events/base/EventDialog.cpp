#include "events/base/EventDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/base/TokenDispenser.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "social/boards/LeaderboardButton.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/UIService.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(EventDialog, titleText, endTimeDisplay, leaderboardButton, animator, closeButton, music)
UI_CALLS(EventDialog, CloseImmediate)
UI_TRIGGERS(EventDialog, animator, {"Close", {"CloseImmediate"}})

void BehindWave(GlobalContext& context, Action change) {
    ScreenTransitionDialog* wave = context.rootUI->ShowScreenTransition();
    wave ? wave->Init(std::move(change), {}) : change();
}

void EventDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    closeButton->SetAction<&EventDialog::Close>(this);
}

static bool IsRunning(const GlobalContext& context, std::string_view eventId) {
    const GameConfig& config = context.Config();
    const MetaGameTemplate* event = config.GetMetaGameById(eventId);
    return event && MetaGameService::IsInProgress(*context.player, config, *event, context.serverTime->NowMs());
}
bool EventDialog::HasEnded() const {
    return wasRunning && !IsRunning(*globalContext, eventId);
}

void EventDialog::ShowEvent(const MetaGameTemplate& event, Action whenClosed) {
    onClosed = Assured(std::move(whenClosed));
    eventId = event.id.str();
    wasRunning = IsRunning(*globalContext, eventId);
    if (music) globalContext->musicPlayer->PlayAudio(music, true);
    titleText->SetText(globalContext->localisation->GetMetaGameName(event.nameTextId.str(), false));
    endTimeDisplay->Init(EndOfRun(*globalContext, event), *globalContext);
    if (LeaderboardButton* place = leaderboardButton.get()) {
        place->InitDependencies(*globalContext);
        place->Init(event);
    }
}

void EventDialog::Close() {
    if (std::exchange(closing, true)) return;
    animator->SetTrigger("Close");
}
void EventDialog::OnClosed() {
    if (music) globalContext->musicPlayer->PlayGameMusic();
    std::exchange(onClosed, {})();
}

void EventDialog::FlyPoints(const Object& from, int64_t points) {
    LeaderboardButton* place = leaderboardButton.get();
    const GameConfig& config = globalContext->Config();
    const MetaGameTemplate* event = config.GetMetaGameById(eventId);
    if (!place || !event || points < 1) return;
    if (!pointDispenser) {
        const Object* prefab =
            globalContext->prefabPool->LoadPrefab(GameConfigConstants::TokenDispenserGenericPrefabPath);
        if (!prefab) return place->Refresh();
        pointDispenser = Instantiate<TokenDispenser>(*prefab, object);
        pointDispenser->InitDependencies(*globalContext);
    }
    const auto behaviour = MetaGame::Of(*event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const CurrencyTemplate* point =
        tournament ? config.GetCurrencyById(tournament->GetTournamentCurrencyID()) : nullptr;
    if (!point) return;
    pointDispenser->Init(place->object->WorldRect().Center(),
                         globalContext->uiService->LoadSpriteFromSheet("CommonUI", point->iconName.str()));
    pointDispenser->PlayDispenseAnimation(from.WorldRect().Center(), points, {},
                                          Action::To<&LeaderboardButton::Refresh>(place));
}
void EventDialog::FlyPrizes(const CurrencyList& prizes, Object& from, Object& tray) const {
    constexpr int64_t kMost = 12;
    for (const CurrencyAmount& prize : prizes) {
        const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(prize.currencyTemplateId);
        if (!currency) continue;
        globalContext->particleCurrencyAnimator->AddCurrency(
            &from, tray, currency->currencyType, static_cast<int>(std::min<int64_t>(prize.amount, kMost)), {});
    }
}

std::string EventDialog::Translate(const char* key) const {
    return globalContext->localisation->GetTranslation(key);
}
