// Players that somebody may know.
#include "model/CurrencyHelper.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/social_requests.h"

static Shared<RespGetFriendSuggestions> AnswerFriendSuggestions(const ReqGetFriendSuggestions&, OfflineGame&) {
    constexpr int kSuggestions = 3;
    Shared<RespGetFriendSuggestions> response = protobuf::Make<RespGetFriendSuggestions>();
    for (int i = 0; i < kSuggestions; ++i) response->players.Add(CreateRandomPlayerInfo(0, true));
    return response;
}
OFFLINE_ANSWER(GetFriendSuggestions, AnswerFriendSuggestions)
