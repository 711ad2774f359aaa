// contentc CONTENT_FOLDER ASSETS_FOLDER [ENVIRONMENT]
// config/ holds the tables of the configuration document, each a file named as its field, or a folder of such files;
// economy/ what others are computed from. texts/ has a folder a language, with files by subject; sharedTexts.json is
// for all of them.
#include <fstream>
#include <iostream>

#include "Checks.h"
#include "Source.h"
#include "codec/Codec.h"
#include "economy/Economy.h"
#include "schema/board.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/translation.h"

namespace {

void Write(const fs::path& path, const protobuf::Message& message) {
    std::ofstream file(path, std::ios::binary);
    file << protobuf::MessageWriter::ToBytes(message);
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

Shared<GameConfig> ReadConfig(const fs::path& content, Places& places) {
    Shared<GameConfig> config = protobuf::Make<GameConfig>();
    config->root = protobuf::Make<RootConfig>();
    const auto add = [&](const std::string& table, const fs::path& file) {
        const Json written = ReadJson(file);
        At(file.string(), [&] {
            if (table == "root") {
                Fill(*config->root, written);
                for (const auto& [name, setting] : written.items()) places.AddSetting(name, file);
            } else {
                ForEach(written,
                        [&](const std::string& name, const Json& entry) { FillEntry(*config, table, name, entry); });
            }
        });
        places.AddRows(*config, {file});
    };
    for (const fs::path& path : Sorted(content / "config")) {
        const std::string table = path.stem().string();
        if (!fs::is_directory(path)) {
            add(table, path);
        } else {
            for (const fs::path& part : Sorted(path)) add(table, part);
        }
    }
    ComputeTables(*config, content, places);
    return config;
}

// A text that depends on an amount: {"1": "{0} chest", "2-4": "{0} chests", "other": "{0} chests"}.
Shared<QuantityDependentTranslationString> ReadForms(const std::string& key, const Json& forms) {
    Shared<QuantityDependentTranslationString> text = protobuf::Make<QuantityDependentTranslationString>();
    text->id = key;
    text->defaultTranslation = forms.at("other").get<std::string>();
    int64_t covered = -1;
    for (const auto& [amount, form] : forms.items()) {
        if (amount == "other") continue;
        const std::string_view first = std::string_view(amount).substr(0, amount.find('-'));
        if (first.find_first_not_of("0123456789") != first.npos)
            throw std::runtime_error("\"" + amount + "\" is no amount: write \"1\", \"2-4\" or \"other\"");
        TranslationQuantity& quantity = text->quantities.Add();
        quantity.minValue = WholeIn(first);
        quantity.maxValue = first == amount ? quantity.minValue : WholeIn(amount.substr(first.size() + 1));
        if (quantity.minValue <= covered || quantity.maxValue < quantity.minValue)
            throw std::runtime_error("\"" + amount + "\" is out of order: amounts rise, and each has one form");
        covered = quantity.maxValue;
        quantity.translation = form.get<std::string>();
    }
    return text;
}

using KeyFiles = std::map<std::string, std::string>;  // where each key stands

void AddTexts(TranslationConfiguration& texts, const fs::path& file, KeyFiles& known) {
    At(file.string(), [&] {
        ForEach(ReadJson(file), [&](const std::string& key, const Json& text) {
            const auto [other, isNew] = known.emplace(key, file.string());
            if (!isNew) throw std::runtime_error("stands already in " + other->second);
            if (text.is_object()) return texts.quantityDependentTranslations.Put(key, ReadForms(key, text));
            Shared<TranslationString> label = protobuf::Make<TranslationString>();
            label->id = key;
            label->translation = text.get<std::string>();
            texts.label.Put(key, std::move(label));
        });
    });
}

// How numbers are written in a language: see CultureInfo.
const char* CodeOf(Language language) {
    switch (language) {
        case Language::English:
            return "en-US";
        case Language::German:
            return "de-DE";
        case Language::French:
            return "fr-FR";
        case Language::Spanish:
            return "es-ES";
        case Language::Italian:
            return "it-IT";
        case Language::TraditionalChinese:
            return "zh-TW";
        case Language::Thai:
            return "th-TH";
        case Language::Portuguese:
            return "pt-PT";
        case Language::MultiLanguage:
            return "";
    }
    return "";
}

void WriteTexts(const fs::path& assets, Language language, const std::vector<fs::path>& files) {
    Shared<TranslationConfiguration> texts = protobuf::Make<TranslationConfiguration>();
    texts->version = "1";
    texts->language = language;
    texts->languageCode = CodeOf(language);
    KeyFiles known;
    for (const fs::path& file : files) AddTexts(*texts, file, known);
    Write(assets / ("localisation-" + protobuf::NameOf(language) + ".bytes"), *texts);
}

Shared<PlayerTO> ReadPlayer(const fs::path& file, const GameConfig& config) {
    Shared<PlayerTO> player = protobuf::Make<PlayerTO>();
    const Json written = ReadJson(file);
    At(file.string(), [&] { Fill(*player, written); });
    const int land = player->coreInfo->landProgress->landNumber;
    if (land && !config.lands.Contains(land))
        throw std::runtime_error(file.string() + ": there is no land " + std::to_string(land));
    return player;
}

int Run(const fs::path& content, const fs::path& assets, const std::string& environment) {
    protobuf::RegisterPolymorphicMessages();
    Places places(content);
    const Shared<GameConfig> config = ReadConfig(content, places);
    const std::vector<std::string> broken = CheckConfig(*config, content, places);
    for (const std::string& rule : broken) std::cerr << rule << "\n";
    if (!broken.empty()) return 1;

    Write(assets / "newplayer.bytes", *ReadPlayer(content / "player" / "new.json", *config));
    Write(assets / "readyplayer.bytes", *ReadPlayer(content / "player" / "ready.json", *config));
    for (const fs::path& folder : Sorted(content / "texts")) {
        const auto language = protobuf::Parse<Language>(folder.filename().string());
        if (!language) throw std::runtime_error(folder.string() + " is no language");
        WriteTexts(assets, *language, Sorted(folder));
    }
    WriteTexts(assets, Language::MultiLanguage, {content / "sharedTexts.json"});
    if (!environment.empty()) {
        fs::copy_file(content / "environments" / (environment + ".json"), assets / "envBuildConfig.json",
                      fs::copy_options::overwrite_existing);
    }
    Write(assets / "config.bytes", *config);  // last: the build takes it as the sign that all is there
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc < 3 || argc > 4) throw std::runtime_error("contentc CONTENT_FOLDER ASSETS_FOLDER [ENVIRONMENT]");
        return Run(argv[1], argv[2], argc == 4 ? argv[3] : "");
    } catch (const std::exception& error) {
        std::string mistake = Said(error);
        if (argc < 2) return (std::cerr << mistake << "\n", 1);
        const std::string folder = std::string(argv[1]) + "/";  // others are named without it, too
        for (size_t at; (at = mistake.find(folder)) != mistake.npos;) mistake.erase(at, folder.size());
        std::cerr << Places(argv[1]).WithLine(mistake) << "\n";
        return 1;
    }
}
