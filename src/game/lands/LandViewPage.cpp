#include "game/lands/LandViewPage.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "events/base/EventKeeper.h"
#include "game/lands/BuildPopup.h"
#include "game/lands/LandCelebration.h"
#include "game/lands/LandViewMetaGameDisplayManager.h"
#include "game/maps/WorldMapDialog.h"
#include "game/pets/PetStatusDisplay.h"
#include "model/LandHelper.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/rewards.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/main/MenuEntry.h"
#include "ui/main/NavigationBar.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/guides/TutorialPointer.h"

UI_TRIGGERS(LandViewPage, animator, {"landCompleted", {}}, {"!landCompleted", {}}, {"!UIVisible", {}},
            {"UIVisible", {}})
UI_TEMPLATE(LandViewPage, animator, landViewController, celebration, landPageMetaGameUpdater, buildButtonParent,
            m_MapButton, buildButtonTemplate, buildNotificationObj, passiveGuidePointer, levelProgressSlider,
            nextLevelChestIcon, nextLevelRewardsLabel, nextLevelCurrencyDisplayList, landName, fixPetStatusDisplay,
            petParent, buildPointAudioClip)
UI_CALLS(LandViewPage, HideBuildButtonPopups, OpenBuildPopup, AttemptShareOnFacebook)

void LandViewPage::InitPage() {
    landViewController->InitDependencies(*globalContext);
    for (const auto& display : nextLevelCurrencyDisplayList) display->InitDependencies(*globalContext);
    buildButtons =
        ScrollItemManager<LandBuildButton>([this] { return buildButtonTemplate.Instantiate(buildButtonParent.get()); });
    m_MapButton->SetAction<&LandViewPage::ShowMap>(this);
    celebration->InitDependencies(*globalContext);
    celebration->NextButton().SetAction<&LandViewPage::OnNewLandClicked>(this);
    celebration->NextButton().onDisabledClick.Add<&LandViewPage::ShowThatMoreWillCome>(this);
    landPageMetaGameUpdater->Init(*globalContext);
    mainDialog->navigationBar().onNavigationButtonClicked.Add<&LandViewPage::OnNavigationButtonClicked>(this);
    landViewController->onFollowedRecord.Add({this, [this] { RefreshControls(true); }});
    globalContext->onRecordReplaced.Add({this, [this](bool) {
                                             if (landViewController->LandTemplateNumber() != Progress().landNumber)
                                                 RefreshLandView();
                                         }});
    globalContext->eventKeeper->onChanged.Add<&LandViewPage::ShowCompletionRewards>(this);
    RefreshFixPet();
    RefreshLandView();
}

void LandViewPage::GoThere(GlobalContext& context) {
    const NavigationBar& bar = context.rootUI->GetMainDialog()->navigationBar();
    bar.GetButtonByType(MainDialogPageType::Land)->Button().onClick();
}

// Once the land is complete, the player can only go on to the next one.
bool LandViewPage::CanChangePage() const {
    if (landPageMetaGameUpdater->IsBonusAnimationPlaying() || (View() && View()->IsUpgrading())) return false;
    const auto* map = globalContext->rootUI->GetDialog<WorldMapDialog>();
    if (map && map->playingNewLevelAnimation()) return false;
    return !IsLandComplete() || !HasNextLand();
}
void LandViewPage::OnPageActive() {
    if (!std::exchange(hasBegun, true)) ShowMapAtStart();
    RefreshNotification();
    RefreshBuildButtons();
    RefreshFixPet();
    ShowMenuButton();
}
void LandViewPage::OnPageInactive() {
    if (mapAtStart) mapAtStart->LeaveWithPage();
    if (isUnderMap) ComeOutFromUnderMap();
    HideBuildButtonPopups();
}

// The hand shows new players where to go on.
void LandViewPage::OnFrame(float) {
    if (isUnderMap && (!mapAtStart || mapAtStart->isClosing())) ComeOutFromUnderMap();
    celebration->SetSeen(IsSeen());
    if (!IsSeen()) return passiveGuidePointer->SetTimerActive(false);
    FollowBalance();
    if (!isUnderMap && Keyboard::WentDown(Key('B'))) OnBuildKey();
    const PlayerTO& player = *globalContext->player;
    passiveGuidePointer->SetTimerActive(Progress().landNumber == 1 && buildNotificationObj->Count() > 0 &&
                                        !globalContext->rootUI->IsPopupOpen() &&
                                        !globalContext->rootUI->IsLessonShown() &&
                                        PlayerService::HasCompletedInitialTutorial(player, globalContext->Config()));
}

// IsPageActive would not do: the page that the game begins on is not made active.
bool LandViewPage::IsSeen() const {
    return mainDialog->GetCurrentPage() == this;
}
const LandProgressTO& LandViewPage::Progress() const {
    return *globalContext->Player().coreInfo->landProgress;
}

// ---- What is shown

void LandViewPage::RefreshLandView(bool forceRefresh) {
    const int before = landViewController->LandTemplateNumber();
    landViewController->RefreshLandView(globalContext->player->coreInfo->landProgress,
                                        globalContext->player->playerId.str(), forceRefresh);
    RefreshControls(landViewController->LandTemplateNumber() != before);
}
void LandViewPage::RefreshControls(bool isNewLand) {
    if (isNewLand) {
        BuildProgressSlider();
    } else {
        RefreshProgress();
    }
    CreateBuildButtons();
    RefreshNotification();
    RefreshLandCompleted();
    m_MapButton->object->SetActive(
        PlayerHelper::IsWorldMapUnlocked(*globalContext->player->coreInfo, globalContext->Config()));
}

void LandViewPage::CreateBuildButtons() {
    isBuildBubbleShowing = false;
    buildButtons.HideAll();
    if (!View()) return;
    const auto& buildings = View()->LandFeatureViews();
    buildButtons.GetScrollItems(static_cast<int>(buildings.size()));
    for (size_t i = 0; i < buildings.size(); ++i) {
        buildButtons.items()[i]->Init(
            *buildings[i], Callback<const LandFeatureTemplate&>::To<&LandViewPage::OnBuildButtonClicked>(this));
    }
}
LandBuildButton* LandViewPage::GetBuildButtonForLandFeature(const std::string& landFeatureId) const {
    for (const auto& button : buildButtons.activeItems()) {
        if (button->Building().feature->id == landFeatureId) return button.get();
    }
    return nullptr;
}
void LandViewPage::RefreshBuildButtons() {
    for (const auto& button : buildButtons.activeItems()) button->Refresh();
    if (buildPopup) buildPopup->Refresh();
}

void LandViewPage::RefreshNotification() {
    buildNotificationObj->SetCount(BuildingActions::NumLandUpgradesPlayerCanAfford(*globalContext));
    if (auto* map = globalContext->rootUI->GetDialog<WorldMapDialog>()) map->RefreshNotifications();
    const std::string cheapest = LandHelper::GetCheapestAvailableUpgradeID(Progress(), globalContext->Config());
    const LandBuildButton* button = GetBuildButtonForLandFeature(cheapest);
    passiveGuidePointer->SetTarget(button ? button->object : nullptr);
}

void LandViewPage::BuildProgressSlider() {
    const LandTemplate* land = landViewController->Land();
    if (!land) return;
    landName->SetText(globalContext->localisation->GetLandName(land->id));
    levelProgressSlider->Init(Progress().NumberOfCompletedUpgrades(), LandHelper::NumberOfSteps(*land));
    ShowCompletionRewards();
}
void LandViewPage::RefreshProgress() {
    levelProgressSlider->Set(Progress().NumberOfCompletedUpgrades());
}

// As much as would be paid now, since some events pay more. It is paid with the next land; the last land pays all but
// the chest with its last step.
void LandViewPage::ShowCompletionRewards() {
    const LandTemplate* land = landViewController->Land();
    if (!land) return;
    const GameConfig& config = globalContext->Config();
    const auto events =
        LandHelper::EventsThatPayForLeaving(*globalContext->player, config, globalContext->serverTime->NowMs());
    const bool isPaid = LandHelper::IsAllBuilt(*globalContext->player->coreInfo, config);
    const CurrencyList rewards = isPaid ? CurrencyList() : LandHelper::RewardsForLeaving(*land, config, events);
    nextLevelRewardsLabel->SetActive(!rewards.empty());
    ShowCurrencies(*globalContext, nextLevelCurrencyDisplayList, rewards, {.showSingleAmount = true});
    nextLevelChestIcon->SetActive(HasNextLand() && !land->weightsForChestAwardedOnReachingLand.empty());
}

// Coins come and go in many ways, and a new configuration has other prices; who looks at the land sees at once what the
// coins are enough for.
void LandViewPage::FollowBalance() {
    const int64_t balance = globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
        *globalContext->player->coreInfo, CurrencyType::Standard);
    const GameConfig* prices = &globalContext->Config();
    const bool isSameBalance = balance == std::exchange(shownBalance, balance);
    if (prices == std::exchange(shownPrices, prices) && isSameBalance) return;
    RefreshNotification();
    for (const auto& button : buildButtons.activeItems()) button->RefreshBuildPrice();
    if (buildPopup) buildPopup->Refresh();
}

// ---- Prices

void LandViewPage::ShowBuildButtonPopups() {
    isBuildBubbleShowing = true;
    for (const auto& button : buildButtons.activeItems()) button->ShowPopup();
}
void LandViewPage::HideBuildButtonPopups() {
    isBuildBubbleShowing = false;
    for (const auto& button : buildButtons.activeItems()) button->HidePopup();
}

MENU_ENTRY(buildButton,
           {.label = "MainMenu_Build",
            .count = [](GlobalContext& context) { return BuildingActions::NumLandUpgradesPlayerCanAfford(context); },
            .open = LandViewPage::GoThere})
