#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "model/PlayerService.h"
#include "offline/InventedTribes.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "social/TribeAskSelectionPopup.h"
#include "social/boards/TribeBoards.h"
#include "tribes/CreateTribePopup.h"
#include "tribes/TribeInfoPopup.h"
#include "tribes/TribeInviteFriendsPopup.h"
#include "tribes/TribeMembers.h"
#include "tribes/TribeTipsPopup.h"
#include "ui/FeatureUnlockedDialog.h"

namespace {

// The player is its leader, and somebody would like to join.
Shared<TribeTO> OwnTribe(GlobalContext& context) {
    PlayerTO& player = *context.player;
    const int64_t nowMs = context.serverTime->NowMs();
    Shared<TribeTO> tribe = FindTribe("tribe-0", context.Config(), nowMs);
    const Shared<PlayerInfoTO> own = PlayerService::CreatePlayerInfo(player);
    AddMember(*tribe, own, nowMs).wishTreePoints = 60;
    tribe->leaderPlayerInfo = own;
    tribe->tribeBasicInfo->tribeSlogan =
        "Who joins us brings cake, tells stories and waters the tree.";  // as long as a slogan can be
    for (int number : {3, 4}) {
        const Sailors sailors(context.Config(), nowMs);
        Shared<TribeMemberTO> applicant = protobuf::Make<TribeMemberTO>();
        applicant->playerInfo = sailors.ProfileOf(sailors.At(number));
        applicant->playerId = applicant->playerInfo->playerId;
        tribe->tribeApplications.Put(applicant->playerId, applicant);
    }
    player.tribeInfos.Put(tribe->tribeId, tribe);
    player.coreInfo->playerTribeInfo.Ensure().tribeId = tribe->tribeId;
    player.coreInfo->landProgress->landNumber = 30;
    return tribe;
}

}  // namespace

LOOK_SAMPLE(TribeInfo, "UI/Tribe/TribeInfoPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<TribeInfoPopup>(OwnTribe(context), Action());
})
LOOK_SAMPLE(TribeApproval, "UI/Tribe/TribeMemberApprovalPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<TribeMemberApprovalPopup>(OwnTribe(context), Action());
})
LOOK_SAMPLE(TribeMember, "UI/Tribe/TribeUserContributionPopup", [](GlobalContext& context, const std::string&) {
    const Shared<TribeTO> tribe = OwnTribe(context);
    context.rootUI->Open<TribeUserContributionPopup>(*tribe, *tribe->tribeMembers.begin());
})
LOOK_SAMPLE(TribeMembers, "UI/Tribe/TribeMemberLeaderboardPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<TribeMemberLeaderBoardPopup>(OwnTribe(context));
})
LOOK_SAMPLE(TribeLeaderboard, "UI/Tribe/TribeLeaderboardPopup", [](GlobalContext& context, const std::string&) {
    OwnTribe(context);
    context.rootUI->Open<TribeLeaderboardPopup>();
})
LOOK_SAMPLE(TribeInvite, "UI/Tribe/TribeInviteFriendsPopup", [](GlobalContext& context, const std::string&) {
    const Shared<TribeTO> tribe = OwnTribe(context);
    for (const TribeMemberTO& one : tribe->tribeApplications) context.player->social->friends.push_back(one.playerId);
    context.rootUI->Open<TribeInviteFriendsPopup>();
})
LOOK_SAMPLE(CreateTribe, "UI/Tribe/CreateTribePopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<CreateTribePopup>(Action()); })
LOOK_SAMPLE(TribeName, "UI/Tribe/TribeNameSuggestionPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<TribeNameSuggestionPopup>("Night Owls 2", Action());
})
LOOK_SAMPLE(TribesUnlocked, "UI/FeatureUnlockedDialogs/TribesUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                const LocalisationRepository& texts = *context.localisation;
                context.rootUI->OpenFrom<FeatureUnlockedDialog>(
                    path, texts.GetTranslation("Standard_NewFeatureUnlocked"),
                    texts.GetTranslation("Tutorial_TribesUnlocked_Message"));
            })
LOOK_SAMPLE(TribeTips, "UI/Tribe/TribeTipsPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<TribeTipsPopup>(); })
LOOK_SAMPLE(TribeAsk, "UI/Card/TribeAskSelectionPopup", [](GlobalContext& context, const std::string&) {
    TribeAskSelectionPopup::Show(context, {.inTribe = true});
})
