// The land page while something is built, repaired or hit.
#include "app/AudioService.h"
#include "game/lands/BuildPopup.h"
#include "game/lands/LandViewMetaGameDisplayManager.h"
#include "game/lands/LandViewPage.h"
#include "game/maps/WorldMapDialog.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/rewards.h"
#include "shop/NoCoinsPopup.h"
#include "shop/Purchaser.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/BundlePopup.h"
#include "ui/MainDialog.h"
#include "ui/currency/HeldBack.h"
#include "ui/main/NavigationBar.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/guides/TutorialPointer.h"

void LandViewPage::OnBuildButtonClicked(const LandFeatureTemplate& feature) {
    if (petsAtWork > 0) return;  // the buttons still take taps while they fade away
    passiveGuidePointer->HidePointer();
    if (isBuildBubbleShowing) {
        Build(feature);
    } else {
        ShowBuildButtonPopups();
    }
}

void LandViewPage::OpenBuildPopup() {
    if (petsAtWork > 0) return;
    if (landViewController->LandTemplateNumber() != Progress().landNumber) RefreshLandView();
    if (IsLandComplete()) return;
    HideBuildButtonPopups();  // or another tap after the list has closed would pay for the building behind it
    buildPopup =
        globalContext->rootUI->Open<BuildPopup>(Callback<const LandFeatureTemplate&>::To<&LandViewPage::Build>(this));
}

void LandViewPage::OnBuildKey() {
    const RootUI& rootUI = *globalContext->rootUI;
    if (rootUI.IsMainDialogTop()) return OpenBuildPopup();
    const auto* popup = rootUI.GetPopup<BuildPopup>();
    if (BuildPopupFeature* first = popup ? popup->FirstToBuild() : nullptr) first->UpgradeFeature();
}

void LandViewPage::Build(const LandFeatureTemplate& feature) {
    using Upgraded = Callback<const std::string&, const UpgradeLandResult&>;
    using Fixed = Callback<const std::string&, const FixLandFeatureResult&>;
    BuildingActions::UpgradeFeature(
        *globalContext, feature,
        {Upgraded::To<&LandViewPage::OnLandUpgraded>(this), Fixed::To<&LandViewPage::OnLandFeatureFixed>(this),
         Action::To<&LandViewPage::OnFailedWithNotEnoughCurrency>(this),
         Action::To<&LandViewPage::RefreshBuildButtons>(this)});
}

void LandViewPage::OnLandUpgraded(const std::string& featureId, const UpgradeLandResult& result) {
    if (buildPopup) buildPopup->Close();
    if (LandBuildButton* button = GetBuildButtonForLandFeature(featureId)) button->BeginWork();
    ShowMenuButton();
    const PlayerCurrencyService& balances = *globalContext->playerCurrencyService;
    const HeldBack stars(balances, StarsOfBuilding());
    Promise prizes;
    if (!result.prizes.empty()) {
        prizes = ShowUnlessSeen(*globalContext,
                                {.currencies = result.prizes, .heldBack = HeldBack(balances, result.prizes)});
    }
    const Action shown(this, [this, featureId, landComplete = result.landCompleted, stars, prizes] {
        stars.LetGo();
        OnUpgradeShown(featureId, landComplete, prizes);
    });
    if (View()) {
        View()->Upgrade(featureId, shown);
    } else {
        shown();
    }
}

void LandViewPage::MayShowAdvert() {
    advertAfterBuilding.MayShow(*globalContext, globalContext->Config().root->chanceInterstitialAfterFeature,
                                "LandFeature");
}

CurrencyAmount LandViewPage::StarsOfBuilding() const {
    return {std::string_view(CurrencyId(CurrencyType::Stars)),
            globalContext->Config().root->starRewards->amountOfStarsGainedOnLandFeatureUpgrade};
}

void LandViewPage::OnUpgradeShown(const std::string& featureId, bool landComplete, const Promise& prizes) {
    MayShowAdvert();
    const LandFeatureView* building = View() ? View()->GetLandFeatureView(featureId) : nullptr;
    mainDialog->AddCurrencyShowParticles(StarsOfBuilding(), building ? building->object : nullptr);
    RefreshProgress();
    ShowCompletionRewards();  // on the last land they are paid now
    // The celebration waits for what an event pays, and on the last land for its prizes.
    const Vec2 from = View() ? View()->GetLandFeaturePosition(featureId).Center() : Vec2{};
    const Action celebrate(this, [this, landComplete, prizes] {
        prizes.Keep();
        if (landComplete) StartLastingRoutine(Celebrate());
    });
    if (!landPageMetaGameUpdater->PlayMetaGameTokenAnimations(from, landComplete, celebrate)) celebrate();
    AudioService::Instance().PlaySoundEffect(buildPointAudioClip);
    BringBackBuildButton(featureId);
}
void LandViewPage::BringBackBuildButton(const std::string& featureId) {
    LandBuildButton* button = GetBuildButtonForLandFeature(featureId);
    if (!button) return;
    button->EndWork();
    if (isBuildBubbleShowing) button->ShowPopup();
}

void LandViewPage::OnLandFeatureFixed(const std::string& featureId, const FixLandFeatureResult& result) {
    if (buildPopup) buildPopup->Close();
    MayShowAdvert();
    RefreshBuildButtons();
    if (LandBuildButton* button = GetBuildButtonForLandFeature(featureId)) button->BeginWork();
    ShowFix(featureId, result.usedPets);
}

void LandViewPage::OnFailedWithNotEnoughCurrency() {
    const Action refresh(this, [this] {
        if (buildPopup && !IsPageActive()) buildPopup->Close();  // it covers the shop, where the player went for gems
        RefreshBuildButtons();
    });
    const BundleProduct* offer = ShopHelper::GetCheapestShopBundle(*globalContext, CurrencyType::Standard);
    const bool isStoreOpen = globalContext->purchaser().IsInitialized();
    if (offer && isStoreOpen) return BundlePopup::Show(*globalContext, *offer, refresh);
    NoCoinsPopup::Show(*globalContext, refresh);
}

void LandViewPage::ShowMap() {
    WorldMapDialog::ShowMap(*globalContext);
}

// Players who have come some way begin on the map; its button, or that of this page, leads to their land.
void LandViewPage::ShowMapAtStart() {
    const bool isBeginning = mainDialog->CurrentPageType() == MainDialogPageType::Land;
    if (!isBeginning || IsLandComplete() ||
        !PlayerService::ShouldPlayerStartOnMap(*globalContext->player, globalContext->Config()))
        return;
    mapAtStart = WorldMapDialog::ShowAtStart(*globalContext, *object);
    if (!mapAtStart) return;
    isUnderMap = true;  // and need not be drawn
    SetPageVisibility(false);
    mainDialog->navigationBar().onNavigationButtonClicked.Add(
        {this, [this](MainDialogPageType clicked, MainDialogPageType, bool) {
             if (mapAtStart && clicked == MainDialogPageType::Land) mapAtStart->Close();
         }});
}

void LandViewPage::ComeOutFromUnderMap() {
    isUnderMap = false;
    SetPageVisibility(true);
}

void LandViewPage::ReceiveAttack(const std::string& landFeatureId) {
    RefreshNotification();
    mainDialog->RefreshNotifications();
    landViewController->ReceiveAttack(landFeatureId, false);
    RefreshBuildButtons();
    RefreshLandCompleted();
}
