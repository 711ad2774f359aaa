#include "game/combat/RaidDialog.h"

#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/combat/AttackLoadingDialog.h"
#include "game/combat/RaidLandFeatureIcon.h"
#include "game/lands/LandViewController.h"
#include "game/pets/PetStatusDisplay.h"
#include "model/PetService.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/pets.h"
#include "shop/AdChestScreen.h"
#include "ui/RootUI.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(RaidDialogResultUI)
UI_TEMPLATE(RaidDialog, landViewController, landViewRoot, raidIconTemplate, animator, defaultTargetPlayerDisplay,
            animatedPlayerDisplay, animatedProfileIcon, profileIconAnimTarget, raidCounterController,
            raidPetStatusDisplay, currencyWonText, animatedAmountWonText, chestNameText, amountParent, amountAnimation,
            currencyWonMoves, coinParticles, raidMissItemButton, raidMissItem, foundChest, foundChestImage,
            foundChestRoot, foundChestPlace, chestTexts, chestIcon, adChestScreen, resultUI, closeButton, shareButton,
            petParent, raidMusic, coinsSound, missSound, chestSound, raidResultObjectDelay, delayForEachRaid,
            animatedProfileIconDuration, raidMissItemMovementDuration, raidPetAnimationLength, nightLight)
UI_TRIGGERS(RaidDialog, animator, {"Ready", {}}, {"HideUI", {}})

std::string RaidDialogResultUI::GetResultFormatText() const {
    return globalContext->localisation->GetTranslation("Raid_ResultFormat");
}

void RaidDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    landViewController->InitDependencies(context);
    defaultTargetPlayerDisplay->InitDependencies(context);
    animatedPlayerDisplay->InitDependencies(context);
    resultUI->InitDependencies(context);
    closeButton->SetAction<&RaidDialog::Close>(this);
    shareButton->SetAction<&RaidDialog::ShareOnFacebook>(this);
}

void RaidDialog::Init(int multiplier, Object* targetPlayerTransform, Completion whenComplete) {
    const GameConfig& config = globalContext->Config();
    betMultiplier = std::max(multiplier, 1);
    onComplete = std::move(whenComplete);
    target = globalContext->player->social->GetRaidTargetPlayer();
    maxRaidCount = static_cast<int>(config.root->raidConfig->numberOfSuccessfulPicksWeights.size()) - 1;
    raidCounterController->Init(maxRaidCount);
    globalContext->musicPlayer->PlayAudio(raidMusic, true);
    ShowTarget(targetPlayerTransform);
    ShowPetStatus();
    StartLastingRoutine(Raid());
}

void RaidDialog::ShowTarget(const Object* targetPlayerTransform) {
    const bool isKnown = target && target->playerInfo;
    defaultTargetPlayerDisplay->object->SetActive(isKnown);
    animatedProfileIcon->object->SetActive(isKnown);
    if (!isKnown) return;
    defaultTargetPlayerDisplay->Init(*target, {.clampAtMaxRaidCurrencyAmount = true});
    animatedPlayerDisplay->Init(*target);
    if (!targetPlayerTransform) return;
    animatedProfileIcon->MatchSize(*targetPlayerTransform);
    animatedProfileIcon->SetPosition(targetPlayerTransform->WorldRect().Center());
}

// The first active one stands for all.
void RaidDialog::ShowPetStatus() {
    const auto& pets = globalContext->Config().pets;
    const auto found = std::find_if(pets.begin(), pets.end(), [&](const PetTemplate& pet) {
        return dynamic_cast<const RaidPetTemplate*>(&pet) && PetService::IsPetActive(*globalContext->player, pet.petId);
    });
    raidPetStatusDisplay->object->SetActive(found != pets.end());
    if (found != pets.end()) raidPetStatusDisplay->Init(*globalContext, pets.Get((*found).petId));
}

Routine RaidDialog::Raid() {
    co_await OpenLand();
    while (raidCounter < maxRaidCount) {
        while (!chosenSpot) co_await NextFrame{};
        const Spot spot = chosenSpot;
        const double begin = Routines::Now();
        raidCounterController->DecreaseRaidCount();
        if (!hasSentRequest) SendRaidRequest();
        while (!resp) co_await NextFrame{};
        co_await Wait{begin + raidResultObjectDelay - Routines::Now()};
        co_await ShowFind(spot);
        if (++raidCounter == maxRaidCount) break;
        chosenSpot = nullptr;
        landViewController->View()->UnfreezeLandFeatureIcons();
    }
    if (!hasSentRequest) SendRaidRequest();
    while (!resp) co_await NextFrame{};
    if (currenciesWonFromPets > 0 && !usedRaidPoints.empty()) co_await LetPetsDig();
    if (!resp->chestWon.empty()) co_await ShowChest(resp->chestWon.str(), landViewRoot->WorldRect().Center());
    ShowResult();
}

// Behind clouds. Who has no land to dig on is raided without digging.
Routine RaidDialog::OpenLand() {
    constexpr double kUntilSeen = 0.45;  // the clouds part
    const LandTemplate* land = nullptr;
    if (target && target->playerInfo && target->landProgress) {
        land = globalContext->Config().GetLandById(target->landProgress->landNumber);
    }
    Answer<bool> covered;
    globalContext->rootUI->OpenFrom<AttackLoadingDialog>("UI/AttackingPlayers/RaidLoadingDialog",
                                                         land ? land->order : 0, AssuredAnswer(covered));
    co_await covered;
    landViewRoot->SetActive(true);
    if (land) landViewController->RefreshLandView(target->landProgress, target->playerInfo->playerId.str());
    LandView* view = land ? landViewController->View() : nullptr;
    maxRaidCount = view ? std::min(maxRaidCount, static_cast<int>(land->raidPoints.size())) : 0;
    if (view) {
        view->SetLight(nightLight);
        view->ShowRaidIconsOnRaidPoints(*raidIconTemplate.Prototype(),
                                        Callback<LandFeatureIcon&>::To<&RaidDialog::OnLandFeatureSelected>(this));
    }
    co_await Wait{kUntilSeen};
    animator->SetTrigger("Ready");
    if (!animatedProfileIcon->object->IsActive()) co_return;
    animatedProfileIcon->AnimateSizeAndPosition(*profileIconAnimTarget, animatedProfileIconDuration);
}

void RaidDialog::OnLandFeatureSelected(LandFeatureIcon& spot) {
    chosenSpot = &dynamic_cast<RaidLandFeatureIcon&>(spot);
    usedRaidPoints.push_back(chosenSpot);
}
