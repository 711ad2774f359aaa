// Whom the player attacks: the one that the server has named, a friend, or somebody who has attacked the player.
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "engine/core/Contains.h"
#include "game/combat/AttackDialog.h"
#include "game/combat/AttackFriendsPopup.h"
#include "game/lands/LandViewController.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/friends.h"
#include "schema/social_requests.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

void AttackDialog::ShowAttackablePlayer(Shared<PlayerLandInfoTO> target) {
    targetPlayer = std::move(target);
    globalContext->playerCache->CachePlayerData(targetPlayer);
    defaultTargetPlayerDisplay->Init(*targetPlayer, {.clampAtMaxRaidCurrencyAmount = true});
    landViewController->RefreshLandView(targetPlayer->landProgress, targetPlayer->playerInfo->playerId.str());
    if (interactionEnabled) ShowTargetIcons();
}

void AttackDialog::ShowTargetIcons() {
    const Callback<const std::string&> choose(
        this, [this](const std::string& landFeatureId) { OnLandFeatureSelected(landFeatureId); });
    LandView* land = landViewController->View();
    if (!land) return OnLandFeatureSelected({});  // it cannot be shown, but it can be attacked
    land->SetCovered(behindMortar->WorldRect());
    land->ShowLandFeatureIcons(*targetIconPrefab.Prototype(), choose, {.showIconIfEmpty = true});
}

void AttackDialog::SetInteractionEnabled(bool enabled) {
    interactionEnabled = enabled;
    SetCanChoosePlayer(canChoosePlayer);
    if (LandView* land = enabled ? nullptr : landViewController->View()) land->HideLandFeatureIcons(true);
}

void AttackDialog::OnLandFeatureSelected(const std::string& landFeatureId) {
    if (!interactionEnabled) return;
    SetInteractionEnabled(false);
    chosenFeature = landFeatureId;
}

void AttackDialog::OnPointerClick(PointerEvent& event) {
    if (LandView* land = interactionEnabled ? landViewController->View() : nullptr)
        land->ChooseBuildingAt(event.position);
}

// ---- Somebody else

void AttackDialog::SetCanChoosePlayer(bool can) {
    canChoosePlayer = can;
    playerListButtonGroup->SetActive(can && interactionEnabled);
}

static void AddOnce(std::vector<std::string>& players, const std::string& playerId) {
    if (!Contains(players, playerId)) players.push_back(playerId);
}

void AttackDialog::OnFriendsClicked() {
    std::vector<std::string> friends = globalContext->playerCache->facebookFriendPlayerIDs;
    for (const auto& friendId : globalContext->Player().social->friends) AddOnce(friends, friendId.str());
    OpenPlayerList(AttackFriendsPopup::kTemplate, "Attack_FriendsPopupTitle", friends);
}

// The target that the server has named comes first, so that there is a way back to it; then the attackers, the latest
// first.
void AttackDialog::OnRevengeClicked() {
    const auto& attackers = globalContext->Player().social->revengePlayers;
    std::vector<std::string> players{initialTargetPlayer->playerInfo->playerId.str()};
    for (size_t i = attackers.size(); i-- > 0;) {
        globalContext->playerCache->GetPlayerData(attackers.At(i), false);  // so the list need not ask the server
        AddOnce(players, attackers[i].playerId.str());
    }
    OpenPlayerList(AttackFriendsPopup::kRevengeTemplate, "Attack_Revenge", players);
}

void AttackDialog::OpenPlayerList(const char* path, const char* titleKey, const std::vector<std::string>& players) {
    globalContext->rootUI->OpenFrom<AttackFriendsPopup>(
        path, Translate(titleKey), players, initialTargetPlayer->playerInfo->playerId.str(),
        Callback<const std::string&>::To<&AttackDialog::OnFriendSelected>(this));
}

void AttackDialog::OnFriendSelected(const std::string& playerId) {
    if (!interactionEnabled || playerId == targetPlayer->playerInfo->playerId) return;
    if (playerId == initialTargetPlayer->playerInfo->playerId) return ShowAttackablePlayer(initialTargetPlayer);
    StartLastingRoutine(ChangeTargetPlayer(playerId));
}

// The land that is shown stays the target if there is no answer, or if the chosen player has a peace shield, of which
// the list may not know yet.
Routine AttackDialog::ChangeTargetPlayer(std::string playerId) {
    SetInteractionEnabled(false);
    loadingSpinner->SetActive(true);
    co_await AskForLand(playerId);
    loadingSpinner->SetActive(false);
    SetInteractionEnabled(true);
    if (askedLand) globalContext->playerCache->CachePlayerData(askedLand);
    const bool isAtPeace =
        askedLand && PlayerService::PlayerHasPeaceShield(*askedLand->playerInfo, globalContext->serverTime->NowMs());
    if (!askedLand || isAtPeace) {
        globalContext->rootUI->ShowTopNotification(Translate(isAtPeace ? "Attack_AtPeace" : "Disconnected_Message"));
        co_return ShowTargetIcons();
    }
    PlayerSocialDataTO& social = *globalContext->player->social;
    social.targetPlayer = askedLand;
    for (size_t i = 0; i < social.revengePlayers.size(); ++i) {  // the list of attackers gets the news, too
        const bool isThem = std::as_const(social).revengePlayers[i].playerId == playerId;
        if (isThem) social.revengePlayers.elements[i] = askedLand->playerInfo;
    }
    ShowAttackablePlayer(askedLand);
}

Routine AttackDialog::AskForLand(std::string playerId) {
    askedLand = {};
    const auto command = std::make_shared<GetPlayerLandCommand>();
    command->request.playerId = playerId;
    globalContext->gameRpcService->ExecuteCmd(command);
    co_await TellWithoutAnswer(globalContext, command, Action());  // goes on waiting while a lost connection comes back
    const Shared<RespGetPlayerLand> answer = command->response;
    isServerSilent = !command->IsOver();  // a refusal is an answer, too
    const Shared<PlayerLandInfoTO> land = answer ? answer->playerLandInfo : Shared<PlayerLandInfoTO>();
    if (land && land->playerInfo && land->landProgress) askedLand = land;
}
