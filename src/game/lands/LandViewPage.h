// The land page: the player's own land, where coins become buildings. A first tap on a building's button brings out all
// prices, a second one builds.
#pragma once

#include "game/lands/BuildingActions.h"
#include "game/lands/LandBuildButton.h"
#include "game/lands/LandViewController.h"
#include "model/PlayerCurrencyService.h"
#include "schema/forward/land_requests.h"
#include "shop/OccasionalAdvert.h"
#include "ui/MainDialogPage.h"
#include "ui/RootUI.h"

class BuildPopup;
class CountBadge;
class CurrencyDisplay;
class FixPetView;
class LandCelebration;
class LandViewMetaGameDisplayManager;
class PassiveGuidePointer;
class PetStatusDisplay;
class Promise;
class SliderController;
class WorldMapDialog;

class LandViewPage final : public MainDialogPage {
    UI_COMPONENT(LandViewPage, MainDialogPage)
public:
    // Does what the page's button on the navigation bar does, which also leads here from the map that the game begins
    // on.
    static void GoThere(GlobalContext& context);

    void InitPage() override;
    bool CanChangePage() const override;

    void RefreshLandView(bool forceRefresh = false);
    Routine ShowWhatItBrings(Shared<RespMoveLand> brought);  // what the new land has brought
    void ReceiveAttack(const std::string& landFeatureId);
    void ReceiveRaid() { RefreshNotification(); }
    void ShowBuildButtonPopups();
    void HideBuildButtonPopups();
    void OpenBuildPopup();  // also by the key B, which builds the first building on offer when pressed again
    LandBuildButton* GetBuildButtonForLandFeature(const std::string& landFeatureId) const;  // for lessons
    void ShowLandMetaGameBonusAnimationIfNeeded();
    bool IsShowingLandComplete() const;
    void OnPetsChanged();                                          // repairs may cost less, or more
    LandView* View() const { return landViewController->View(); }  // none: the land has no picture
    bool IsUnderMap() const { return isUnderMap; }                 // on which the game begins

protected:
    void OnPageActive() override;
    void OnPageInactive() override;
    void OnFrame(float seconds) override;

private:
    Ref<Animator> animator;  // hides the buttons on a complete land, and while a pet works
    Ref<LandViewController> landViewController;
    Ref<LandCelebration> celebration;
    Ref<LandViewMetaGameDisplayManager> landPageMetaGameUpdater;
    Ref<Object> buildButtonParent;
    Ref<CustomButton> m_MapButton;
    Template<LandBuildButton> buildButtonTemplate;
    Ref<CountBadge> buildNotificationObj;
    Ref<PassiveGuidePointer> passiveGuidePointer;
    Ref<SliderController> levelProgressSlider;
    Ref<Object> nextLevelChestIcon, nextLevelRewardsLabel;
    std::vector<Ref<CurrencyDisplay>> nextLevelCurrencyDisplayList;
    Ref<Text> landName;
    Ref<PetStatusDisplay> fixPetStatusDisplay;
    Ref<Object> petParent;
    Sound buildPointAudioClip;

    // ---- What is shown
    void RefreshBuildButtons();
    void RefreshFixPet();
    void CreateBuildButtons();
    void RefreshNotification();
    void FollowBalance();
    void RefreshControls(bool isNewLand);
    void BuildProgressSlider();
    void RefreshProgress();
    void ShowCompletionRewards();
    const LandProgressTO& Progress() const;
    bool IsSeen() const;

    // ---- Building
    bool IsLandComplete() const;
    void OnBuildKey();
    void ShowMap();
    void ShowMapAtStart();
    void ComeOutFromUnderMap();
    void OnBuildButtonClicked(const LandFeatureTemplate& feature);
    void Build(const LandFeatureTemplate& feature);  // or repair it
    void OnLandUpgraded(const std::string& featureId, const UpgradeLandResult& result);
    void OnUpgradeShown(const std::string& featureId, bool landComplete, const Promise& prizes);
    void BringBackBuildButton(const std::string& featureId);  // which was away during the work
    CurrencyAmount StarsOfBuilding() const;
    void OnLandFeatureFixed(const std::string& featureId, const FixLandFeatureResult& result);
    void OnFailedWithNotEnoughCurrency();
    void MayShowAdvert();

    // ---- Pets that help to repair: src/game/lands/LandPagePets.cpp
    FixPetView* GetPetView(const std::string& petId);
    void ShowFix(const std::string& featureId, const std::vector<std::string>& usedPets);
    void SetPetsWork(bool on);

    // ---- A complete land: src/game/lands/LandPageCompletion.cpp
    bool HasNextLand() const;
    void RefreshLandCompleted(bool isJustBuilt = false);
    void ShowMenuButton();
    void OnNavigationButtonClicked(MainDialogPageType clicked, MainDialogPageType previous, bool changed);
    Routine Celebrate();
    void ShowThatMoreWillCome();
    void AttemptShareOnFacebook();

    // ---- On to the next one: src/game/lands/LandPageMove.cpp
    void OnNewLandClicked();
    void OnNewLandReceived(const RespMoveLand& brought);
    void OnNewLandFailed();
    void TravelToNewLand(Action whenCovered, Action whenThere);
    Routine ShowNewPets(std::vector<std::string> pets);
    void ShowNewLandMessages(Action whenOver);
    void DownloadAssetsIfRequired();

    std::map<std::string, Ref<FixPetView>> petViews;
    int petsAtWork = 0;  // repairs that pets are doing
    Ref<BuildPopup> buildPopup;
    Ref<WorldMapDialog> mapAtStart;
    Ref<WorldMapDialog> journey;  // the map, while it waits for the server's answer
    bool hasBegun = false, isUnderMap = false;
    OccasionalAdvert advertAfterBuilding;
    ScrollItemManager<LandBuildButton> buildButtons;  // in the order of the land's buildings
    bool isBuildBubbleShowing = false;
    int64_t shownBalance = 0;
    const GameConfig* shownPrices = nullptr;  // the configuration that they came from
};
