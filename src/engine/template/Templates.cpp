#include "engine/template/Templates.h"

#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/draw/Font.h"
#include "engine/template/Builder.h"

namespace {
struct Entry {
    std::shared_ptr<const Object> object;
    bool built = false;
};
struct Loaded {
    std::string folder, source;
    ThemeParts parts;
    std::map<std::string, Entry, std::less<>> byPath;
    decltype(byPath)::reverse_iterator next = byPath.rend();  // for BuildNext
    std::vector<TemplateBuilder::UsedKey> usedKeys;
    std::vector<std::string> mistakes;
    Templates::Translations translations;
};
Loaded& loaded() {
    static Loaded& all = *new Loaded;
    return all;
}
constexpr std::string_view kEnding = ".ui";

// A text that is missing does not keep its screen from opening.
void CheckKeys(const std::vector<TemplateBuilder::UsedKey>& keys, std::vector<std::string>& mistakes) {
    const Templates::Translations& translations = loaded().translations;
    if (!translations.find) return;
    Mistakes found;
    for (const auto& [key, place] : keys) {
        if (!translations.find(key)) {
            found.Add(place, "no translation " + Quoted(key) + Nearest(key, translations.keys()));
        }
    }
    mistakes.insert(mistakes.end(), found.All().begin(), found.All().end());
}

std::shared_ptr<Object> BuildFrom(const std::string& file, const std::string& text,
                                  std::vector<std::string>& mistakes) {
    Mistakes found;
    std::unique_ptr<Object> object;
    const std::vector<Node> roots = ParseTemplate(file, text, found);
    if (roots.size() == 1) {
        TemplateBuilder builder(loaded().parts, found);
        object = builder.Build(roots[0]);
        CheckKeys(builder.usedKeys, mistakes);
        for (auto& key : builder.usedKeys) loaded().usedKeys.push_back(std::move(key));
    } else if (!found.Any()) {
        found.Add({file, 1, 1}, "a template has exactly one element at the left margin");
    }
    mistakes.insert(mistakes.end(), found.All().begin(), found.All().end());
    return found.Any() ? nullptr : std::move(object);
}

void Report(const std::vector<std::string>& mistakes) {
    for (const std::string& mistake : mistakes) {
        loaded().mistakes.push_back(mistake);
        Log::Write(Log::Error, mistake);
    }
}
}  // namespace

void Templates::Load(const std::string& folder) {
    Clear();
    Loaded& all = loaded();
    ::Mistakes found;
    for (const std::string& file : Resources::List(folder, kEnding)) {  // theme.ui comes before theme/...
        const std::string name = file.substr(folder.size() + 1), path = name.substr(0, name.size() - kEnding.size());
        if (path == "theme" || path.starts_with("theme/")) {
            if (const auto theme = Resources::Read(file)) all.parts.Read(name, *theme, found);
        } else {
            all.byPath[path];  // known from now on: templates may name each other
        }
    }
    Report(found.All());
    all.folder = folder;
    all.source = Resources::Folder() + "/" + folder;
    all.next = all.byPath.rbegin();  // from the end: UI/MainDialog, the largest, finds its UI/Pages built
}

bool Templates::AreFrom(const std::string& folder) {
    return loaded().source == Resources::Folder() + "/" + folder;
}

bool Templates::BuildNext() {
    Loaded& all = loaded();
    while (all.next != all.byPath.rend()) {
        const auto& [path, entry] = *all.next++;
        if (entry.built || path.starts_with("Samples/")) continue;  // players never see those
        Find(path);
        return true;
    }
    return false;
}

const Object* Templates::Find(const std::string& path) {
    Loaded& all = loaded();
    const auto known = all.byPath.find(path);
    if (known == all.byPath.end()) return nullptr;
    if (known->second.built) return known->second.object.get();
    known->second.built = true;  // one that contains itself finds nothing, which is reported there
    const std::string file = path + std::string(kEnding);
    if (const auto text = Resources::Read(all.folder + "/" + file)) {
        std::vector<std::string> mistakes;
        known->second.object = BuildFrom(file, *text, mistakes);
        Report(mistakes);
    }
    return known->second.object.get();
}

const Object* Templates::FindAnew(const std::string& path) {
    Loaded& all = loaded();
    if (!Resources::Read(all.folder + "/" + path + std::string(kEnding))) return nullptr;
    Entry& entry = all.byPath[path];
    if (!entry.object) entry.built = false;
    return Find(path);
}
bool Templates::IsBuilt(const std::string& path) {
    const auto known = loaded().byPath.find(path);
    return known == loaded().byPath.end() || known->second.built;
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
    all.source.clear();
    all.parts.Clear();
    all.byPath.clear();
    all.next = all.byPath.rend();
    all.usedKeys.clear();
    all.mistakes.clear();
    all.translations = {};
    Theme::Clear();
}

void Templates::SetTranslations(Translations translations) {
    Loaded& all = loaded();
    all.translations = std::move(translations);
    if (!all.source.empty() && !AreFrom(all.folder)) return;  // these are the texts of other templates
    std::vector<std::string> mistakes;
    CheckKeys(all.usedKeys, mistakes);
    Report(mistakes);
}

std::string Templates::Translate(const std::string& key) {
    const auto& find = loaded().translations.find;
    const auto text = find ? find(key) : std::nullopt;
    return text ? *text : key;
}
