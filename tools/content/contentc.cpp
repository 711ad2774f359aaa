// contentc CONTENT_FOLDER ASSETS_FOLDER
// config/ holds the configuration document: each table is a file named as its field, or a folder with a file for each
// element. texts/ has a folder a language, with files by subject; sharedTexts.json is for all of them.
#include <charconv>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>

#include "Checks.h"
#include "codec/Codec.h"
#include "schema/player.h"
#include "schema/translation.h"

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

namespace {

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    return (std::ostringstream() << file.rdbuf()).str();
}

Json ReadJson(const fs::path& path, const Json::parser_callback_t& hear = nullptr) {
    try {
        return Json::parse(ReadFile(path), hear);
    } catch (const Json::exception& error) {
        throw std::runtime_error(path.string() + ": " + error.what());
    }
}

void Write(const fs::path& path, const protobuf::Message& message) {
    std::ofstream file(path, std::ios::binary);
    file << protobuf::MessageWriter::ToBytes(message);
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

std::vector<fs::path> Sorted(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder)) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

// A file at a time, so that a mistake is reported with its name.
Shared<GameConfig> ReadConfig(const fs::path& folder) {
    Shared<GameConfig> config = protobuf::Make<GameConfig>();
    const auto add = [&](const std::string& table, const fs::path& file, bool isElement) {
        Json content = ReadJson(file);
        if (isElement) content = Json::array({std::move(content)});
        try {
            protobuf::MergeFromJson(*config, Json{{table, std::move(content)}}.dump());
        } catch (const protobuf::ParseError& error) {
            throw std::runtime_error(file.string() + ": " + error.what());
        }
    };
    for (const fs::path& path : Sorted(folder)) {
        const std::string table = path.stem().string();
        if (!fs::is_directory(path)) {
            add(table, path, false);
        } else {
            for (const fs::path& element : Sorted(path)) add(table, element, true);
        }
    }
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
        quantity.translation = form.get<std::string>();
    }
    return text;
}

using Places = std::map<std::string, std::string>;  // where each key stands

void AddTexts(TranslationConfiguration& texts, const fs::path& file, Places& places) {
    const auto hear = [&](int depth, Json::parse_event_t event, const Json& key) {
        if (event != Json::parse_event_t::key || depth > 1) return true;
        const auto [known, isNew] = places.emplace(key.get<std::string>(), file.string());
        if (!isNew)
            throw std::runtime_error(file.string() + ": " + known->first + " stands already in " + known->second);
        return true;
    };
    const Json labels = ReadJson(file, hear);
    for (const auto& [key, text] : labels.items()) {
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

int Run(const fs::path& content, const fs::path& assets) {
    protobuf::RegisterPolymorphicMessages();
    const Shared<GameConfig> config = ReadConfig(content / "config");
    const std::vector<std::string> broken = CheckConfig(*config);
    for (const std::string& rule : broken) std::cerr << "configuration: " << rule << "\n";
    if (!broken.empty()) return 1;

    Shared<PlayerTO> newPlayer = protobuf::Make<PlayerTO>();
    protobuf::MergeFromJson(*newPlayer, ReadFile(content / "player" / "new.json"));
    Write(assets / "newplayer.bytes", *newPlayer);
    for (const fs::path& folder : Sorted(content / "texts")) {
        const auto language = protobuf::Parse<Language>(folder.filename().string());
        if (!language) throw std::runtime_error(folder.string() + " is no language");
        WriteTexts(assets, *language, Sorted(folder));
    }
    WriteTexts(assets, Language::MultiLanguage, {content / "sharedTexts.json"});
    fs::copy_file(content / "envBuildConfig.json", assets / "envBuildConfig.json",
                  fs::copy_options::overwrite_existing);
    Write(assets / "config.bytes", *config);  // last: the build takes it as the sign that all is there
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 3) throw std::runtime_error("contentc CONTENT_FOLDER ASSETS_FOLDER");
        return Run(argv[1], argv[2]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
