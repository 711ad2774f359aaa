// The numbers under which the server knows the commands, and the messages that go with them.
#include <gtest/gtest.h>

#include "events/EventGameCommands.h"
#include "events/minigames/MiniGameCommands.h"
#include "game/cards/CardCommands.h"
#include "game/combat/CombatCommands.h"
#include "game/quests/QuestCommands.h"
#include "game/slot/SlotCommands.h"
#include "game/slot/WheelCommands.h"
#include "model/BoardCommands.h"
#include "model/EventCommands.h"
#include "model/PlayerCommands.h"
#include "net/Commands.h"
#include "shop/ShopCommands.h"
#include "social/SocialCommands.h"
#include "start/LoginCommands.h"
#include "tribes/TribeCommands.h"

namespace {

struct Row {
    int type;
    const char* message;
    std::unique_ptr<BackEndServiceCommand> command;
    std::string request, response;
};

template <class Command>
Row Of(int type, const char* message) {
    using Response = std::remove_reference_t<decltype(*Command().response)>;
    return {type, message, std::make_unique<Command>(), Command().request.GetClass().name, Response::Info.name};
}

}  // namespace

TEST(Commands, HaveTheirNumberAndMessages) {
    const Row rows[] = {
        Of<SyncCommand>(2, "Sync"),
        Of<GetLatestConfigCommand>(4, "GetLatestConfig"),
        Of<OpenChestCommand>(5, "OpenChest"),
        Of<MoveLandCommand>(6, "MoveLand"),
        Of<SpinnerCommand>(7, "SpinWheel"),
        Of<AttackPlayerCommand>(8, "AttackPlayer"),
        Of<GetPlayerLandCommand>(9, "GetPlayerLand"),
        Of<RaidCommand>(10, "RaidPlayer"),
        Of<GetLeaderboardCommand>(11, "GetLeaderboard"),
        Of<GetFriendsInfoCommand>(12, "GetFriendsInfo"),
        Of<ProcessInAppPurchaseCommand>(13, "ProcessInAppPurchase"),
        Of<PurchaseInGameLadderBundleCommand>(14, "PurchaseInGameLadderBundle"),
        Of<TradeInWildCardCommand>(15, "TradeInWildCard"),
        Of<PlayScratchCardCommand>(16, "PlayScratchCard"),
        Of<CallBingoCommand>(17, "CallBingo"),
        Of<GetProfilesCommand>(18, "GetProfiles"),
        Of<GetFriendSuggestionsCommand>(19, "GetFriendSuggestions"),
        Of<PlayPickMetaCommand>(20, "PlayPickMeta"),
        Of<GetMetaProgressCommand>(21, "GetMetaProgress"),
        Of<ClaimCouponCommand>(22, "ClaimCoupon"),
        Of<GetQuestsCommand>(23, "GetQuests"),
        Of<GetGeneratorCache>(24, "GetGeneratorCache"),
        Of<GetMergeItemGenerationCacheCommand>(25, "GetMergeItemGenerationCache"),
        Of<GetGainAdsCurrencySuccessesCacheCommand>(26, "GetGainAdsCurrencySuccessesCache"),
        Of<FreeEnergiesSyncCommand>(27, "FreeEnergiesSync"),
        Of<GetMetaInfosCommand>(28, "GetMetaInfos"),
        Of<ClaimFacebookRewardCommand>(29, "ClaimFacebookReward"),
        Of<RedeemMiniGameTicketCommand>(30, "RedeemMiniGameTicket"),
        Of<PlayMiniGameCommand>(31, "PlayMiniGame"),
        Of<ClaimMiniGameReward>(32, "ClaimMiniGameReward"),
        Of<PackRewardItemsToCrateCommand>(33, "PackRewardItemsToCrate"),
        Of<ProcessSocialGiftCardCommand>(34, "ProcessSocialGiftCard"),
        Of<CreateTribeCommand>(35, "CreateTribe"),
        Of<GetOrSearchTribesCommand>(36, "GetOrSearchTribes"),
        Of<GetTribeUpdateCommand>(37, "GetTribeUpdate"),
        Of<ProcessTribeDonateCardMessageCommand>(38, "ProcessTribeDonateCardMessage"),
        Of<TribeSendChatMessageCommand>(39, "TribeSendChatMessage"),
        Of<JoinTribeCommand>(40, "JoinTribe"),
        Of<SpinCommand>(41, "Spin"),
        Of<ClaimFirstTimeEmptyEnergyCommand>(42, "ClaimFirstTimeEmptyEnergyReward"),
        Of<PlayPlatformMetaGameCommand>(43, "PlayPlatformMetaGame"),
        Of<StartPickShufflePacketMetaGameCommand>(44, "StartPickShufflePacketMetaGame"),
        Of<StartEasterBunnyMetaGameCommand>(45, "StartEasterBunnyMeta"),
        Of<PlayEasterBunnyMetaGameCommand>(46, "PlayEasterBunnyMeta"),
        Of<PickBoxDealOrNoDealMetaGameCommand>(47, "PickBoxDealOrNoDealMeta"),
        Of<AcceptOfferDealOrNoDealMetaGameCommand>(48, "AcceptOfferDealOrNoDealMeta"),
        Of<CheckBoxValueDealOrNoDealMetaGameCommand>(49, "CheckBoxValueDealOrNoDealMeta"),
        Of<LoginCommand>(200, "Login"),
        Of<AttachFacebookCommand>(201, "AttachFacebookLogin"),
    };
    for (const Row& row : rows) {
        EXPECT_EQ(static_cast<int>(row.command->RpcType()), row.type) << row.message;
        EXPECT_EQ(row.request, std::string("Req") + row.message);
        EXPECT_EQ(row.response, std::string("Resp") + row.message);
        EXPECT_EQ(row.command->ServiceName(), std::string(row.type == 200 ? "identityservice" : "gameservice"));
    }
}
