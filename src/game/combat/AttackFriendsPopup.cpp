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
    attackButton->SetAction(std::move(onAttackPressed));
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
    int rows = 0;
    for (const std::string& playerId : playerIds) {
        if (!Known(playerId)) continue;  // the server has no profile of that id
        const Action choose(this, [this, playerId] { OnAttackFriendPressed(playerId); });
        attackFriendViewPrefab.Instantiate(attackFriendViewParent.get())
            ->Init(*globalContext, playerId, playerId == namedPlayerId, choose);
        ++rows;
    }
    players->ShowRows(rows);
}

void AttackFriendsPopup::OnAttackFriendPressed(const std::string& playerId) {
    onFriendChosen(playerId);
    Close();
}
