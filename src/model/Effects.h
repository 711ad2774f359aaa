// What the player's own actions change in the record, besides the balances. Each effect is written once: the game acts
// by it (net/Enact.h), and the server does the same to its copy when it hears of the action.
//
// It does all that is in the audit and checks nothing: the game has done that. What an action costs and brings stays
// with the game, too; the server takes over by how much the balances differ.
#pragma once

#include <cstdint>
#include <string_view>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "schema/forward/board_audits.h"
#include "schema/forward/config.h"
#include "schema/forward/currency.h"
#include "schema/forward/event_audits.h"
#include "schema/forward/friends.h"
#include "schema/forward/notifications.h"
#include "schema/forward/player.h"
#include "schema/forward/player_audits.h"
#include "schema/forward/progress_audits.h"
#include "schema/forward/social_audits.h"
#include "schema/forward/tribe.h"
#include "schema/forward/tribe_audits.h"

struct RecordNow {
    PlayerTO& player;
    const GameConfig& config;
    int64_t nowMs;
};

// ---- The player: effects/Player.cpp
void TakeEffect(const SaveSettingsAudit& audit, const RecordNow& record);
void TakeEffect(const SaveLanguageAudit& audit, const RecordNow& record);
void TakeEffect(const SaveCountryCodeAudit& audit, const RecordNow& record);
void TakeEffect(const SavePlayerBasicInfoAudit& audit, const RecordNow& record);
void TakeEffect(const SavePlayerProfileInfoAudit& audit, const RecordNow& record);
void TakeEffect(const SetOneSignalIdAudit& audit, const RecordNow& record);
void TakeEffect(const CompleteTutorialFlagAudit& audit, const RecordNow& record);
void TakeEffect(const CompleteTutorialStageAudit& audit, const RecordNow& record);  // of the first lessons
void TakeEffect(const UpdateTutorialStageAudit& audit, const RecordNow& record);
void TakeEffect(const ActivatePeaceShieldAudit& audit, const RecordNow& record);
void TakeEffect(const PurchaseInGameProductAudit& audit, const RecordNow& record);
void TakeEffect(const ClaimCurrencyRewardAdAudit& audit, const RecordNow& record);
void TakeEffect(const CompleteAchievementAudit& audit, const RecordNow& record);
void TakeEffect(const TradeCardsForChestAudit& audit, const RecordNow& record);
void TakeEffect(const ResetChestCooldownAudit& audit, const RecordNow& record);

// ---- Lands: effects/Lands.cpp
void TakeEffect(const UpgradeLandFeatureAudit& audit, const RecordNow& record);
void TakeEffect(const FixLandFeatureAudit& audit, const RecordNow& record);
void TakeEffect(const SaveLandGridColorsSetAudit& audit, const RecordNow& record);
void TakeEffect(const StartInitialMetaGamesAudit& audit, const RecordNow& record);

// ---- Timed events: effects/Events.cpp
void TakeEffect(const ClaimMetaGameRewardsAudit& audit, const RecordNow& record);
void TakeEffect(const ClaimTravelPassMetaRewardsAudit& audit, const RecordNow& record);
void TakeEffect(const ClaimLottoMetaRewardsAudit& audit, const RecordNow& record);
void TakeEffect(const BuildSpecialLandMetaFeatureAudit& audit, const RecordNow& record);
void TakeEffect(const StartPickMetaAudit& audit, const RecordNow& record);
void TakeEffect(const ContinuePickMetaAudit& audit, const RecordNow& record);
void TakeEffect(const CollectPickMetaRewardsAudit& audit, const RecordNow& record);
void TakeEffect(const ContinueEasterBunnyMetaAudit& audit, const RecordNow& record);
void TakeEffect(const CollectEasterBunnyMetaRewardsAudit& audit, const RecordNow& record);
void TakeEffect(const StartDealOrNoDealMetaAudit& audit, const RecordNow& record);
void TakeEffect(const PlayPickShufflePacketMetaGameAudit& audit, const RecordNow& record);
void TakeEffect(const MetaGameTokenRequestAudit& audit, const RecordNow& record);
void TakeEffect(const AcceptMetaGameTokenRequestAudit& audit, const RecordNow& record);
int32_t CountHug(const RecordNow& record);  // when a hug is accepted or returned; gives the count before

// ---- Friends, messages, gifts, mail: effects/Social.cpp
void TakeEffect(const RemoveFriendAudit& audit, const RecordNow& record);
void TakeEffect(const UseRevengeWarrantAudit& audit, const RecordNow& record);
void TakeEffect(const ProcessFriendMessageAudit& audit, const RecordNow& record);  // the prizes for invitations
void TakeEffect(const FinishInviteAudit& audit, const RecordNow& record);
void TakeEffect(const SendSocialGiftToFriendAudit& audit, const RecordNow& record);
void TakeEffect(const SendMessageAudit& audit, const RecordNow& record);
void TakeEffect(const ReadMessageAudit& audit, const RecordNow& record);
void TakeEffect(const ReadMailboxMailAudit& audit, const RecordNow& record);
void TakeEffect(const ClaimMailboxRewardAudit& audit, const RecordNow& record);
// Effects of what others have sent. The server still knows it when the client tells that it has been taken in.
void AddFriend(PlayerTO& player, std::string_view playerId);
bool CountLinkInvitation(PlayerTO& player, const FriendMessageNotificationTO& accepted);  // false: counted already
void CountInvitedFriend(PlayerTO& player, const FriendMessageNotificationTO& joined);
void CountGift(const CurrencyList& claimed, const RecordNow& record);
SocialChatTO& ReceiveChatLine(PlayerTO& player, const FriendMessageNotificationTO& message);

// ---- Tribes: effects/Tribes.cpp
void TakeEffect(const TribeApplyAudit& audit, const RecordNow& record);
void TakeEffect(const TribeLeaveAudit& audit, const RecordNow& record);
void TakeEffect(const TribeInfoUpdateAudit& audit, const RecordNow& record);
void TakeEffect(const TribeAcceptAudit& audit, const RecordNow& record);
void TakeEffect(const TribeRejectAudit& audit, const RecordNow& record);
void TakeEffect(const TribeRemoveMemberAudit& audit, const RecordNow& record);
void TakeEffect(const TribePromoteMemberAudit& audit, const RecordNow& record);
void TakeEffect(const TribeDemoteMemberAudit& audit, const RecordNow& record);
void TakeEffect(const TribeCheckInAudit& audit, const RecordNow& record);
void TakeEffect(const TribeClaimWishTreeRewardAudit& audit, const RecordNow& record);
void TakeEffect(const TribeReplyMessageAudit& audit, const RecordNow& record);
void KeepTalk(const TribeChatTO& said, PlayerTO& player);  // in the chat of the player's own tribe
void NoteVisit(const protobuf::Str& playerId, int64_t timeMs, PlayerTO& player);  // of a member of that tribe

// ---- The merge board, the backpack, quests: effects/Board.cpp. The board itself takes away what is used up.
void TakeEffect(const UseItemAudit& audit, const RecordNow& record);
void TakeEffect(const SellItemAudit& audit, const RecordNow& record);
void TakeEffect(const StartMergeItemCooldownAudit& audit, const RecordNow& record);
void TakeEffect(const RemoveMergeItemCooldownAudit& audit, const RecordNow& record);
void TakeEffect(const ResetGeneratorCooldownAudit& audit, const RecordNow& record);
void TakeEffect(const BubblePayToBreakAudit& audit, const RecordNow& record);
void TakeEffect(const BubbleExpireToTransformAudit& audit, const RecordNow& record);
void TakeEffect(const PurchaseInventorySlotAudit& audit, const RecordNow& record);
void TakeEffect(const CompleteQuestAudit& audit, const RecordNow& record);

// ---- Pets: effects/Pets.cpp
void TakeEffect(const SetActivePetsAudit& audit, const RecordNow& record);
void TakeEffect(const UseManaPotionAudit& audit, const RecordNow& record);
void TakeEffect(const UseXpPotionAudit& audit, const RecordNow& record);
void TakeEffect(const LevelUpPetAudit& audit, const RecordNow& record);
// The pet helps once: that costs mana, and it learns from it. False: it is not active, or too tired.
bool LetPetHelp(std::string_view petId, const RecordNow& record);
