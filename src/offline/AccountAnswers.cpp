#include "offline/AccountAnswers.h"

#include "offline/Answers.h"
#include "schema/login_requests.h"

namespace {

// The first connection brings a gift.
Shared<RespAttachFacebookLogin> AttachAccount(const ReqAttachFacebookLogin& request, OfflineGame& game) {
    auto response = protobuf::Make<RespAttachFacebookLogin>();
    const protobuf::Str& linked = game.Core().linkedFacebookId;
    if (!linked.empty() && linked != request.facebookId) {
        response->attachStatus = AttachFacebookStatus::GameAccountAlreadyUsed;
        return response;
    }
    const bool isTaken = game.memory.Of<FacebookAccounts>().ofOtherPlayers.contains(request.facebookId.str());
    if (isTaken && request.attachConflictResolveMethod == AttachConflictResolveMethod::DoNothing) {
        response->attachStatus = AttachFacebookStatus::FacebookAccountAlreadyUsed;
        return response;
    }
    response->attachStatus = AttachFacebookStatus::Attached;
    bool& isClaimed = game.player.stats.Ensure().fbClaimed;
    if (!isTaken && !isClaimed) {
        isClaimed = true;
        response->reward = game.config.root->newPlayerConfig->rewardForFacebookLogin;
        game.Owe(response->reward);
    }
    const bool leaves =
        isTaken && request.attachConflictResolveMethod == AttachConflictResolveMethod::UseExistingAttachedAccount;
    if (!leaves) game.Owe([id = request.facebookId](PlayerTO& record) { record.coreInfo->linkedFacebookId = id; });
    return response;
}
OFFLINE_ANSWER(AttachFacebook, AttachAccount)

std::string AnswerPoll(std::string_view, OfflineGame&) {  // a poll only brings audits, which are taken elsewhere
    return {};
}
OFFLINE_ANSWER(Poll, AnswerPoll)

}  // namespace
