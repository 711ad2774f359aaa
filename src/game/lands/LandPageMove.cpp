// The land page from a complete land to the next one: the server's answer, the way there, what it brings, and who
// speaks there.
#include "app/AssetBundles.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/device/Random.h"
#include "engine/ui/Button.h"
#include "game/board/MergeGridColorSetUnlockedDialog.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/LandCelebration.h"
#include "game/lands/LandViewMetaGameDisplayManager.h"
#include "game/lands/LandViewPage.h"
#include "game/lands/NextLandActions.h"
#include "game/maps/WorldMapDialog.h"
#include "game/pets/PetDialogs.h"
#include "model/LandHelper.h"
#include "schema/characters.h"
#include "schema/config.h"
#include "schema/land_requests.h"
#include "schema/pets.h"
#include "social/base/FriendsService.h"
#include "tutorial/CharacterConversationDialog.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/main/NavigationBar.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/rewards/ShowRewards.h"

// The journey begins at once, and waits at its end for the server.
void LandViewPage::OnNewLandClicked() {
    celebration->NextButton().SetInteractable(false);
    celebration->SetOut();
    mainDialog->navigationBar().TakeAwaited();  // the new land comes before any page that was asked for
    landPageMetaGameUpdater->OnMovingToNextLand();
    journey = WorldMapDialog::ShowJourney(*globalContext, Progress().landNumber);
    const bool isAsked = NextLandActions::GoToNextLandIfComplete(
        *globalContext, Callback<const RespMoveLand&>::To<&LandViewPage::OnNewLandReceived>(this),
        Action::To<&LandViewPage::OnNewLandFailed>(this));
    if (!isAsked) OnNewLandFailed();
}

void LandViewPage::OnNewLandFailed() {
    RefreshLandView(true);
    const Action tell(
        this, [this] { mainDialog->ShowMessage(globalContext->localisation->GetTranslation("Disconnected_Message")); });
    const Ref<WorldMapDialog> map = std::exchange(journey, {});
    if (map) {
        map->TurnBack(tell);
    } else {
        tell();
    }
}

void LandViewPage::OnNewLandReceived(const RespMoveLand& brought) {
    globalContext->triggeredTutorialLauncher->LandLeft();
    BuildingActions::UpdatePlayerMergeItems(*globalContext);
    globalContext->friendsService->CheckLinkInviteProgress(*globalContext->player);
    globalContext->localPlayerDataStore->AddNewPets({brought.gainedPets.begin(), brought.gainedPets.end()});
    const HeldBack waiting(*globalContext->playerCurrencyService, brought.rewards);
    mainDialog->RefreshNotifications();
    mainDialog->peaceShieldDisplay().Refresh();  // from some land on there is one
    mainDialog->ShowBuildUI();                   // from whichever page the player is on
    const Action arrive(this, [this] { RefreshLandView(true); });
    const Action show(this, [this, kept = brought.Clone(), waiting] {
        waiting.LetGo();
        StartLastingRoutine(ShowWhatItBrings(kept));
    });
    TravelToNewLand(arrive, show);
}

// On the map, or, should that not open, under a wave that washes over the old land and leaves the new one. An answer
// that comes late, when the journey was given up, begins a new one.
void LandViewPage::TravelToNewLand(Action whenCovered, Action whenThere) {
    const int32_t completedLand = Progress().landNumber - 1;
    Ref<WorldMapDialog> map = std::exchange(journey, {});
    if (!map) map = WorldMapDialog::ShowJourney(*globalContext, completedLand);
    if (map) return map->CloseAfterAnimation(Assured(std::move(whenCovered)), Assured(std::move(whenThere)));
    globalContext->rootUI->ShowScreenTransition()->Init(Assured(std::move(whenCovered)), Assured(std::move(whenThere)));
}

// Shows all of it, whichever page the player turns to.
Routine LandViewPage::ShowWhatItBrings(Shared<RespMoveLand> brought) {
    const GameConfig& config = globalContext->Config();
    const int landNumber = Progress().landNumber;
    const LandTemplate* left = config.GetLandById(landNumber - 1);
    CurrencyList expected;
    if (left) expected = LandHelper::RewardsForLeaving(*left, config, {});  // with no event
    Answer<bool> rewardsSeen;
    ShowRewardsWithBonus(*globalContext, brought->rewards, expected, AssuredAnswer(rewardsSeen));
    ShowLandMetaGameBonusAnimationIfNeeded();
    co_await rewardsSeen;
    co_await ShowNewPets({brought->gainedPets.begin(), brought->gainedPets.end()});
    for (const LandGridColorsSetTemplate* colors : config.GetSortedGridColorSetTemplates()) {
        if (colors->unlockLevel != landNumber) continue;
        co_await UntilClosed(MergeGridColorSetUnlockedDialog::Show(*globalContext, colors->id));
    }
    if (!brought->rewardChest.empty()) {
        Rewards chest;
        chest.gachaIds.emplace_back(brought->rewardChest);
        co_await UntilRewardsSeen(globalContext, chest);
        mainDialog->ShowBuildUI();  // a crate may have led to the board
        while (mainDialog->isChangingPage() || AreRewardsShown(*globalContext)) co_await NextFrame{};
    }
    // On another page the messages wait until the land is seen.
    globalContext->dialogQueue->AddPopupToQueueForPage({this,
                                                        [this](const Action& whenClosed) {
                                                            ShowNewLandMessages({this, [this, whenClosed] {
                                                                                     whenClosed();
                                                                                     DownloadAssetsIfRequired();
                                                                                 }});
                                                        }},
                                                       MainDialogPageType::Land);
    globalContext->triggeredTutorialLauncher->LandCompleted();
}

// All but the very first pet, which comes with a lesson.
Routine LandViewPage::ShowNewPets(std::vector<std::string> pets) {
    const auto& all = globalContext->Config().GetSortedPets();
    for (const std::string& pet : pets) {
        if (!all.empty() && all[0]->petId == pet) continue;
        Answer<bool> seen;
        globalContext->rootUI->Open<NewPetMessageDialog>(pet, AssuredAnswer(seen));
        co_await seen;
    }
}

void LandViewPage::ShowNewLandMessages(Action whenOver) {
    const GameConfig& config = globalContext->Config();
    const int landNumber = Progress().landNumber;
    const auto& usual = config.root->defaultNewLandMessages;
    const LandCharacterMessageList* own = config.landCharacterMessages.Find(landNumber);
    if (!own && usual.empty()) return whenOver();
    const auto& conversation = own ? own->messages : usual[Random::Below(static_cast<int>(usual.size()))].messages;
    if (conversation.empty()) return whenOver();
    globalContext->rootUI->Open<CharacterConversationDialog>(conversation, std::move(whenOver),
                                                             NameOfLand(landNumber, *globalContext));
}

void LandViewPage::DownloadAssetsIfRequired() {
    if (!AssetBundleHelper::DoesPlayerNeedAssetBundles(*globalContext)) return;
    const OpenPopupAction ask(globalContext.get(), [context = globalContext](const Action& whenClosed) {
        const auto download = [context, whenClosed] {
            whenClosed();
            context->gameReloader->ReLoginGame();
        };
        context->rootUI->Say(context->localisation->GetTranslation("AssetBundle_PromptToDownload"),
                             {context.get(), download});
    });
    globalContext->dialogQueue->AddPopupToQueue(ask);
}
