// contentc CONTENT_FOLDER ASSETS_FOLDER
// config/ holds the configuration document: each table is a file named as its field, or a folder with a file for each
// element. texts/ has a folder a language, with files by subject.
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

// A text that depends on an amount: {"1": "{0} chest", "2-4": "{0} chests", "other": "{0} chests"}.
Shared<QuantityDependentTranslationString> ReadForms(const std::string& key, const Json& forms) {
    Shared<QuantityDependentTranslationString> text = protobuf::Make<QuantityDependentTranslationString>();
    text->id = key;
    text->defaultTranslation = forms.at("other").get<std::string>();
    for (const auto& [amount, form] : forms.items()) {
        if (amount == "other") continue;
        TranslationQuantity& quantity = text->quantities.Add();
        const size_t dash = amount.find('-');
        quantity.minValue = std::stoll(amount);
        quantity.maxValue = dash == amount.npos ? quantity.minValue : std::stoll(amount.substr(dash + 1));
        quantity.translation = form.get<std::string>();
    }
    return text;
}

Shared<TranslationConfiguration> ReadTexts(const fs::path& folder) {
    Shared<TranslationConfiguration> texts = protobuf::Make<TranslationConfiguration>();
    texts->version = "1";
    if (const auto language = protobuf::Parse<Language>(folder.filename().string())) texts->language = *language;
    std::map<std::string, std::string> places;
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().string();
        const auto add = [&](int depth, Json::parse_event_t event, const Json& key) {
            if (event != Json::parse_event_t::key || depth > 1) return true;
            const auto [known, isNew] = places.emplace(key.get<std::string>(), name);
            if (!isNew) throw std::runtime_error(name + ": " + known->first + " stands already in " + known->second);
            return true;
        };
        const Json labels = ReadJson(file.path(), add);
        for (const auto& [key, text] : labels.items()) {
            if (text.is_object()) {
                texts->quantityDependentTranslations.Put(key, ReadForms(key, text));
                continue;
            }
            Shared<TranslationString> label = protobuf::Make<TranslationString>();
            label->id = key;
            label->translation = text.get<std::string>();
            texts->label.Put(key, std::move(label));
        }
    }
    return texts;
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
    for (const auto& entry : fs::directory_iterator(content / "texts")) {
        Write(assets / ("localisation-" + entry.path().stem().string() + ".bytes"), *ReadTexts(entry.path()));
    }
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
