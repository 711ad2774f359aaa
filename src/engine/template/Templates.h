// Loads UI templates: text files in our own notation (docs/templates.md). Every mistake is reported with file, line and
// column, what was expected and the nearest name; a template with a mistake still gives nothing, never half a screen.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace Templates {
void Load(const std::string& folder);     // theme.ui, theme/*.ui; and which templates there are
bool AreFrom(const std::string& folder);  // this one was loaded last
// Built when first asked for. "UI/MainDialog"; null when there is none or it has mistakes.
const Object* Find(const std::string& path);
const Object* FindAnew(const std::string& path);  // reads one again that was null, also a file that is new
bool IsBuilt(const std::string& path);            // or known to be none
bool BuildNext();  // one that nobody has asked for, so that it opens quickly; false: all are there
std::vector<std::string> Paths();
const std::vector<std::string>& Mistakes();  // "UI/Shop.ui:12:5: ..."
void Clear();

// For tests and tools: builds one template from text. Mistakes go to `mistakes`.
std::shared_ptr<Object> Build(const std::string& file, const std::string& text, std::vector<std::string>& mistakes);

// A template's texts "@Key" are looked up when its screen is created. Setting the translations checks all keys used.
struct Translations {
    std::function<std::optional<std::string>(const std::string& key)> find;
    std::function<std::vector<std::string>()> keys;
};
void SetTranslations(Translations translations);
std::string Translate(const std::string& key);  // the key itself when there is none
}  // namespace Templates
