#include "app/LocalisationRepository.h"

#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/net/Http.h"
#include "engine/template/Templates.h"
#include "schema/countries.h"
#include "schema/headers.h"

namespace {

constexpr double kTurnCheckSeconds = 0.2, kDownloadSeconds = 60;

void Complain(const std::string& what) {
    Log::Write(Log::Warning, what);
}

// Throws when the bytes are no table, or one that would leave the player without texts.
Shared<TranslationConfiguration> ReadTable(std::string_view bytes) {
    Shared<TranslationConfiguration> table = protobuf::MessageReader::Read<TranslationConfiguration>(bytes);
    if (table->version.empty()) throw protobuf::ParseError("it has no version");
    if (table->label.empty()) throw protobuf::ParseError("it has no texts");
    return table;
}

Shared<TranslationConfiguration> LoadLocalFile(const std::string& languageName) {
    const std::string file = "localisation-" + languageName + ".bytes";
    const auto bytes = Resources::Read(file);
    if (!bytes) return nullptr;
    try {
        return ReadTable(*bytes);
    } catch (const protobuf::ParseError& error) {
        Log::Write(Log::Error, file + ": " + error.what());
        return nullptr;
    }
}

struct SystemLanguage {
    std::string_view code;
    Language language;
    CountryCode country;
};
constexpr SystemLanguage kSystemLanguages[] = {{"fr", Language::French, CountryCode::FR},
                                               {"de", Language::German, CountryCode::DE},
                                               {"it", Language::Italian, CountryCode::IT},
                                               {"pt", Language::Portuguese, CountryCode::PT},
                                               {"es", Language::Spanish, CountryCode::ES},
                                               {"th", Language::Thai, CountryCode::TH},
                                               {"zh-Hant", Language::TraditionalChinese, CountryCode::TW}};
SystemLanguage Find(std::string_view code) {
    for (const SystemLanguage& known : kSystemLanguages) {
        if (known.code == code) return known;
    }
    return {code, Language::English, CountryCode::US};
}
bool IsForPlayers(Language language) {
    return language == Language::English || std::any_of(std::begin(kSystemLanguages), std::end(kSystemLanguages),
                                                        [&](const auto& known) { return known.language == language; });
}

}  // namespace

Language LocalisationRepository::MapSystemLanguage(std::string_view sysLang) {
    return Find(sysLang).language;
}
CountryCode LocalisationRepository::MapSystemLanguageToCountryCode(std::string_view sysLang) {
    return Find(sysLang).country;
}

// ---- The table

LocalisationRepository::LocalisationRepository(Language localisationLanguage, std::string localisationDirectoryPath)
    : localisationDirectoryPath(std::move(localisationDirectoryPath)), gameLanguage(localisationLanguage) {
    LoadTranslation(gameLanguage);
}

void LocalisationRepository::SetLanguage(Language language) {
    gameLanguage = language;
    LoadTranslation(language);
}

std::string LocalisationRepository::CachePath(Language language) const {
    return localisationDirectoryPath + protobuf::NameOf(language) + ".bytes";
}

void LocalisationRepository::LoadTranslation(Language language) {
    Shared<TranslationConfiguration> table;
    const auto cached = localisationDirectoryPath.empty() ? std::nullopt : DeviceFiles::Read(CachePath(language));
    if (cached) {
        try {
            table = ReadTable(*cached);
        } catch (const protobuf::ParseError& error) {
            Complain(CachePath(language) + ": " + error.what());
            DeviceFiles::SetAside(CachePath(language));
        }
    }
    if (table) AddMissingTexts(*table);
    if (!table) table = LoadLocalFile(protobuf::NameOf(language));
    if (!table) table = LoadLocalFile(protobuf::NameOf(Language::English));
    Install(table ? table : protobuf::Make<TranslationConfiguration>());
}

void LocalisationRepository::Install(Shared<TranslationConfiguration> table) {
    translation = std::move(table);
    cultureInfo = CultureInfo(translation->languageCode);
    CultureInfo::SetCurrent(cultureInfo);
    AddMultiLanguageTranslations();
    Templates::SetTranslations({.find = [texts = translation](const std::string& key) -> std::optional<std::string> {
                                    const protobuf::Str* text = FindText(*texts, key);
                                    return text ? std::optional(text->str()) : std::nullopt;
                                },
                                .keys =
                                    [texts = translation] {
                                        std::vector<std::string> keys;
                                        for (const TranslationString& label : texts->label) keys.emplace_back(label.id);
                                        return keys;
                                    }});
}

// Adds the texts of the build that the table lacks: one fetched for an older version of the game knows nothing of newer
// screens.
void LocalisationRepository::AddMissingTexts(TranslationConfiguration& table) const {
    const Shared<TranslationConfiguration> builtIn = LoadLocalFile(protobuf::NameOf(gameLanguage));
    if (!builtIn) return;
    auto& labels = table.label;
    auto& forms = table.quantityDependentTranslations;
    for (const TranslationString& label : builtIn->label) {
        if (!labels.Contains(label.id) && !forms.Contains(label.id)) labels.Put(label.id, builtIn->label.Get(label.id));
    }
    for (const QuantityDependentTranslationString& text : builtIn->quantityDependentTranslations) {
        if (!forms.Contains(text.id)) forms.Put(text.id, builtIn->quantityDependentTranslations.Get(text.id));
    }
}

// A text that the language has of its own wins.
void LocalisationRepository::AddMultiLanguageTranslations() {
    if (!multiLanguageTranslation) multiLanguageTranslation = LoadLocalFile(MultiLanguageTranslationFileName);
    if (!multiLanguageTranslation) return;
    for (const TranslationString& label : multiLanguageTranslation->label) {
        if (translation->label.Contains(label.id)) continue;
        translation->label.Put(label.id, multiLanguageTranslation->label.Get(label.id));
    }
}

// ---- Other tables from the server

Routine LocalisationRepository::OnNewLocalisationReceived(Shared<ConfigInfo> configInfo) {
    if (!configInfo) co_return;
    const std::string version = configInfo->version.str();
    const std::string attempt = protobuf::NameOf(gameLanguage) + version;
    if (attemptedDownloads.contains(attempt)) co_return;
    const ContentVersion latest(version);
    if (latest.num == GetVersion().num) {
        attemptedDownloads.insert(attempt);
        co_return;
    }
    while (isTranslationVersionUpdating) co_await Wait{kTurnCheckSeconds};
    // During that wait another answer may have had it downloaded, or the player has chosen another language.
    if (attemptedDownloads.contains(attempt) || attempt != protobuf::NameOf(gameLanguage) + version) co_return;
    isTranslationVersionUpdating = true;
    co_await LoadRemoteFullTranslation(configInfo->urlToDownload + "/config-" + latest.version + ".bytes", version);
    isTranslationVersionUpdating = false;
}

Routine LocalisationRepository::LoadRemoteFullTranslation(std::string url, std::string version) {
    const Language language = gameLanguage;
    HttpRequest request(url);
    request.Send();
    const HttpResult result = co_await request.Within(kDownloadSeconds);
    if (gameLanguage != language) co_return;  // it would be in a language that is not chosen
    attemptedDownloads.insert(protobuf::NameOf(language) + version);
    if (result != HttpResult::Success) {
        Complain("Error downloading localisation from " + url + ". " + request.Error());
        co_return;
    }
    try {
        Shared<TranslationConfiguration> table = ReadTable(request.Body());
        if (!IsForPlayers(table->language)) throw protobuf::ParseError("its language is none that players have");
        SaveTranslation(*table);  // without what all languages share
        gameLanguage = table->language;
        AddMissingTexts(*table);
        Install(table);
    } catch (const protobuf::ParseError& error) {
        Complain("Merge downloaded localisation file error: " + url + ": " + error.what());
    }
}

void LocalisationRepository::SaveTranslation(const TranslationConfiguration& translationToSave) const {
    if (localisationDirectoryPath.empty()) return;
    try {
        DeviceFiles::CreateFolder(localisationDirectoryPath);
        DeviceFiles::WriteSoon(
            {{CachePath(translationToSave.language), protobuf::MessageWriter::ToBytes(translationToSave)}});
    } catch (const DeviceError& error) {
        Complain(std::string("The texts cannot be kept: ") + error.what());
    }
}
