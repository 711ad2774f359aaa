// Names, keys, paths and limits that several parts of the program share.
#pragma once

#include <cstdint>

namespace GameConfigConstants {

// The cached configuration
constexpr const char* ConfigVersionsFileName = "configVersions.json";
constexpr const char* ConfigBaseFileName = "v-config.bytes";
constexpr int MaxDiffVersions = 2;

// Under these names the player's record keeps what the tutorial has shown
constexpr const char* UnlockAdPoolTutorialFlag = "UnlockUnlockAdPool";
constexpr const char* UnlockPeaceShieldTutorialFlag = "UnlockPeaceShield";
constexpr const char* UseWorldMapTutorialFlag = "UseWorldMap";
constexpr const char* CandyMetaGameTutorialFlag = "CandyMetaGameTutorial";
constexpr const char* Candy2MetaGameTutorialFlag = "Candy2MetaGameTutorial";
constexpr const char* BuildNewFeatureRemindTutorialFlag = "BuildNewFeatureTutorial";

// Currencies
constexpr const char* PeaceShieldGoldCurrencyID = "PeaceShield";

// Ids under which dialogs and popups are found
constexpr const char* TutorialUIDialogID = "TutorialUIDialog";
constexpr const char* WorldMapDialogID = "WorldMapDialog";

// Templates; those that end with a separator, "_" or the name of a family take a name after them
constexpr const char* IntroDialogPath = "Intro/IntroDialog";
constexpr const char* GiftingTutorialPopupPath = "UI/Tutorial/GiftingTutorialPopup";
constexpr const char* PeaceShieldActivationDialog = "UI/PeaceShield/PeaceShieldActivationDialog";
constexpr const char* BackpackElementsPath = "UI/InventoryBackpack/";
constexpr const char* SpecialLandFeaturePath = "Lands/SpecialLandFeature";
constexpr const char* CardRevealAnimatorPath = "UI/Card/CardRevealAnimator";
constexpr const char* TokenDispenserGenericPrefabPath = "TokenDispensers/TournamentTokenDispenser_Generic";
constexpr const char* TokenDispenserPrefabPrefixPath = "TokenDispensers/TournamentTokenDispenser_";
constexpr const char* LedaerboardUnlockedDialogPath = "UI/FeatureUnlockedDialogs/LeaderboardUnlockedTutorialDialog";
constexpr const char* GiftingUnlockedDialogPath = "UI/FeatureUnlockedDialogs/GiftingUnlockedTutorialDialog";
constexpr const char* TribesUnlockedDialogPath = "UI/FeatureUnlockedDialogs/TribesUnlockedTutorialDialog";
constexpr const char* AdPoolUnlockedDialogPath = "UI/FeatureUnlockedDialogs/AdPoolUnlockedTutorialDialog";
constexpr const char* CollectionsUnlockedDialogPath = "UI/FeatureUnlockedDialogs/CollectionsUnlockedTutorialDialog";
constexpr const char* SlotMachineUnlockedTutorialDialogPath =
    "UI/FeatureUnlockedDialogs/SlotMachineUnlockedTutorialDialog";
constexpr const char* MetaGameButtonPrefabPath = "UI/MetaGame/MetaGameButtons/";
constexpr const char* DefaultMetaGameButtonPrefabName = "MetaGameButton";
constexpr const char* IntroDialogShortPath = "Intro/IntroDialog_Short";
constexpr const char* PickOrBankLoseDialogPath = "UI/MetaGame/PickOrBankLoseDialog";
constexpr const char* EasterBunnyLoseDialogPath = "UI/MetaGame/EasterBunnyLoseDialog";
constexpr const char* PickOrBankCollectDialogPath = "UI/MetaGame/PickOrBankCollectDialog";
constexpr const char* SpecialLandViewDialogPath = "UI/SpecialLandViewDialog";
constexpr const char* WhatsNextTournamentPopupPath = "UI/WhatsNext/WhatsNextTournamentPopup";
constexpr const char* WhatsNextWheelPopupPath = "UI/WhatsNext/WhatsNextWheelPopup";
constexpr const char* WhatsNextMiniGamePopupPath = "UI/WhatsNext/WhatsNextMiniGamePopup";

// Sprite sheets
constexpr const char* CurrencyIconSheetName = "CommonUI";
constexpr const char* LottoCurrencyIconSheetName = "GameIcons1";
constexpr const char* PlayerProfileIconSheetName = "PlayerProfile";
constexpr const char* PetSheetName = "Pets";
constexpr const char* ChestsAndCardCommonSheetName = "ChestsAndCardCommon";
constexpr const char* ShopSheetName = "Shop";
constexpr const char* TribeIconSheetName = "TribeIcons";
constexpr const char* SlotMachineSheetName = "SlotMachine";
// An item's icon lies in the first of these that has it.
constexpr const char* MergeItemSheets[] = {"MergeItems1", "MergeItems2", "MergeItems3", "MergeItems4", "MergeItems5"};

// Sprites
constexpr const char* MayorCharacterName = "quest_king";

// Popup sizes, as parts of the screen
constexpr float PopupWidth = 0.8f;
constexpr float PopupHeight = 0.61f;
constexpr float LargePopupWidth = 1.0f;
constexpr float LargePopupHeight = 0.891f;
constexpr float LargePopupCenter = 0.45f;
constexpr float SmallPopupWidth = 0.8f;
constexpr float SmallPopupHeight = 0.42f;
constexpr float MetaGamePopupWidth = 0.99f;
constexpr float MetaGamePopupHeight = 0.795f;

// Sound and timing, in seconds
constexpr float MinTimeBeforeDialogClose = 0.5f;
constexpr float DoubleClickMaxTime = 0.5f;

}  // namespace GameConfigConstants
