#include "game/combat/AttackFriendsPopup.h"

#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "social/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ListStates.h"

UI_TEMPLATE(AttackFriendView, playerDisplay, coins, namedMark, peaceShield, attackButton)
UI_TEMPLATE(AttackFriendsPopup, attackFriendViewPrefab, attackFriendViewParent, players, noFriendText)

void AttackFriendView::Init(GlobalContext& context, const std::string& playerId, bool isNamed, Action onAttackPressed) {
    const PlayerLandInfoTO& player = *context.playerCache->GetPlayerDataByPlayerId(playerId)->playerLandInfo;
    playerDisplay->InitDependencies(context);
    playerDisplay->Init(player, {.clampAtMaxRaidCurrencyAmount = true});
    coins->SetActive(bool(player.landProgress));
    namedMark->SetActive(isNamed);
    const bool isProtected = PlayerService::PlayerHasPeaceShield(*player.playerInfo, context.serverTime->NowMs());
    peaceShield->SetActive(isProtected);
    attackButton->object->SetActive(!isProtected);
    attackButton->SetAction({this, [this, onAttackPressed] {
                                 attackButton->SetInteractable(false);
                                 onAttackPressed();
                             }});
}

void AttackFriendsPopup::Init(const std::string& popupTitle, const std::string& listEmptyText,
                              const std::vector<std::string>& playerIds, const std::string& namedPlayerId,
                              Callback<const std::string&> onPlayerChosen) {
    title = popupTitle;
    UpdateTitle();
    noFriendText->SetText(listEmptyText);
    onFriendChosen = std::move(onPlayerChosen);
    int rows = 0;
    for (const std::string& playerId : playerIds) {
        if (!globalContext->playerCache->GetPlayerDataByPlayerId(playerId)->playerLandInfo->playerInfo) continue;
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
