#include "events/specialland/SpecialLandViewDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/specialland/SpecialLandActions.h"
#include "events/specialland/SpecialLandView.h"
#include "game/lands/LandCelebration.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/progress.h"
#include "social/SocialGiftsPopup.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(SpecialLandViewDialog, landViewParent, landName, endTimeDisplay, currencyDisplay, mapButton, askButton,
            progressParent, rewardParent, progressSlider, rewardTemplate, celebration, messageDisplayer)
UI_CALLS(SpecialLandViewDialog, ShowTips, OpenSocialGiftsPopup)

void SpecialLandViewDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    currencyDisplay->InitDependencies(context);
    celebration->InitDependencies(context);
}

void SpecialLandViewDialog::Init(const SpecialLandMetaGameTemplate& metaGame) {
    event = metaGame.Clone();
    land = globalContext->Config().specialLands.Get(metaGame.associatedSpecialLandOrder);
    mapButton->SetAction<&UIDialog::Close>(this);
    askButton->object->SetActive(
        PlayerHelper::IsFriendsUnlocked(*globalContext->player->coreInfo, globalContext->Config()));
    celebration->NextButton().SetAction<&UIDialog::Close>(this);
    endTime = EndOfRun(*globalContext, *event);
    endTimeDisplay->Init(endTime, *globalContext);
    endTimeDisplay->onTimeEnded.Set(Action::To<&SpecialLandViewDialog::OnEventOver>(this));
    if (land) ShowLand();
    ShowCompletionRewards();
    Refresh();
    celebration->FadeLandCompleteBanner();  // who comes back to a complete land finds the party going on
}

void SpecialLandViewDialog::ShowLand() {
    const ShownLand shown = ShownLand::OfEvent(*globalContext, land);
    landName->SetText(globalContext->localisation->GetLandName(shown.Land().id));
    progressSlider->Init(0, static_cast<int>(shown.Land().landFeatures.size()));
    const Object* prefab = globalContext->prefabPool->LoadPrefab("Lands/" + shown.Land().prefab);
    if (!prefab || !prefab->Get<SpecialLandView>()) {
        return Log::Write(Log::Warning, "no picture of the land " + shown.Land().id);
    }
    landView = Instantiate<SpecialLandView>(*prefab, landViewParent.get());
    landView->Init(shown, *event,
                   Callback<const LandFeatureTemplate&>::To<&SpecialLandViewDialog::OnFeaturePressed>(this));
}

void SpecialLandViewDialog::ShowCompletionRewards() {
    const int32_t landNumber = globalContext->LandNumber();
    const CurrencyList rewards =
        globalContext->Config().GetRewardKeyCurrencyAmounts(event->landCompleteRewardKeys, landNumber);
    for (const CurrencyAmount& reward : rewards) {
        CurrencyDisplay* display = rewardTemplate.Instantiate(rewardParent.get());
        display->InitDependencies(*globalContext);
        display->ShowCurrency(reward, {.showSingleAmount = true});
    }
}

void SpecialLandViewDialog::OnFrame(float) {
    if (!closing && globalContext->rootUI->IsTopDialog(GetDialogID())) CheckForEscKey();
}

void SpecialLandViewDialog::Refresh() {
    ShowBalance();
    ShowProgress();
    RefreshLandCompleted();
}

void SpecialLandViewDialog::ShowBalance() {
    if (EndOfRun(*globalContext, *event) != endTime) return Close();  // the next run begins with an empty land
    const int64_t owned = AmountOf(*globalContext->Player().coreInfo, event->associatedCurrency);
    currencyDisplay->ShowCurrency(CurrencyAmount(event->associatedCurrency, owned),
                                  {.showSingleAmount = true, .showAnimation = true});
    if (landView) landView->Refresh();
}

void SpecialLandViewDialog::OnEventOver() {
    if (landView) landView->EndOffers();
    askButton->object->SetActive(false);
}

void SpecialLandViewDialog::ShowProgress() {
    const MetaGameProgress* progress = globalContext->Player().coreInfo->metaGameProgress.Find(event->id);
    progressSlider->Set(progress ? static_cast<int>(progress->roundsProgress.size()) : 0);
}

void SpecialLandViewDialog::RefreshLandCompleted() {
    const bool isComplete = land && ShownLand::OfEvent(*globalContext, land).IsCompleted();
    progressParent->SetActive(!isComplete);
    endTimeDisplay->object->SetActive(!isComplete);
    if (isComplete) {
        celebration->Begin(true);
    } else {
        celebration->End();
    }
}

// ---- Building

void SpecialLandViewDialog::OnFeaturePressed(const LandFeatureTemplate& feature) {
    const BoughtFeature bought = BuildSpecialLandFeature(*globalContext, *event, feature.featureOrder);
    if (bought.status == BoughtFeature::NotEnoughCurrency) {
        messageDisplayer->ShowMessage(Translate("MetaGame_NotEnoughCurrency"));
    }
    if (bought.status == BoughtFeature::EventIsOver) messageDisplayer->ShowMessage(Translate("MetaGame_Invalid"));
    if (bought.status != BoughtFeature::NoError) return Refresh();
    // Shown even if the player leaves before the building stands: the balances have the rewards already.
    const Rewards rewards{.currencies = bought.rewards,
                          .heldBack = {*globalContext->playerCurrencyService, bought.rewards}};
    const auto showRewards = [context = globalContext, rewards,
                              whenSeen = Action::To<&SpecialLandViewDialog::Refresh>(this)] {
        ShowRewards(*context, rewards, whenSeen);
    };
    landView->Upgrade(feature.id.str(), Assured({globalContext.get(), showRewards}));
    ShowBalance();
}

void SpecialLandViewDialog::OpenSocialGiftsPopup() {
    if (auto* popup = globalContext->rootUI->Open<SocialGiftsPopup>()) popup->SetTabToPumpkin();
}

// ---- Back to the map

void SpecialLandViewDialog::Close() {
    if (std::exchange(closing, true)) return;
    globalContext->rootUI->ShowScreenTransition()->Init(Action::To<&UIDialog::CloseImmediate>(this), {});
}
void SpecialLandViewDialog::OnClosed() {
    globalContext->musicPlayer->PlayGameMusic();  // the party is over
}
void SpecialLandViewDialog::ShowTips() {
    globalContext->rootUI->OpenFrom<MetaGameTipsPopup>("UI/MiniGames/MiniGameTipsPopup", *event);
}
