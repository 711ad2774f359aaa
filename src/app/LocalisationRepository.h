// The texts of the player's language, by key.
//
//     label->SetText(localisation->GetTranslation("Standard_Claim"));
//     label->SetText(localisation->GetFormattedTranslation("News_Attacked", player.name));  // see TextArgument.h
//     label->SetText(localisation->GetCurrencyName(CurrencyType::Energy, amount));          // "Chest" or "Chests"
//     label->SetText(FormatText(localisation->GetQuantityDependentTranslation("Chest_Left", left), {left}));
//
// They come with the build. When the server announces others, those are fetched, used at once and kept for the next
// start.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "app/TextArgument.h"
#include "codec/Codec.h"
#include "config/ContentVersion.h"
#include "engine/core/CultureInfo.h"
#include "engine/core/Routine.h"
#include "schema/forward/board.h"
#include "schema/forward/countries.h"
#include "schema/forward/currency_types.h"
#include "schema/forward/headers.h"
#include "schema/forward/model_types.h"
#include "schema/translation.h"

class LocalisationRepository {
public:
    // The folder keeps what was fetched; others may use it too. It ends with a separator. Without one nothing is kept.
    explicit LocalisationRepository(Language localisationLanguage, std::string localisationDirectoryPath = {});

    void SetLanguage(Language language);  // screens that are open keep their texts
    Language GetLanguage() const { return gameLanguage; }
    std::string GetLanguageCode() const { return translation->languageCode.str(); }  // "de-DE"
    const CultureInfo& GetCultureInfo() const { return cultureInfo; }
    ContentVersion GetVersion() const { return ContentVersion(translation->version); }

    // Of the device's language, as System::Language() has it; English and the US for those without texts.
    static Language MapSystemLanguage(std::string_view sysLang);
    static CountryCode MapSystemLanguageToCountryCode(std::string_view sysLang);

    // Run it on the shared runner for every announcement.
    Routine OnNewLocalisationReceived(Shared<ConfigInfo> configInfo);

    bool TryGetTranslation(std::string_view translationId, std::string& text) const;
    std::string GetTranslation(std::string_view translationId) const;  // INVALID when there is none
    // Of a key in two parts, such as "PetName_" and the pet.
    std::string GetTranslation(std::string_view prefix, std::string_view id) const;
    std::string GetQuantityDependentTranslation(std::string_view translationId, int64_t quantity) const;
    void AddMockTranslation(const std::string& translationId, const std::string& translationString);

    std::string GetFormattedTranslation(std::string_view formatID, const std::vector<TextArgument>& args) const;
    template <class T>
    std::string GetFormattedTranslation(std::string_view formatID, const std::vector<T>& args) const {
        return GetFormattedTranslation(formatID, std::vector<TextArgument>(args.begin(), args.end()));
    }
    template <std::convertible_to<TextArgument>... Args>
    std::string GetFormattedTranslation(std::string_view formatID, const Args&... args) const {
        return GetFormattedTranslation(formatID, std::vector<TextArgument>{args...});
    }
    std::string FormatCurrencyAmount(const std::string& currencyName, const std::string& formattedCurrencyAmount) const;

    // Names. A currency has one for each amount.
    std::string GetCurrencyName(std::string_view currencyId) const {
        return GetTranslation(CurrencyNamePrefix, currencyId);
    }
    std::string GetCurrencyName(std::string_view currencyId, int64_t amount) const;
    template <std::same_as<CurrencyType> T, class... Amount>
    std::string GetCurrencyName(T currencyType, Amount... amount) const {
        return GetCurrencyName(protobuf::NameOf(currencyType), amount...);
    }
    std::string GetBackpackCurrencyInfo(std::string_view id) const {
        return GetTranslation(BackpackItemInfoPrefix, id);
    }
    std::string GetLandName(std::string_view landId) const { return GetTranslation("LandName_", landId); }
    std::string GetQuestTitle(std::string_view achievementSetId) const {
        return GetTranslation("AchievementPopup_QuestTitle_", achievementSetId);
    }
    std::string GetBundleName(std::string_view bundle) const { return GetTranslation(BundleNamePrefix, bundle); }
    std::string GetBundleAdText(std::string_view bundle) const { return GetTranslation(BundleAdPrefix, bundle); }
    std::string GetPetName(std::string_view petId) const { return GetTranslation(PetNamePrefix, petId); }
    std::string GetPetDescription(std::string_view petId) const { return GetTranslation(PetDescriptionPrefix, petId); }
    std::string GetPetBio(std::string_view petId) const { return GetTranslation(PetBioPrefix, petId); }
    std::string GetPetUsedMessage(std::string_view petId) const;
    std::string GetCharacterName(std::string_view sprite) const { return GetTranslation(CharacterNamePrefix, sprite); }
    std::string GetTournamentMetaGameTitle(std::string_view id) const {
        return GetTranslation(TournamentMetaGameTitlePrefix, id);
    }
    std::string GetAdProductTitle(std::string_view id) const { return GetTranslation(AdProductTitlePrefix, id); }
    // `includeFormatting` keeps the "~" and line breaks of the text.
    std::string GetMetaGameName(std::string_view nameTextId, bool includeFormatting = false) const;
    std::string GetGameStateName(GameState gameState) const;
    std::string GetMergeItemName(const ItemLevelTemplate& mergeItemTemplate) const;
    std::string GetMergeItemNameAndLevel(const ItemLevelTemplate& mergeItemTemplate) const;
    template <class E>
    static std::string GetEnum(E value) {  // the key of its text: "CurrencyType_Energy_enum"
        return std::string(EnumOf(value).name) + "_" + protobuf::NameOf(value) + "_enum";
    }

    static constexpr const char* INVALID = "Missing Text";
    static constexpr const char* MultiLanguageTranslationFileName = "MultiLanguage";
    static constexpr const char* CurrencyFormat = "Standard_CurrencyAmountFormat";
    static constexpr const char* BundleAdPrefix = "BundleAd_";
    static constexpr const char* BundleNamePrefix = "BundleName_";
    static constexpr const char* PetNamePrefix = "PetName_";
    static constexpr const char* PetDescriptionPrefix = "PetDesc_";
    static constexpr const char* PetBioPrefix = "PetBio_";
    static constexpr const char* PetUsedMessageFormatPrefix = "PetUsedMessageFormat_";
    static constexpr const char* CurrencyNamePrefix = "CurrencyName_";
    static constexpr const char* TournamentMetaGameTitlePrefix = "TournamentMetaGame_Title_";
    static constexpr const char* MergeItemNamePrefix = "MergeItem_";
    static constexpr const char* MergeItemLevelFormat = "MergeItem_LevelFormat";
    static constexpr const char* CharacterNamePrefix = "CharacterName_";
    static constexpr const char* BackpackItemInfoPrefix = "BackpackInfo_";
    static constexpr const char* MetaGameTitleSuffix = "_MetaTitle";
    static constexpr const char* AdProductTitlePrefix = "AdsWatchingProduct_Title_";

private:
    static const protobuf::Str* FindText(const TranslationConfiguration& texts, std::string_view id);
    std::string CachePath(Language language) const;
    void LoadTranslation(Language language);
    void Install(Shared<TranslationConfiguration> table);
    void AddMissingTexts(TranslationConfiguration& table) const;
    void AddMultiLanguageTranslations();
    Routine LoadRemoteFullTranslation(std::string url, std::string version);
    void SaveTranslation(const TranslationConfiguration& translationToSave) const;

    const std::string localisationDirectoryPath;
    Language gameLanguage;
    Shared<TranslationConfiguration> translation;  // the language's own texts and those that all languages share
    Shared<TranslationConfiguration> multiLanguageTranslation;
    CultureInfo cultureInfo;
    std::set<std::string> attemptedDownloads;  // languages and versions that were announced and dealt with in this run
    bool isTranslationVersionUpdating = false;
};
