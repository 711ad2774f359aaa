// contentc CONTENT_FOLDER ASSETS_FOLDER [ENVIRONMENT]
// config/ holds the tables of the configuration document, each a file named as its field, or a folder of such files;
// economy/ what others are computed from. texts/ has a folder a language, with files by subject; sharedTexts.json is
// for all of them.
#include <charconv>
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

Shared<GameConfig> ReadConfig(const fs::path& content) {
    Shared<GameConfig> config = protobuf::Make<GameConfig>();
    const auto add = [&](const std::string& table, const fs::path& file) {
        const Json written = ReadJson(file);
        At(file.string(), [&] {
            for (const auto& [name, entry] : written.items()) {  // one at a time, so that a mistake is reported with it
                Fill(*config, {{table, written.is_object() ? Json{{name, entry}} : Json::array({entry})}});
            }
        });
    };
    for (const fs::path& path : Sorted(content / "config")) {
        const std::string table = path.stem().string();
        if (!fs::is_directory(path)) {
            add(table, path);
        } else {
            for (const fs::path& part : Sorted(path)) add(table, part);
        }
    }
    ComputeTables(*config, content);
    return config;
}

int64_t ReadAmount(std::string_view text) {
    int64_t amount = 0;
    const char* end = text.data() + text.size();
    if (std::from_chars(text.data(), end, amount).ptr != end || text.empty())
        throw std::runtime_error("\"" + std::string(text) + "\" is no amount: write \"1\", \"2-4\" or \"other\"");
    return amount;
}

// A text that depends on an amount: {"1": "{0} chest", "2-4": "{0} chests", "other": "{0} chests"}.
Shared<QuantityDependentTranslationString> ReadForms(const std::string& key, const Json& forms) {
    Shared<QuantityDependentTranslationString> text = protobuf::Make<QuantityDependentTranslationString>();
    text->id = key;
    text->defaultTranslation = forms.at("other").get<std::string>();
    for (const auto& [amount, form] : forms.items()) {
        if (amount == "other") continue;
        TranslationQuantity& quantity = text->quantities.Add();
        const size_t dash = amount.find('-');
        quantity.minValue = ReadAmount(std::string_view(amount).substr(0, dash));
        quantity.maxValue =
            dash == amount.npos ? quantity.minValue : ReadAmount(std::string_view(amount).substr(dash + 1));
        if (quantity.maxValue < quantity.minValue) throw std::runtime_error("\"" + amount + "\" ends before it begins");
        quantity.translation = form.get<std::string>();
    }
    return text;
}

using Places = std::map<std::string, std::string>;  // where each key stands

void AddTexts(TranslationConfiguration& texts, const fs::path& file, Places& places) {
    const Json labels = ReadJson(file);
    for (const auto& [key, text] : labels.items()) {
        const auto [known, isNew] = places.emplace(key, file.string());
        if (!isNew) throw std::runtime_error(file.string() + ": " + key + " stands already in " + known->second);
        try {
            if (text.is_object()) {
                texts.quantityDependentTranslations.Put(key, ReadForms(key, text));
                continue;
            }
            Shared<TranslationString> label = protobuf::Make<TranslationString>();
            label->id = key;
            label->translation = text.get<std::string>();
            texts.label.Put(key, std::move(label));
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ": " + key + ": " + error.what());
        }
    }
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
    Places places;
    for (const fs::path& file : files) AddTexts(*texts, file, places);
    Write(assets / ("localisation-" + protobuf::NameOf(language) + ".bytes"), *texts);
}

Shared<PlayerTO> ReadPlayer(const fs::path& file, const GameConfig& config) {
    Shared<PlayerTO> player = protobuf::Make<PlayerTO>();
    At(file.string(), [&] { Fill(*player, ReadJson(file)); });
    const int land = player->coreInfo->landProgress->landNumber;
    if (land && !config.lands.Contains(land))
        throw std::runtime_error(file.string() + ": there is no land " + std::to_string(land));
    return player;
}

int Run(const fs::path& content, const fs::path& assets, const std::string& environment) {
    protobuf::RegisterPolymorphicMessages();
    const Shared<GameConfig> config = ReadConfig(content);
    const std::vector<std::string> broken = CheckConfig(*config, content);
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
        std::string mistake = error.what();
        if (const size_t begin = mistake.find("[json.exception"); begin != mistake.npos)  // means nothing to a reader
            mistake.erase(begin, mistake.find("] ", begin) + 2 - begin);
        std::cerr << mistake << "\n";
        return 1;
    }
}
