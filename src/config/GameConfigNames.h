// The game's fixed names of files, keys, templates and sprites that no two parts of the code share. Nothing includes
// it: look here before you invent a name. Code that is alone with one writes it out, and what several parts share moves
// to GameConfigConstants.h.
#pragma once

#include "config/GameConfigConstants.h"
#include "engine/core/Milliseconds.h"

namespace GameConfigConstants {

using ::SecondMS, ::MinuteMS, ::HourMS, ::DayMS;

// Files in the device folder
constexpr const char* PlayerDataCache = "PlayerData.bytes";
constexpr const char* LocalMockPlayerDataCache = "mockplayer.bytes";
constexpr const char* LocalStatDataCache = "localStat.bytes";
constexpr const char* LocalNotificationPath = "notification.bytes";
constexpr const char* LocalExitGameTimePath = "exitTime.bytes";
constexpr const char* LocalStatPath = "localStat.bytes";
constexpr const char* LocalBundleInfoFilePath = "localBundleInfo.bytes";
constexpr const char* LocalPlayerDataFilePath = "localPlayerData.bytes";

// Under these names the player's record keeps what the tutorial has shown
constexpr const char* PlayerNameChangeTutorialFlag = "PlayerNameChange";
constexpr const char* UsedShieldGeneratorTutorialFlag = "UsedShieldGenerator";
constexpr const char* UnlockWheelTutorialFlag = "UnlockWheel";
constexpr const char* UnlockLeaderboardTutorialFlag = "UnlockLeaderboard";
constexpr const char* UnlockFriendsTutorialFlag = "UnlockFriends";
constexpr const char* InviteFriendsTutorialFlag = "InviteFriends";
constexpr const char* UnlockTribesTutorialFlag = "UnlockTribes";
constexpr const char* UnlockGiftingTutorialFlag = "UnlockGifting";
constexpr const char* UnlockPetsTutorialFlag = "UnlockPets";
constexpr const char* UnlockCollectionsTutorialFlag = "UnlockCollections";
constexpr const char* UnlockSlotMachineTutorialFlag = "UnlockSlotMachineTutorialFlag";
constexpr const char* FreeSpinTicketTutorialFlag = "FreeSpinTicketTutorial";
constexpr const char* AttackQuestTutorialFlag = "AttackQuestFlag";
constexpr const char* ShieldQuestTutorialFlag = "ShieldQuestFlag";
constexpr const char* RaidQuestTutorialFlag = "RaidQuestFlag";
constexpr const char* FilledMergeGridTutorialFlag = "FilledMergeGrid";
constexpr const char* SkipTutorialFlag = "SkipTutorial";
constexpr const char* SlotItemTutorialFlag = "SlotItemTutorial";
constexpr const char* SlotItem2TutorialFlag = "SlotItem2Tutorial";
constexpr const char* CrateTutorialFlag = "CrateTutorial";
constexpr const char* InventoryTutorialFlag = "InventoryTutorialFlag";
constexpr const char* SkippedTutorialFlag = "SkippedTutorialFlag";
constexpr const char* Build1TutorialFlag = "Build1";
constexpr const char* SlotIntroductionTutorialFlag = "SlotIntroduction";
constexpr const char* AutoSpinUnlockedTutorialFlag = "AutoSpinUnlocked";
constexpr const char* BetMultiplierTutorialFlag = "BetMultiplierUnlocked";
constexpr const char* UsedAllSpinsTutorialFlag = "UsedAllSpins";

// Other keys
constexpr const char* MetaGameLandNumberOnStartId = "MetaGameLandNumberOnStart";
constexpr const char* ProgressiveAmount = "Progressive";
constexpr const char* WatchedContinueAd = "WatchedContinueAd";
constexpr const char* LastSpinResult = "lastSpinResult";
constexpr const char* LandGridColorSetABTest = "gridColors";
constexpr const char* NotificationPrefix = "tallowbayNotification_";
constexpr const char* DeepLinkCampaignParameterKey = "campaign";
constexpr const char* DeepLinkActionParameterKey = "action";
constexpr const char* DeepLinkCardSetIdParameterKey = "cardSetId";
constexpr const char* DeepLinkCardIdParameterKey = "cardId";
constexpr const char* DeepLinkUaSourceParameterKey = "uasource";

// Currencies
constexpr const char* PeaceShieldSilverCurrencyID = "PeaceShieldSilver";
constexpr const char* LuckySpinFreeTicketCurrencyID = "LuckySpinFreeTicket";
constexpr const char* LuckySpinGoldTicketCurrencyID = "LuckySpinGoldTicket";
constexpr const char* RevengeWarrantCurrencyID = "RevengeWarrant";

// Texts and limits
constexpr const char* DateFormat = "dd/MM/yyyy HH:mm:ss";
constexpr const char* DefaultPriceFormat = "${0}.{1}";
constexpr const char* MultiplierFormat = "x{0}";
constexpr int MaxRank = 10000;
constexpr const char* RankAboveMax = "10k+";
constexpr int PlayerNameMaxLength = 8;
constexpr float MBBytes = 1000000.0f;

// Ids under which dialogs and popups are found
constexpr const char* PopupDialogID = "PopupDialog";
constexpr const char* LoginDialogID = "LoginDialog";
constexpr const char* MainDialogID = "MainDialog";
constexpr const char* ExplorationMapDialogID = "ExplorationMapDialog";
constexpr const char* PlayerLandDialogID = "PlayerLandDialog";
constexpr const char* LoadingDialogID = "LoadingDialog";
constexpr const char* TutorialDialogID = "TutorialDialogID";
constexpr const char* AttackDialogID = "AttackDialog";
constexpr const char* RaidDialogID = "RaidDialog";
constexpr const char* BuildPopupID = "BuildPopup";
constexpr const char* FixOfferPopupID = "FixOfferPopup";
constexpr const char* FriendsPopupID = "FriendsPopup";
constexpr const char* LeaderBoardPopupID = "LeaderBoardDialog";
constexpr const char* ScratchCardGameDialogID = "ScratchCardGameDialog";
constexpr const char* FacebookNotificationRewardDialogId = "FacebookNotificationRewardDialog";
constexpr const char* CollectionDialogID = "CollectionDialog";
constexpr const char* CardsForChestsPopupID = "CardsForChestsPopup";
constexpr const char* DailyRewardDialogID = "DailyRewardDialog";
constexpr const char* RewardDialogID = "RewardDialog";
constexpr const char* MetaGameRewardDialogID = "MetaGameRewardDialog";
constexpr const char* ConvertedShieldDialogID = "ConvertedShieldDialog";
constexpr const char* ScreenTransitionDialogID = "ScreenTransitionDialog";
constexpr const char* MysteryBoxDialogID = "MysteryBoxDialog";
constexpr const char* TournamentRewardDialogID = "TournamentRewardsDialog";
constexpr const char* PickOrBankCollectDialogID = "PickOrBankCollectDialog";
constexpr const char* PickOrBankLoseDialogID = "PickOrBankLoseDialog";
constexpr const char* PetSelectionDialogID = "PetSelectionDialog";
constexpr const char* SocialGiftsPopupID = "SocialGiftsPopup";
constexpr const char* LadderMetaGameDialogID = "LadderMetaGameDialog";
constexpr const char* NewsPopupID = "NewsPopup";
constexpr const char* SlotMachineGameDialogID = "SlotMachine";
constexpr const char* TutorialTipsPopupID = "TutorialTipsPopup";
constexpr const char* OutOfEnergyGiftPopupID = "OutOfEnergyGiftPopup";
constexpr const char* JigsawGameDialogID = "JigsawGameDialog";
constexpr const char* BackpackInventoryPopupID = "BackpackInventoryPopup";

// Templates; those that end with a separator, "_" or the name of a family take a name after them
constexpr const char* LoginUI = "UI/LoginDialog";
constexpr const char* MainDialogPath = "UI/MainDialog";
constexpr const char* LoadingDialog = "UI/LoadingDialog";
constexpr const char* ConfirmationPopupPath = "UI/ConfirmationPopup";
constexpr const char* RewardDialogPath = "UI/RewardDialogs/RewardDialog";
constexpr const char* MetaGameDialogPath = "UI/MetaGame/";
constexpr const char* BundlePopupPath = "UI/Shop/";
constexpr const char* DefaultBundlePopupName = "BundlePopup";
constexpr const char* MergeBoardBackgroundPath = "UI/MergeBoardBackgrounds/";
constexpr const char* PlatformGameDialogPathStem = "PlatformGame/PlatformGameDialog_";
constexpr const char* StandardIdleMetaGameDialogPathPrefix = "UI/MetaGame/StandardIdleMetaGameDialog";
constexpr const char* PetSelectionDialogPath = "UI/Pets/PetSelectionDialog";
constexpr const char* PetInfoPopupPath = "UI/Pets/PetInfoPopup";
constexpr const char* PetProfilePopupPath = "UI/Pets/PetProfilePopup";
constexpr const char* LockedPetProfilePopupPath = "UI/Pets/LockedPetProfilePopup";
constexpr const char* PetFeatureLockedDialogPath = "UI/FeatureUnlockedDialogs/PetFeatureLockedDialog";
constexpr const char* MergeTutorialDialogPath = "Tutorial/MergeTutorialDialog";
constexpr const char* NewPetMessageDialogPath = "UI/FeatureUnlockedDialogs/NewPetMessageDialog";
constexpr const char* GenericMetaGameRewardDialogPath = "UI/GenericMetaGameRewardDialog";
constexpr const char* AttackRaidCrateTransitionDialogPath = "UI/AttackingPlayers/AttackRaidCrateTransitionDialog";
constexpr const char* MiniGameListDialogPath = "UI/MiniGamesList/MiniGameListDialog";
constexpr const char* MergeGridColorSetUnlockedDialogPath = "UI/FeatureUnlockedDialogs/GridColorSetUnlockedDialog";
constexpr const char* SlotItemTutorialPopupPath = "Tutorial/SlotItemTutorialPopup";
constexpr const char* AnimatedQuestCharacterPath = "QuestGivers/";
constexpr const char* PeaceShieldPurchasePopupPath = "UI/Shop/PeaceShieldPurchasePopup";
constexpr const char* MergeItemInfoPopupPath = "UI/MergeItemInfoPopup";
constexpr const char* BackpackInventoryPopupPath = "UI/InventoryBackpack/BackpackInventoryPopup";
constexpr const char* BackpackPopupDialogPath = "UI/InventoryBackpack/PopUpDialog_Backpack";
constexpr const char* LandPrefabPath = "Lands/";
constexpr const char* LandFeaturePath = "Lands/LandFeature";
constexpr const char* LandItemUI = "Lands/LandItems/";
constexpr const char* LandItemPath = "Lands/LandItems/LandItem";
constexpr const char* CompleteLandItemPath = "Lands/CompleteLandObjects/";
constexpr const char* LandFeaturePrefabPath = "Lands/LandFeaturePrefabs/";
constexpr const char* StarTrailPrefabPath = "UI/Stars/StarTrailUI";
constexpr const char* StarTrailBuildPrefabPath = "UI/Stars/StarTrailBuild";
constexpr const char* MegaBetsBetElementPath = "UI/MetaGame/SlotMachine/MegaBetsBetElement";
constexpr const char* ScratchcardWinningNumberPrefabPath = "UI/MetaGame/ScratchCardWinningNumber";
constexpr const char* ScratchcardScratchablePrefabPath = "UI/MetaGame/ScratchCardScratchable";
constexpr const char* TextFormatAssetPath = "TextFormatSettings";
constexpr const char* CardsForChestsTradeOptionPrefabPath = "UI/Card/CardsForChestsTradeOption";
constexpr const char* PetInfoItemPath = "UI/Pets/PetInfoItem";
constexpr const char* Pet3DRigPath = "Pet3DRigs/";
constexpr const char* PetPrefabPath = "PetPrefabs/";
constexpr const char* SpecialIconAnimatorPath = "UI/AnimatedIcons/SpecialIconAnimator";
constexpr const char* AnimatedShieldIconPath = "UI/AnimatedIcons/Shield";
constexpr const char* AnimatedAdPoolTokenPath = "UI/AnimatedIcons/AdPoolToken";
constexpr const char* AnimatedMergeItemIconPrefab = "UI/AnimatedMergeItemIcon";
constexpr const char* RemoveCooldownAnimatedMergeItemIcon = "UI/RemoveCooldownAnimatedMergeItemIcon";
constexpr const char* TokenDispenserTournamentPrefabPath = "TokenDispensers/TournamentTokenDispenser_Tournament";
constexpr const char* ConvertedShieldDialogPath = "UI/RewardDialogs/ConvertedShieldDialog";
constexpr const char* TutorialMessageBubblePath = "Tutorial/TutorialMessageBubble";
constexpr const char* DefaultTextMessageBubblePath = "Tutorial/DefaultTextMessageBubble";
constexpr const char* TutorialUIDialogPath = "Tutorial/TutorialUIDialog";
constexpr const char* CharacterConversationDialogPath = "UI/CharacterConversationDialog/CharacterConversationDialog";
constexpr const char* DealOrNoDealConversationDialogPath =
    "UI/CharacterConversationDialog/DealOrNoDealConversationDialog";
constexpr const char* SurveyDialogPath = "UI/SurveyDialog";
constexpr const char* MysteryBoxDialogPath = "UI/MysteryBox/MysteryBoxDialog";
constexpr const char* HugsInfoPopupPath = "UI/MetaGame/HugsInfoPopup";
constexpr const char* SkipTutorialPopupPath = "Tutorial/SkipTutorialPopup";
constexpr const char* WarrantPopupPath = "UI/AttackingPlayers/WarrantPopup";
constexpr const char* MultiPurchasePopupPath = "UI/Shop/MultiPurchasePopup";
constexpr const char* SlotMachineTipsPopupPath = "UI/MetaGame/SlotMachine/SlotMachineTips";
constexpr const char* SlotMachineDialogPath = "UI/MetaGame/SlotMachine/SlotMachineDialog";
constexpr const char* SlotAutoSpinUnlockPopupPath = "UI/MetaGame/SlotMachine/AutoSpinPopup";
constexpr const char* SlotBetMultiplierUnlockPopupPath = "UI/MetaGame/SlotMachine/BetMultiplierPopup";
constexpr const char* TournamentRewardDialogPath = "UI/MetaGame/TournamentRewardsDialog";
constexpr const char* OutOfEnergyGiftPopupPath = "UI/OutOfEnergyGiftPopup";
constexpr const char* PeaceShieldUnlockedDialogPath = "UI/PeaceShield/PeaceShieldUnlockedDialog";
constexpr const char* PetFeatureUnlockedDialogPath = "UI/FeatureUnlockedDialogs/PetsUnlockedTutorialDialog";
constexpr const char* WheelUnlockedDialogPath = "UI/FeatureUnlockedDialogs/WheelUnlockedTutorialDialog";
constexpr const char* FriendsUnlockedDialogPath = "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog";
constexpr const char* GuestLoginConfirmationPopup = "UI/Login/GuestLoginConfirmationPopup";
constexpr const char* ChoosePlayerNamePopupPath = "UI/PlayerProfile/ChoosePlayerNamePopup";
constexpr const char* PopupDialogPath = "PopupDialog";
constexpr const char* PopupDialogWideTitlePath = "PopupDialog_WideTitle";
constexpr const char* PopupDialogFacebookPath = "PopupDialog_Facebook";
constexpr const char* PopupDialogWithoutTitlePath = "PopUpDialog_WithoutTitle";
constexpr const char* PopupDialogWithBannerTitlePath = "PopUpDialog_WithBannerTitle";
constexpr const char* PopupDialogBottomPath = "PopUpDialog_Bottom";
constexpr const char* TribePopupDialogPath = "PopUpDialog_Tribe";
constexpr const char* ScreenTransitionDialogPath = "UI/ScreenTransitionDialog";
constexpr const char* ScreenTransitionDelayDialogPath = "UI/ScreenTransitionDelayDialog";
constexpr const char* BuildPopupPath = "UI/BuildPopup";
constexpr const char* FixOfferPopupPath = "UI/FixOfferPopup";
constexpr const char* SettingsPopupPath = "UI/Settings/SettingsPopup";
constexpr const char* LanguageSelectionPopupPath = "UI/Settings/LanguageSelectionPopup";
constexpr const char* WorldMapDialogPath = "UI/MapDialog/WorldMapDialog_1";
constexpr const char* WheelDialogPath = "UI/Wheel/WheelDialog";
constexpr const char* LandCompletedDialogPath = "UI/LandCompletedDialog";
constexpr const char* AttackDialogPath = "UI/AttackingPlayers/AttackDialog";
constexpr const char* AttackFriendsPopupPath = "UI/AttackingPlayers/AttackFriendsPopup";
constexpr const char* AttackRevengePopupPath = "UI/AttackingPlayers/AttackRevengePopup";
constexpr const char* AttackLoadingDialogPathMultiple = "UI/AttackingPlayers/AttackLoadingDialogMultiple";
constexpr const char* AttackLoadingDialogPathSingle = "UI/AttackingPlayers/AttackLoadingDialogSingle";
constexpr const char* RaidLoadingDialogPath = "UI/AttackingPlayers/RaidLoadingDialog";
constexpr const char* RaidDialogPath = "UI/AttackingPlayers/RaidDialog";
constexpr const char* ChestDialogPath = "UI/Chest/ChestDialog";
constexpr const char* CollectionDialogPath = "UI/Card/CollectionDialog";
constexpr const char* CardSetPopupPath = "UI/Card/CardSetPopup";
constexpr const char* CardDisplayDialogPath = "UI/Card/CardDisplayDialog";
constexpr const char* CardSetCompleteDialogPath = "UI/Card/CardSetCompleteDialog";
constexpr const char* ConfirmationWithImagePopupPath = "UI/ConfirmationWithImagePopup";
constexpr const char* ConfirmationWithImageDescriptionPopupPath = "UI/ConfirmationWithImageDescriptionPopup";
constexpr const char* SpecialConfirmationPopupPath = "UI/SpecialConfirmationPopup";
constexpr const char* FacebookConfirmationPopupPath = "UI/FacebookConfirmationPopup";
constexpr const char* NewsPopupPath = "UI/News/NewsPopup";
constexpr const char* NoCoinsPopupPath = "UI/Shop/NoCoinsPopup";
constexpr const char* NoGemsPopupPath = "UI/Shop/NoGemsPopup";
constexpr const char* NewsPromptDialogPath = "UI/News/NewsPromptDialog";
constexpr const char* LeaderBoardPopupPath = "UI/LeaderBoard/LeaderBoardPopup";
constexpr const char* FriendsPopupPath = "UI/Friends/FriendsPopup";
constexpr const char* InviteFriendsPopupPath = "UI/Friends/InviteFriendsPopup";
constexpr const char* FriendChatPopupPath = "UI/Friends/FriendChatPopup";
constexpr const char* PlayerProfilePopupPath = "UI/PlayerProfile/PlayerProfilePopup";
constexpr const char* OtherPlayerProfilePopup = "UI/PlayerProfile/OtherPlayerProfilePopup";
constexpr const char* ChangePlayerNameIconPopupPath = "UI/PlayerProfile/ChangePlayerNameIconPopup";
constexpr const char* ChestInfoPopupPath = "UI/Chest/ChestInfoPopup";
constexpr const char* WildcardPurchasePopupPath = "UI/Shop/WildcardPurchasePopup";
constexpr const char* ChestPurchasePopupPath = "UI/Shop/ChestPurchasePopup";
constexpr const char* AchievementPopupPath = "UI/Achievement/AchievementPopup";
constexpr const char* CratesRemovedPopupPath = "UI/CrateRemovedPopup/CratesRemovedPopup";
constexpr const char* BonusRewardDialogPath = "UI/RewardDialogs/BonusRewardDialog";
constexpr const char* MetaGameRewardDialogPath = "UI/RewardDialogs/MetaGameRewardDialog";
constexpr const char* GeneralPurchaseRewardDialogPath = "UI/RewardDialogs/GeneralPurchaseRewardDialog";
constexpr const char* ScratchcardRewardDialogPath = "UI/RewardDialogs/ScratchcardRewardDialog";
constexpr const char* LunarNewYearGameDialogPath = "UI/MetaGame/LunarNewYear/LunarNewYearMetaGameDialog";
constexpr const char* LunarNewYearTournamentMetaGamePopupPath = "UI/MetaGame/LunarNewYearTournamentMetaGamePopup";
constexpr const char* CandyHuntMetaGameDialogPath = "UI/MetaGame/CandyHuntMetaGameDialog";
constexpr const char* LandFlurryMetaGameDialogPath = "UI/MetaGame/LandFlurryMetaGamePopup";
constexpr const char* MegaBetInfoPopup = "UI/MetaGame/SlotMachine/MegaBetInfoPopup";
constexpr const char* LadderMetaGameDialogPath = "UI/MetaGame/LadderMetaGameDialog";
constexpr const char* GuideMessageBoxPath = "Tutorial/GuideMessageBox";
constexpr const char* FacebookLoginPopupPath = "UI/Login/FacebookLoginPopup";
constexpr const char* FacebookLikePopupPath = "UI/Facebook/FacebookLikePopup";
constexpr const char* InvitePopupPath = "UI/Facebook/InvitePopup";
constexpr const char* CompensationRewardsPopupPath = "UI/CompensationRewardsPopup";
constexpr const char* AdPoolPopupPath = "UI/AdPool/AdPoolPopup";
constexpr const char* AdPoolInfoPopupPath = "UI/AdPool/AdPoolInfoPopup";
constexpr const char* FruitLottoInfoPopupPath = "UI/MetaGame/FruitLotto/FruitLottoInfoPopup";
constexpr const char* LadderInfoPopupPath = "UI/MetaGame/LadderInfoPopup";
constexpr const char* ScratchCardGameDialogPath = "UI/MetaGame/ScratchCardGameDialog";
constexpr const char* ScratchCardInfoPopupPath = "UI/MetaGame/ScratchcardInfoPopup";
constexpr const char* FacebookNotificationRewardDialogPath = "UI/Facebook/FacebookNotificationRewardDialog";
constexpr const char* FriendNotificationRewardDialogPath = "UI/Facebook/FriendNotificationRewardDialog";
constexpr const char* HugsRewardNotificationDialog = "UI/Friends/Hugs/HugRewardNotificationDialog";
constexpr const char* FacebookLoginRewardDialogPath = "UI/Facebook/FacebookLoginRewardDialog";
constexpr const char* FacebookLoginRewardPopupPath = "UI/Facebook/FacebookLoginRewardPopup";
constexpr const char* CardsForChestsPopupPath = "UI/Card/CardsForChestsPopup";
constexpr const char* CardsForChestsSelectionPopupPath = "UI/Card/CardsForChestsSelectionPopup";
constexpr const char* PlayerLandDialogPath = "UI/Friends/PlayerLandDialog";
constexpr const char* BingoGameBoardDialogPath = "UI/MetaGame/BingoGameBoardDialog";
constexpr const char* BingoV2GameBoardDialogPath = "UI/MetaGame/BingoV2GameBoardDialog";
constexpr const char* BingoBallsTipsPopupPath = "UI/MetaGame/BingoBallsTipsPopup";
constexpr const char* PickOrBankMetaGameDialogPath = "UI/MetaGame/PickOrBankMetaGameDialog";
constexpr const char* TournamentMetaGamePopupPath = "UI/MetaGame/TournamentMetaGamePopup";
constexpr const char* PickOrBankMetaGameInfoPopupPath = "UI/MetaGame/PickOrBankInfoPopup";
constexpr const char* PickOrBankLeaveConfirmationPopupPath = "UI/MetaGame/PickOrBankLeaveConfirmationPopup";
constexpr const char* PickOrBank_EggHintPurchasePopupPath = "UI/MetaGame/EggHintPurchasePopup";
constexpr const char* EasterBunnyMetaGameDialogPath = "UI/MetaGame/EasterBunnyMetaGameDialog";
constexpr const char* DealOrNoDealMetaGameInfoPopupPath = "UI/MetaGame/DealOrNoDealInfoPopup";
constexpr const char* DailyLoginRewardDialogPath = "UI/DailyReward/DailyRewardDialog";
constexpr const char* ComingSoonPopupPath = "UI/ComingSoonPopup";
constexpr const char* TravelPassTipsPopupPath = "UI/MetaGame/TravelPassTipsPopup";
constexpr const char* TravelPassPurchasePopupPath = "UI/MetaGame/TravelPassPurchasePopup";
constexpr const char* PrizeWheelTipsPopupPath = "UI/Wheel/PrizeWheelTipsPopup";
constexpr const char* SendCardsPopupPath = "UI/Card/SendCardsPopup";
constexpr const char* TribeAskSelectionPopup = "UI/Card/TribeAskSelectionPopup";
constexpr const char* SocialGiftsPopupPath = "UI/Friends/SocialGiftsPopup";
constexpr const char* TribeDialogPath = "UI/Tribe/TribeDialog";
constexpr const char* TribeNameSuggestionPopupPath = "UI/Tribe/TribeNameSuggestionPopup";
constexpr const char* TribeMemberApprovalPopupPath = "UI/Tribe/TribeMemberApprovalPopup";
constexpr const char* TribeInviteFriendsPopupPath = "UI/Tribe/TribeInviteFriendsPopup";
constexpr const char* IconSelectionPopupPath = "UI/IconSelection/IconSelectionPopup";
constexpr const char* CreateTribePopupPath = "UI/Tribe/CreateTribePopup";
constexpr const char* TribeInfoPopupPath = "UI/Tribe/TribeInfoPopup";
constexpr const char* ReceivedCardDialogPath = "UI/Card/ReceivedCardDialog";
constexpr const char* CardInfoPopupPath = "UI/Card/CardInfoPopup";
constexpr const char* TribeLeaderboardPopupPath = "UI/Tribe/TribeLeaderboardPopup";
constexpr const char* TribeMemberLeaderboardPopupPath = "UI/Tribe/TribeMemberLeaderboardPopup";
constexpr const char* TribeTipsPopupPath = "UI/Tribe/TribeTipsPopup";
constexpr const char* TribeUserContributionPopupPath = "UI/Tribe/TribeUserContributionPopup";
constexpr const char* ExplorationMapDialogPath = "UI/ExplorationMap/ExplorationMap";
constexpr const char* TutorialPointerPath = "Tutorial/TutorialPointer";
constexpr const char* ForceClickTutorialPointerPath = "Tutorial/ForceClickTutorialPointer";
constexpr const char* TutorialSquareHighlightPath = "Tutorial/SquareHighlight";
constexpr const char* TutorialCircularHighlightPath = "Tutorial/CircularHighlight";

// Sprite sheets
constexpr const char* CommonUISheetName = "CommonUI";
constexpr const char* NewsIconSheetName = "CommonUI";
constexpr const char* TrophyIconSheetName = "CommonUI";
constexpr const char* CardSetSheetName = "CardSets";
constexpr const char* PlayerProfileSheetName = "PlayerProfile";
constexpr const char* FruitLottoBoxSheetName = "MetaGame7";

// Sprites
constexpr const char* DefaultCharacterSpriteName = "quest_builder";
constexpr const char* DefaultFacebookIconName = "AvatarEmpty";
constexpr const char* DealOrNoDealHost = "dealOrNoDeal_host";
constexpr const char* DealOrNoDealBanker = "dealOrNoDeal_banker";
constexpr const char* NewsAttackIcon = "news_attack";
constexpr const char* NewsDefendIcon = "news_defended";
constexpr const char* NewsRaidIcon = "news_steal";
constexpr const char* NewsJoinIcon = "news_friend_join";
constexpr const char* NewsLeaderboardIcon = "news_leaderboard";
constexpr const char* NewsSocialGift = "news_socialgift";
constexpr const char* NewsTribe = "news_tribe";
constexpr const char* LeaderBoardTrophyIconName = "trophy";
constexpr const char* NewsHugInviteIcon = "news_hug";
constexpr const char* TokenIconSpriteName = "lucky_coin";

// Clips that every dialog has
constexpr const char* CloseDialogAnimKey = "Close";
constexpr const char* AppearAnimKey = "Appear";
constexpr const char* DisappearAnimKey = "Disappear";
constexpr const char* FadeInAnimKey = "FadeIn";
constexpr const char* FadeOutAnimKey = "FadeOut";
constexpr const char* DisappearImmediateAnimKey = "Invisible";

// Colours
constexpr const char* WhiteColourCode = "#ffffff";
constexpr const char* GreenColourCode = "#395b4a";
constexpr const char* PinkColourCode = "#FFB8B8";
constexpr const char* PlayerNameColorCode = "#F15A24";

// Sound and timing, in seconds
constexpr float SoundEffectVolume = 0.25f;
constexpr const char* SoundEffectsPath = "SoundEffects/";
constexpr const char* CurrencyAwardSFX = "";
constexpr float MaxWaitTimeForPurchaser = 5.0f;
constexpr float CurrencyTransferSpeed = 20.0f;
constexpr float MaxCurrencyCountUpTime = 2.0f;
constexpr int MenuDragThreshold = 22;

// Addresses; where remote logs go is empty until a build has such a service
constexpr const char* FBFanPageURL = "https://www.tallowbay.example/community";
constexpr const char* URL_LOGGLY_PROD = "";
constexpr const char* URL_LOGGLY_STAGE = "";
constexpr const char* AndroidAppURL = "https://www.tallowbay.example/android";
constexpr const char* IOSAppURL = "https://www.tallowbay.example/ios";

}  // namespace GameConfigConstants
