#include "tribes/TribeInviteFriendsPopup.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameRpcService.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "net/AuditChange.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "social/base/FriendsService.h"
#include "tribes/base/WishTreeActions.h"

UI_TEMPLATE(TribeFriendList)
UI_TEMPLATE(TribeInviteFriendsPopup, friends)

void TribeFriendList::OnFriendsLoaded() {
    const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return;
    std::vector<Shared<PlayerInfoTO>> others = Players();
    std::erase_if(others, [&](const Shared<PlayerInfoTO>& player) { return tribe->IsPlayerMember(player->playerId); });
    for (const TribeMemberTO& coming : tribe->tribeApplications) {
        if (coming.accepted) invited.insert(coming.playerId.str());
    }
    ShowPlayers(std::move(others));
}

void TribeFriendList::PostFriendViewCreation(FriendListView& view, const PlayerInfoTO& player) {
    const std::string id = player.playerId.str();
    const bool isInvited = invited.contains(id);
    CustomButton& invite = *view.InviteButton();
    invite.object->SetActive(true);
    invite.SetInteractable(!isInvited);
    invite.SetLabelText(globalContext->localisation->GetTranslation(isInvited ? "Standard_Sent" : "Tribe_Recruit"));
    invite.SetAction({this, [this, id] { OnInviteFriendPressed(id); }});
    invite.onDisabledClick.Clear();
}

void TribeFriendList::OnInviteFriendPressed(const std::string& playerId) {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return object->GetInParents<UIPopup>()->Close();
    if (!invited.insert(playerId).second) return;
    const auto change = std::make_shared<TribeRecruitMemberAuditChange>();
    change->audit.tribeId = tribe->tribeId;
    change->audit.targetPlayerId = playerId;
    globalContext->gameRpcService->QueueAuditChange(change);
    globalContext->analyticsHelper->LogTribeAction("Recruit", tribe->tribeId);
    RefreshRows();
}

void TribeInviteFriendsPopup::Init() {
    friends->InitDependencies(*globalContext);
    friends->ShowFriends();
    // The player may part with a friend in a profile that opens from the list.
    globalContext->friendsService->onFriendRemoved.Add<&FriendListBase::ShowFriends>(friends.get());
}
