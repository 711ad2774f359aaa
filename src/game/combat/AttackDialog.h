// The attack that a spin, a quest or a warrant has brought: another player's land, a mortar, and one shot or two. The
// player may choose another target first. What it brings is in the player's record before it is shown.
//
//     rootUI->Open<AttackDialog>(betMultiplier, numAttacks, Action::To<&Quest::GoOn>(this));
#pragma once

#include <optional>

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"
#include "game/combat/ActionResultUI.h"
#include "schema/combat_requests.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"

class AnimatedVisibilityController;
class AttackDefendingShield;
class AttackDialogProjectileController;
class AttackPetView;
class LandFeatureIcon;
class LandViewController;
class PetStatusDisplay;

class AttackDialog final : public GameUIDialog, public PointerHandler {
    UI_COMPONENT(AttackDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/AttackDialog";

    void InitDependencies(GlobalContext& context) override;
    void Init(int betMultiplier, int numAttacks, Action onComplete);  // onComplete runs however the attack ends
    Event<bool> onCloseTransition;  // while clouds hide the screen; true: crates were won

    void SetCanChoosePlayer(bool can);                  // lessons keep to the target that the server names
    void ShowTotalAmountWithBonus();                    // once the pet's share has joined the rest
    void OnPointerClick(PointerEvent& event) override;  // a tap beside the target icons, perhaps on a building

private:
    // ---- The story, from the clouds to the last shot
    Routine Attack();
    Routine ShowLoadingDialog();
    Routine FindTarget();
    Routine ShowAttackReady_Routine();
    Routine SendAttackRequest();
    Routine ShowResultAnimations();
    Routine ShowHit(std::string landFeatureId, Ref<AttackPetView> attacker);
    Routine ShowBlocked(Ref<AttackPetView> attacker);
    void ShowAmountWon();
    Routine ShowResultParticlesWithDelay(float delayTime);
    void Leave();
    bool UsesAttackPet() const;

    // ---- Whom: src/game/combat/AttackTargets.cpp
    void ShowAttackablePlayer(Shared<PlayerLandInfoTO> target);
    void ShowTargetIcons();
    void SetInteractionEnabled(bool enabled);
    void OnLandFeatureSelected(const std::string& landFeatureId);
    void OnFriendsClicked();
    void OnRevengeClicked();
    void OpenPlayerList(const char* path, const char* titleKey, const std::vector<std::string>& players);
    void OnFriendSelected(const std::string& playerId);
    Routine ChangeTargetPlayer(std::string playerId);
    Routine AskForLand(std::string playerId);  // answers into `askedLand`

    Sound attackMusicClip;
    Ref<Animator> animator, attackImpactAnimator, animatedPaintballAnimator;
    Ref<LandViewController> landViewController;
    Template<LandFeatureIcon> targetIconPrefab;
    Ref<FacebookPlayerDisplay> defaultTargetPlayerDisplay;
    Ref<Text> betMultiplierTextTarget, animatedAmountWonText, animatedBonusAmountText;
    std::vector<Ref<AnimatedVisibilityController>> attackCounters;
    Ref<Object> playerListButtonGroup, loadingSpinner, behindMortar;
    Ref<CustomButton> friendListButton, completeAttackButton;
    Ref<Object> petParent;
    Ref<PetStatusDisplay> attackPetStatusDisplay;
    Ref<AttackDialogProjectileController> projectileController;
    Ref<AttackDefendingShield> attackDefendingShield;
    Ref<Particles> raidedCurrencyParticles;
    Sound raidedCurrencyAudio;
    float launchAnimationLength = 1.5f;       // seconds from the tap to the mortar's shot
    float delayAfterPetAttack = 1;            // from the hit to what it has won
    float raidedCurrencyParticleDelay = .5f;  // from there to the coins of a shot
    Ref<AttackDialogResultUI> resultUI;

    Action onComplete;
    std::vector<HeldBack> heldBack;  // what each attack has won, until the player is back
    int betMultiplier = 1;
    int attacksRemaining = 0;
    int64_t totalAmountWon = 0, amountWon = 0, bonusFromPets = 0;  // the last two are of this attack, for a single bet
    Shared<PlayerLandInfoTO> targetPlayer, initialTargetPlayer, askedLand;
    bool isServerSilent = false;  // when it was asked for a land
    bool canChoosePlayer = true, isRevengeDirectly = false, interactionEnabled = false, hasHit = false;
    std::optional<std::string> chosenFeature;  // the empty id: nothing is built there
    Shared<RespAttackPlayer> response;         // to this attack; empty: there was none
    protobuf::MessageList<MergeItemTO> rewardCrates;
    EmojiReaction reaction = EmojiReaction::Angry;
};
