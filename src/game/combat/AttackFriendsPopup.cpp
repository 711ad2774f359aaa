#include "game/combat/AttackFriendsPopup.h"

#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "model/PlayerService.h"
#include "social/base/FriendsService.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ListStates.h"

UI_TEMPLATE(AttackFriendView, playerDisplay, coins, namedMark, peaceShield, attackButton)
UI_TEMPLATE(AttackFriendsPopup, attackFriendViewPrefab, attackFriendViewParent, players)

void AttackFriendView::Init(GlobalContext& context, const std::string& playerId, bool isNamed, Action onAttackPressed) {
    const PlayerLandInfoTO& player = *context.playerCache->GetPlayerDataByPlayerId(playerId)->playerLandInfo;
    playerDisplay->InitDependencies(context);
    playerDisplay->Init(player, {.clampAtMaxRaidCurrencyAmount = true});
    coins->SetActive(bool(player.landProgress));
    namedMark->SetActive(isNamed);
    const bool isProtected =
        !isNamed && PlayerService::PlayerHasPeaceShield(*player.playerInfo, context.serverTime->NowMs());
    peaceShield->SetActive(isProtected);
    attackButton->object->SetActive(!isProtected);
    attackButton->SetAction({this, [this, onAttackPressed] {
                                 attackButton->SetInteractable(false);
                                 onAttackPressed();
                             }});
}

void AttackFriendsPopup::Init(const std::string& popupTitle, const std::vector<std::string>& ids,
                              const std::string& named, Callback<const std::string&> onPlayerChosen) {
    title = popupTitle;
    playerIds = ids;
    namedPlayerId = named;
    onFriendChosen = std::move(onPlayerChosen);
    ShowPlayers();
}

Shared<PlayerInfoTO> AttackFriendsPopup::Known(const std::string& playerId) const {
    return globalContext->playerCache->GetPlayerDataByPlayerId(playerId)->playerLandInfo->playerInfo;
}

// Of some friends only the id is known: their profiles are asked for first.
void AttackFriendsPopup::ShowPlayers() {
    std::vector<std::string> unknown = playerIds;
    std::erase_if(unknown, [this](const std::string& id) { return bool(Known(id)); });
    if (unknown.empty()) return AddRows();
    players->ShowWaiting();
    const auto found = [this](const std::vector<Shared<PlayerTO>>& profiles) {
        for (const Shared<PlayerTO>& profile : profiles) {
            auto player = protobuf::Make<PlayerLandInfoTO>();
            player->playerInfo = PlayerService::CreatePlayerInfo(*profile);
            player->landProgress = profile->coreInfo->landProgress;
            globalContext->playerCache->CachePlayerData(player);
        }
        AddRows();
    };
    const auto failed = [this] { players->ShowFailed(Action::To<&AttackFriendsPopup::ShowPlayers>(this)); };
    globalContext->friendsService->SearchForPlayerProfiles(unknown, {this, found}, {this, failed});
}

void AttackFriendsPopup::AddRows() {
    std::erase_if(playerIds, [this](const std::string& id) { return !Known(id); });  // the server has no such profile
    const int count = static_cast<int>(playerIds.size());
    players->ShowRows(count);
    rows.reset(new DelayedListElementAdder<AttackFriendView>(
        attackFriendViewPrefab, *attackFriendViewParent, count, *globalContext->coroutineRepository,
        Callback<AttackFriendView&>::To<&AttackFriendsPopup::OnRowAdded>(this), 1, true));
}

void AttackFriendsPopup::OnRowAdded(AttackFriendView& row) {
    const std::string playerId = playerIds[rows->listElements().size() - 1];
    const Action choose(this, [this, playerId] { OnAttackFriendPressed(playerId); });
    row.Init(*globalContext, playerId, playerId == namedPlayerId, choose);
}

void AttackFriendsPopup::OnAttackFriendPressed(const std::string& playerId) {
    onFriendChosen(playerId);
    Close();
}
