#include "game/combat/AttackDialog.h"

#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/PlayerCache.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/board/items/MergeItemService.h"
#include "game/combat/AttackDialogProjectileController.h"
#include "game/combat/AttackLoadingDialog.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "game/combat/FightActions.h"
#include "game/lands/LandViewController.h"
#include "game/pets/PetService.h"
#include "game/pets/PetStatusDisplay.h"
#include "game/pets/PetView.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "net/AskServer.h"
#include "schema/combat_requests.h"
#include "schema/friends.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "ui/RootUI.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(AttackDialog, attackMusicClip, animator, attackImpactAnimator, animatedPaintballAnimator,
            betMultiplierTextTarget, animatedAmountWonText, attackCounters, targetIconPrefab,
            defaultTargetPlayerDisplay, landViewController, animatedBonusAmountText, playerListButtonGroup,
            loadingSpinner, behindMortar, friendListButton, completeAttackButton, petParent, attackPetStatusDisplay,
            projectileController, attackDefendingShield, raidedCurrencyParticles, raidedCurrencyAudio,
            launchAnimationLength, delayAfterPetAttack, raidedCurrencyParticleDelay, resultUI)
UI_CALLS(AttackDialog, ShowTotalAmountWithBonus, OnRevengeClicked)
UI_TRIGGERS(AttackDialog, animator, {"Ready", {}}, {"AttackSuccessful", {}},
            {"AttackSuccessfulWithBonus", {"ShowTotalAmountWithBonus"}}, {"HideUI", {}})
UI_TRIGGERS(AttackDialog, attackImpactAnimator, {"Impact", {}})
UI_TRIGGERS(AttackDialog, animatedPaintballAnimator, {"appear", {}}, {"launch", {}}, {"fire", {}}, {"hide", {}})

void AttackDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    resultUI->InitDependencies(context);
    defaultTargetPlayerDisplay->InitDependencies(context);
    landViewController->InitDependencies(context);
}

void AttackDialog::Init(int multiplier, int numAttacks, Action whenComplete) {
    globalContext->musicPlayer->PlayAudio(attackMusicClip, true);
    betMultiplier = std::max(multiplier, 1);
    attacksRemaining = numAttacks;
    onComplete = std::move(whenComplete);
    betMultiplierTextTarget->SetText(Translate("Attack_WinMultiplier", betMultiplier));
    friendListButton->SetAction<&AttackDialog::OnFriendsClicked>(this);
    completeAttackButton->SetAction<&AttackDialog::Leave>(this);
    attackPetStatusDisplay->ShowActive(*globalContext, AttackPetTemplate::Info);
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    friendListButton->object->SetActive(PlayerHelper::IsFriendsUnlocked(core, globalContext->Config()));
    SetInteractionEnabled(false);
    StartLastingRoutine(Attack());
}

// ---- The story

Routine AttackDialog::Attack() {
    co_await ShowLoadingDialog();
    if (!targetPlayer) {
        const char* reason = isServerSilent ? "Disconnected_Message" : "Attack_NobodyFound";
        globalContext->rootUI->ShowTopNotification(Translate(reason));
        co_return Leave();
    }
    animator->SetTrigger("Ready");
    while (attacksRemaining > 0) {
        co_await ShowAttackReady_Routine();
        co_await Until([this] { return chosenFeature.has_value(); });
        co_await SendAttackRequest();
        if (!response) {
            globalContext->rootUI->ShowTopNotification(Translate("Disconnected_Message"));
            break;
        }
        co_await ShowResultAnimations();
    }
    if (!response && totalAmountWon == 0) co_return Leave();
    animator->SetTrigger("HideUI");
    resultUI->Init(*targetPlayer, reaction,
                   {.betMultiplier = betMultiplier, .totalAmountWon = totalAmountWon, .isBlocked = !hasHit});
}

// The clouds come at once and stay until it is known whose land lies behind them.
Routine AttackDialog::ShowLoadingDialog() {
    const std::string kind = attacksRemaining > 1 ? "Multiple" : "Single";
    Answer<bool> covered;
    const Ref<AttackLoadingDialog> clouds = globalContext->rootUI->OpenFrom<AttackLoadingDialog>(
        "UI/AttackingPlayers/AttackLoadingDialog" + kind, 0, AssuredAnswer(covered));  // 0: the land's view loads it
    if (clouds) clouds->SetWaiting(true);
    co_await FindTarget();
    if (clouds) clouds->SetWaiting(false);
    co_await covered;
}

// A warrant leads to one player only. If that one has no land, the usual target is attacked; without an answer the
// attack waits.
Routine AttackDialog::FindTarget() {
    const std::string avenged = globalContext->Player().gameData->revengePlayerId.str();
    if (!avenged.empty()) {
        co_await AskForLand(avenged);
        if (isServerSilent) co_return;
    }
    isRevengeDirectly = bool(askedLand);
    SetCanChoosePlayer(canChoosePlayer && !isRevengeDirectly);
    const Shared<PlayerLandInfoTO> target = isRevengeDirectly ? askedLand : globalContext->player->social->targetPlayer;
    if (!target || !target->playerInfo || !target->landProgress) co_return;
    initialTargetPlayer = target;
    ShowAttackablePlayer(target);
}

Routine AttackDialog::ShowAttackReady_Routine() {
    constexpr double kBetweenCounters = 0.15, kToBeSeen = 0.3, kLoadingSeconds = 0.4;
    chosenFeature.reset();
    response = {};
    attackPetStatusDisplay->ShowActive(*globalContext, AttackPetTemplate::Info);  // the pet may have no mana left
    const size_t shots = std::min(attackCounters.size(), static_cast<size_t>(attacksRemaining));
    for (size_t i = 0; i < shots; ++i) {
        attackCounters[i]->Appear();
        co_await Wait{kBetweenCounters};
    }
    co_await Wait{kToBeSeen};
    attackCounters[shots - 1]->Disappear();  // into the mortar
    animatedPaintballAnimator->SetTrigger("appear");
    co_await Wait{kLoadingSeconds};
    SetInteractionEnabled(true);
    ShowTargetIcons();
}

// The answer is credited whenever it comes, also after this screen is gone.
Routine AttackDialog::SendAttackRequest() {
    const double sent = Routines::Now();
    --attacksRemaining;
    animatedPaintballAnimator->SetTrigger(UsesAttackPet() ? "hide" : "launch");
    const AttackActions::Attack attack{targetPlayer, *chosenFeature, isRevengeDirectly, attacksRemaining == 0};
    // The server must know which cells are free: a crate may come with the answer.
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    const auto command = std::make_shared<AttackPlayerCommand>();
    command->request.targetPlayerId = targetPlayer->playerInfo->playerId;
    command->request.landFeatureId = *chosenFeature;
    command->request.isFriend = globalContext->playerCache->IsFacebookFriend(targetPlayer->playerInfo->playerId);
    const auto credit = [context = globalContext, attack, dialog = Ref(this)](const RespAttackPlayer& answer) {
        AttackActions::Credit(*context, answer, attack);
        if (dialog) dialog->heldBack.emplace_back(*context->playerCurrencyService, answer.currenciesWon);
    };
    AskServer(*globalContext, command, {globalContext.get(), credit}, {});
    constexpr double kLate = 4;
    const Action showWaiting(this, [this] { loadingSpinner->SetActive(true); });
    RoutineHandle late = StartLastingRoutine(After(Wait{kLate}, showWaiting));
    co_await TellWithoutAnswer(globalContext, command, Action());  // goes on waiting while a lost connection comes back
    late.Stop();
    loadingSpinner->SetActive(false);
    response = command->response;
    const double launched = sent + (UsesAttackPet() ? 0 : launchAnimationLength);
    if (response && launched > Routines::Now()) co_await Wait{launched - Routines::Now()};
}

// ---- What comes of it

Routine AttackDialog::ShowResultAnimations() {
    constexpr double kToEnjoy = 1.6, kToSeeBlocked = 2;
    const int64_t won = AttackActions::AmountWon(*response);
    totalAmountWon += won;
    amountWon = won / betMultiplier;
    bonusFromPets = AttackActions::CoinsWonByPets(*response, amountWon, globalContext->Config());
    reaction = response->attackBlockedByShield ? EmojiReaction::Happy : EmojiReaction::Angry;
    hasHit |= !response->attackBlockedByShield;
    if (!response->rewardCrates.empty()) rewardCrates = response->rewardCrates;

    if (LandView* land = landViewController->View()) land->HideLandFeatureIcons(false);

    Ref<AttackPetView> attacker;
    for (const PetTO& pet : response->usedPets) {
        if (!attacker) attacker = PetView::Create<AttackPetView>(*globalContext, pet.petId, *petParent);
    }
    if (response->attackBlockedByShield) {
        const RoutineHandle defence = StartLastingRoutine(ShowBlocked(attacker));
        if (attacksRemaining == 0) co_return co_await Wait{kToSeeBlocked};
        co_await defence;  // the next shot waits for its end, the result does not
    } else {
        co_await ShowHit(*chosenFeature, attacker);
        ShowAmountWon();
        if (!attacker) StartLastingRoutine(ShowResultParticlesWithDelay(raidedCurrencyParticleDelay));
    }
    co_await Wait{kToEnjoy};
}

Routine AttackDialog::ShowHit(std::string landFeatureId, Ref<AttackPetView> attacker) {
    constexpr double kBlastGrows = 0.1;
    const LandView* land = landViewController->View();
    const Rect middle = object->Root().WorldRect();
    const Rect target = land ? land->GetLandFeaturePosition(landFeatureId) : middle;
    raidedCurrencyParticles->object->SetWorldPosition({target.Center().x, target.min.y});
    if (attacker) {
        const LandPoint place = land ? land->GetLandFeaturePosition3D(landFeatureId) : LandPoint{middle.Center(), 80};
        co_await attacker->AttackTarget(place);
    } else {
        animatedPaintballAnimator->SetTrigger("fire");
        co_await projectileController->Launch(target);
    }
    attackImpactAnimator->SetTrigger("Impact");
    if (attacker) StartLastingRoutine(ShowResultParticlesWithDelay(0));
    co_await Wait{kBlastGrows};  // until it hides how the building becomes a ruin
    landViewController->ReceiveAttack(landFeatureId, bool(attacker));
    co_await Wait{delayAfterPetAttack - kBlastGrows};
}

// The pet that guards the land, or else the shield, comes up while the attack is on its way; both are shown to their
// end.
Routine AttackDialog::ShowBlocked(Ref<AttackPetView> attacker) {
    Ref<BlockAttackPetView> guard;
    for (const protobuf::Str& petId : response->targetsSuccessfulPets) {
        if (!guard) guard = PetView::Create<BlockAttackPetView>(*globalContext, petId, *petParent);
    }
    RoutineHandle thrownBack;
    if (attacker) {
        thrownBack = StartLastingRoutine(attacker->AttackBlocked(bool(guard)));
    } else {
        animatedPaintballAnimator->SetTrigger("fire");
        projectileController->PlayDefendAnim();
    }
    if (guard) {
        co_await guard->BlockAttack(bool(attacker));
        projectileController->OnProjectileBlockedByPet();
    } else {
        co_await attackDefendingShield->ShowShield();
        projectileController->OnProjectileHitShield();
    }
    co_await thrownBack;
}

void AttackDialog::ShowAmountWon() {
    const bool hasBonus = bonusFromPets > 0;
    animatedBonusAmountText->SetText(hasBonus ? CurrencyHelper::FormatCurrencyAmount(bonusFromPets) : "");
    animatedAmountWonText->SetText(CurrencyHelper::FormatCurrencyAmount(amountWon - bonusFromPets));
    animator->SetTrigger(hasBonus ? "AttackSuccessfulWithBonus" : "AttackSuccessful");
}
Routine AttackDialog::ShowResultParticlesWithDelay(float delayTime) {
    co_await Wait{delayTime};
    raidedCurrencyParticles->Restart();
    Sounds::Play(raidedCurrencyAudio);
}
void AttackDialog::ShowTotalAmountWithBonus() {
    animatedAmountWonText->SetText(CurrencyHelper::FormatCurrencyAmount(amountWon));
}

void AttackDialog::Leave() {
    completeAttackButton->SetInteractable(false);
    const bool hasCrates = !rewardCrates.empty();
    const Action behindIt(this, [this, hasCrates] {
        Close();
        onCloseTransition(hasCrates);
    });
    globalContext->rootUI->Open<AttackRaidCrateTransition>(behindIt, rewardCrates, onComplete);
}

bool AttackDialog::UsesAttackPet() const {
    return globalContext->petService->IsPetActiveAndUsable<AttackPetTemplate>(*globalContext->player);
}
