#include "offline/AccountRules.h"

#include "offline/Answers.h"
#include "schema/login_requests.h"

namespace {

// Who connects for the first time gets a gift.
Shared<RespAttachFacebookLogin> AttachAccount(const ReqAttachFacebookLogin& request, OfflineGame& game) {
    auto response = protobuf::Make<RespAttachFacebookLogin>();
    protobuf::Str& linked = game.player.coreInfo->linkedFacebookId;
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
    if (linked.empty() && !isTaken) {
        response->reward = game.config.root->newPlayerConfig->rewardForFacebookLogin;
        game.player.stats.Ensure().fbClaimed = true;
        game.Owe(response->reward);
    }
    return response;
}
OFFLINE_ANSWER(AttachFacebook, AttachAccount)

std::string AnswerPoll(std::string_view, OfflineGame&) {  // it only brings audits
    return {};
}
OFFLINE_ANSWER(Poll, AnswerPoll)

}  // namespace
