#include "engine/template/Templates.h"

#include "engine/device/Device.h"
#include "engine/draw/Font.h"
#include "engine/template/Builder.h"

namespace {
struct Entry {
    std::shared_ptr<const Object> object;
    bool built = false;
};
struct Loaded {
    std::string folder;
    ThemeParts parts;
    std::map<std::string, Entry, std::less<>> byPath;
    std::vector<TemplateBuilder::UsedKey> usedKeys;
    std::vector<std::string> mistakes;
    Templates::Translations translations;
};
Loaded& loaded() {
    static Loaded& all = *new Loaded;
    return all;
}
constexpr std::string_view kEnding = ".ui";

std::shared_ptr<Object> BuildFrom(const std::string& file, const std::string& text,
                                  std::vector<std::string>& mistakes) {
    Mistakes found;
    std::unique_ptr<Object> object;
    const std::vector<Node> roots = ParseTemplate(file, text, found);
    if (roots.size() == 1) {
        TemplateBuilder builder(loaded().parts, found);
        object = builder.Build(roots[0]);
        for (auto& key : builder.usedKeys) loaded().usedKeys.push_back(std::move(key));
    } else if (!found.Any()) {
        found.Add({file, 1, 1}, "a template has exactly one element at the left margin");
    }
    mistakes.insert(mistakes.end(), found.All().begin(), found.All().end());
    return found.Any() ? nullptr : std::move(object);
}
}  // namespace

void Templates::Load(const std::string& folder) {
    Clear();
    Loaded& all = loaded();
    if (const auto theme = Resources::Read(folder + "/theme.ui")) {
        ::Mistakes found;
        all.parts.Read("theme.ui", *theme, found);
        all.mistakes = found.All();
    }
    for (const std::string& file : Resources::List(folder, kEnding)) {
        const std::string path = file.substr(folder.size() + 1, file.size() - folder.size() - 1 - kEnding.size());
        if (path != "theme") all.byPath[path];  // known from now on: templates may name each other
    }
    all.folder = folder;
    for (auto& [path, object] : all.byPath) Find(path);
    for (const std::string& mistake : all.mistakes) Log::Write(Log::Error, mistake);
}

const Object* Templates::Find(const std::string& path) {
    Loaded& all = loaded();
    const auto known = all.byPath.find(path);
    if (known == all.byPath.end()) return nullptr;
    if (known->second.built) return known->second.object.get();
    known->second.built = true;  // one that contains itself finds nothing, which is reported there
    const std::string file = path + std::string(kEnding);
    if (const auto text = Resources::Read(all.folder + "/" + file)) {
        known->second.object = BuildFrom(file, *text, all.mistakes);
    }
    return known->second.object.get();
}

std::shared_ptr<Object> Templates::Build(const std::string& file, const std::string& text,
                                         std::vector<std::string>& mistakes) {
    return BuildFrom(file, text, mistakes);
}

std::vector<std::string> Templates::Paths() {
    std::vector<std::string> paths;
    for (const auto& [path, entry] : loaded().byPath) paths.push_back(path);
    return paths;
}
const std::vector<std::string>& Templates::Mistakes() {
    return loaded().mistakes;
}

void Templates::Clear() {
    Loaded& all = loaded();
    all.parts.Clear();
    all.byPath.clear();
    all.usedKeys.clear();
    all.mistakes.clear();
    Theme::Clear();
}

void Templates::SetTranslations(Translations translations) {
    Loaded& all = loaded();
    all.translations = std::move(translations);
    if (!all.translations.find) return;
    ::Mistakes found;
    for (const auto& [key, place] : all.usedKeys) {
        if (!all.translations.find(key)) {
            found.Add(place, "no translation " + Quoted(key) + Nearest(key, all.translations.keys()));
        }
    }
    for (const std::string& mistake : found.All()) {
        all.mistakes.push_back(mistake);
        Log::Write(Log::Error, mistake);
    }
}

std::string Templates::Translate(const std::string& key) {
    const auto& find = loaded().translations.find;
    const auto text = find ? find(key) : std::nullopt;
    return text ? *text : key;
}
