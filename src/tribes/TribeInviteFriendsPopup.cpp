#include "tribes/TribeInviteFriendsPopup.h"

#include "analytics/AnalyticsHelper.h"
#include "engine/ui/Button.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "tribes/WishTreeRules.h"

UI_TEMPLATE(TribeFriendList)
UI_TEMPLATE(TribeInviteFriendsPopup, friends, inviteButton)

void TribeFriendList::MarkInvited(const std::vector<std::string>& playerIds) {
    invited.insert(playerIds.begin(), playerIds.end());
    ClearSelection();
    RefreshRows();
}

void TribeFriendList::OnFriendsLoaded() {
    const Shared<const TribeTO> tribe = WishTreeRules::OwnTribe(*globalContext);
    std::vector<Shared<PlayerInfoTO>> others = Players();
    if (tribe) {
        std::erase_if(others,
                      [&](const Shared<PlayerInfoTO>& player) { return tribe->IsPlayerMember(player->playerId); });
        for (const TribeMemberTO& coming : tribe->tribeApplications) {
            if (coming.accepted) invited.insert(coming.playerId.str());
        }
    }
    ShowPlayers(std::move(others));
    SelectableFriendList::OnFriendsLoaded();
}

void TribeInviteFriendsPopup::Init() {
    constexpr int kAll = 1000;
    friends->InitDependencies(*globalContext);
    friends->SetMaxSelectable(kAll);
    friends->currentlySelectedChanged.Add<&TribeInviteFriendsPopup::OnSelectionChanged>(this);
    friends->ShowFriends();
    inviteButton->SetAction<&TribeInviteFriendsPopup::Invite>(this);
    OnSelectionChanged(0);
}
void TribeInviteFriendsPopup::OnSelectionChanged(int count) {
    inviteButton->SetInteractable(count > 0);
}

void TribeInviteFriendsPopup::Invite() {
    const Shared<TribeTO> tribe = WishTreeRules::OwnTribe(*globalContext);
    if (!tribe) return Close();
    const std::vector<std::string> chosen = friends->GetSelectedPlayerIds();
    for (const std::string& playerId : chosen) {
        const auto change = std::make_shared<TribeRecruitMemberAuditChange>();
        change->audit.tribeId = tribe->tribeId;
        change->audit.targetPlayerId = playerId;
        globalContext->gameRpcService->QueueAuditChange(change);
        globalContext->analyticsHelper->LogTribeAction("Recruit", tribe->tribeId);
    }
    friends->MarkInvited(chosen);
    OnSelectionChanged(0);
}
