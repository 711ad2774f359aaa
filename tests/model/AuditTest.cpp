// The numbers under which the server knows the audits.
#include <gtest/gtest.h>

#include "analytics/SurveyAudits.h"
#include "game/cards/CardAudits.h"
#include "game/combat/CombatAudits.h"
#include "game/quests/QuestAudits.h"
#include "model/BoardAudits.h"
#include "model/EventAudits.h"
#include "model/LandAudits.h"
#include "model/PetAudits.h"
#include "model/PlayerAudits.h"
#include "model/TribeAudits.h"
#include "social/SocialAudits.h"

namespace {

struct Row {
    int type;
    const char* message;
    std::unique_ptr<IAuditChange> change;
};

template <class Change>
Row Of(int type, const char* message) {
    return {type, message, std::make_unique<Change>()};
}

}  // namespace

TEST(Audits, HaveTheirNumberAndMessage) {
    const Row rows[] = {
        Of<SaveSettingsAuditChange>(1, "SaveSettingsAudit"),
        Of<UpgradeLandFeatureAuditChange>(2, "UpgradeLandFeatureAudit"),
        Of<ClaimCurrencyRewardAdAuditChange>(4, "ClaimCurrencyRewardAdAudit"),
        Of<ProcessAttackAuditChange>(5, "ProcessAttackAudit"),
        Of<ProcessRaidAuditChange>(6, "ProcessRaidAudit"),
        Of<CompleteAchievementAuditChange>(7, "CompleteAchievementAudit"),
        Of<FixLandFeatureAuditChange>(8, "FixLandFeatureAudit"),
        Of<SavePlayerBasicInfoAuditChange>(9, "SavePlayerBasicInfoAudit"),
        Of<SendCardToFriendAuditChange>(10, "SendCardToFriendAudit"),
        Of<ProcessGiftCardAuditChange>(11, "ProcessGiftCardAudit"),
        Of<ClaimMetaGameRewardsAuditChange>(12, "ClaimMetaGameRewardsAudit"),
        Of<CompleteTutorialStageAuditChange>(13, "CompleteTutorialStageAudit"),
        Of<UpdateTutorialStageAuditChange>(13, "UpdateTutorialStageAudit"),
        Of<SetOneSignalIdAuditChange>(14, "SetOneSignalIdAudit"),
        Of<SetPlayerUaDataAuditChange>(15, "SetPlayerUaDataAudit"),
        Of<AcceptInviteAuditChange>(16, "AcceptInviteAudit"),
        Of<ProcessFriendMessageAuditChange>(17, "ProcessFriendMessageAudit"),
        Of<CompleteTutorialFlagAuditChange>(18, "CompleteTutorialFlagAudit"),
        Of<SavePlayerProfileInfoAuditChange>(19, "SavePlayerProfileInfoAudit"),
        Of<ProcessTournamentRewardsAuditChange>(20, "ProcessTournamentRewardsAudit"),
        Of<StartInitialMetaGamesAuditChange>(21, "StartInitialMetaGamesAudit"),
        Of<SaveLanguageAuditChange>(23, "SaveLanguageAudit"),
        Of<SendInvitesAuditChange>(24, "SendInvitesAudit"),
        Of<TradeCardsForChestAuditChange>(25, "TradeCardsForChestAudit"),
        Of<ResetChestCooldownAuditChange>(26, "ResetChestCooldownAudit"),
        Of<SaveCountryCodeAuditChange>(27, "SaveCountryCodeAudit"),
        Of<SetActivePetsAuditChange>(28, "SetActivePetsAudit"),
        Of<UseManaPotionAuditChange>(29, "UseManaPotionAudit"),
        Of<UseXpPotionAuditChange>(30, "UseXpPotionAudit"),
        Of<LevelUpPetAuditChange>(31, "LevelUpPetAudit"),
        Of<SendMessageAuditChange>(32, "SendMessageAudit"),
        Of<PurchaseInGameProductAuditChange>(33, "PurchaseInGameProductAudit"),
        Of<StartPickMetaAuditChange>(34, "StartPickMetaAudit"),
        Of<CollectPickMetaRewardsAuditChange>(35, "CollectPickMetaRewardsAudit"),
        Of<ContinuePickMetaAuditChange>(36, "ContinuePickMetaAudit"),
        Of<MetaGameTokenRequestAuditChange>(37, "MetaGameTokenRequestAudit"),
        Of<AcceptMetaGameTokenRequestAuditChange>(38, "AcceptMetaGameTokenRequestAudit"),
        Of<RemoveFriendAuditChange>(39, "RemoveFriendAudit"),
        Of<ActivatePeaceShieldAuditChange>(40, "ActivatePeaceShieldAudit"),
        Of<ClaimTravelPassMetaRewardsAuditChange>(41, "ClaimTravelPassMetaRewardsAudit"),
        Of<CompleteQuestAuditChange>(43, "CompleteQuestAudit"),
        Of<UseItemAuditChange>(44, "UseItemAudit"),
        Of<GenerateMergeItemsAuditChange>(45, "GenerateMergeItemsAudit"),
        Of<SellItemAuditChange>(46, "SellItemAudit"),
        Of<MoveOrGenerateMergeItemsAuditChange>(47, "MoveOrGenerateMergeItemsAudit"),
        Of<CompleteSurveyAuditChange>(48, "CompleteSurveyAudit"),
        Of<StartMergeItemCooldownAuditChange>(49, "StartMergeItemCooldownAudit"),
        Of<RemoveMergeItemCooldownAuditChange>(50, "RemoveMergeItemCooldownAudit"),
        Of<SendSocialGiftToFriendAuditChange>(51, "SendSocialGiftToFriendAudit"),
        Of<ProcessSocialGiftAuditChange>(52, "ProcessSocialGiftAudit"),
        Of<TribeApplyAuditChange>(53, "TribeApplyAudit"),
        Of<TribeAcceptAuditChange>(54, "TribeAcceptAudit"),
        Of<TribeRejectAuditChange>(55, "TribeRejectAudit"),
        Of<TribeLeaveAuditChange>(57, "TribeLeaveAudit"),
        Of<TribeRemoveMemberAuditChange>(58, "TribeRemoveMemberAudit"),
        Of<TribeRecruitMemberAuditChange>(59, "TribeRecruitMemberAudit"),
        Of<TribeCheckInAuditChange>(60, "TribeCheckInAudit"),
        Of<TribeClaimWishTreeRewardAuditChange>(61, "TribeClaimWishTreeRewardAudit"),
        Of<TribeReplyMessageAuditChange>(62, "TribeReplyMessageAudit"),
        Of<TribeProcessReplyMessageAuditChange>(63, "TribeProcessReplyMessageAudit"),
        Of<TribeInfoUpdateAuditChange>(64, "TribeInfoUpdateAudit"),
        Of<TribePromoteMemberAuditChange>(65, "TribePromoteMemberAudit"),
        Of<TribeDemoteMemberAuditChange>(66, "TribeDemoteMemberAudit"),
        Of<ClaimLottoMetaRewardsAuditChange>(67, "ClaimLottoMetaRewardsAudit"),
        Of<UseRevengeWarrantAuditChange>(68, "UseRevengeWarrantAudit"),
        Of<ResetGeneratorCooldownAuditChange>(69, "ResetGeneratorCooldownAudit"),
        Of<ReceiveMessageAuditChange>(70, "ReceiveMessageAudit"),
        Of<ReadMessageAuditChange>(71, "ReadMessageAudit"),
        Of<ReadMailboxMailAuditChange>(72, "ReadMailboxMailAudit"),
        Of<ClaimMailboxRewardAuditChange>(73, "ClaimMailboxRewardAudit"),
        Of<BubblePayToBreakAuditChange>(74, "BubblePayToBreakAudit"),
        Of<BubbleExpireToTransformAuditChange>(75, "BubbleExpireToTransformAudit"),
        Of<PurchaseInventorySlotAuditChange>(76, "PurchaseInventorySlotAudit"),
        Of<BuildSpecialLandMetaFeatureAuditChange>(77, "BuildSpecialLandMetaFeatureAudit"),
        Of<PlayPickShufflePacketMetaGameAuditChange>(78, "PlayPickShufflePacketMetaGameAudit"),
        Of<SaveLandGridColorsSetAuditChange>(79, "SaveLandGridColorsSetAudit"),
        Of<CollectEasterBunnyMetaRewardsAuditChange>(80, "CollectEasterBunnyMetaRewardsAudit"),
        Of<ContinueEasterBunnyMetaAuditChange>(81, "ContinueEasterBunnyMetaAudit"),
        Of<StartDealOrNoDealAuditChange>(82, "StartDealOrNoDealMetaAudit"),
        Of<FinishInviteAuditChange>(83, "FinishInviteAudit"),
    };
    for (const Row& row : rows) {
        EXPECT_EQ(static_cast<int>(row.change->AuditType()), row.type) << row.message;
        EXPECT_STREQ(row.change->GetRequestBody()->GetClass().name, row.message);
    }
}
