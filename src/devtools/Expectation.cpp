#include "devtools/Expectation.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/scene/Object.h"
#include "engine/ui/Widgets.h"

namespace {

bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

// "Win 1,200 or 3M" is "Win # or #".
std::string WithoutNumbers(const std::string& text) {
    std::string rest;
    for (size_t i = 0; i < text.size(); ++i) {
        if (!IsDigit(text[i])) {
            rest += text[i];
            continue;
        }
        i = std::min(text.find_first_not_of("0123456789,.", i), text.size());
        const bool isShort = i < text.size() && std::string_view("KMBT").find(text[i]) != std::string_view::npos;
        if (!isShort) --i;
        rest += '#';
    }
    return rest;
}

std::string TextOfKey(const LocalisationRepository& texts, const std::string& expected, const std::string& argument) {
    const std::string key = expected.substr(1, expected.find(' ') - 1);
    return argument.empty() ? texts.GetTranslation(key) : texts.GetFormattedTranslation(key, argument);
}
std::string ArgumentOf(const std::string& expected) {
    const size_t end = expected.find(' ');
    return end == expected.npos ? "" : expected.substr(end + 1);
}

}  // namespace

std::string CheckExpectation(GameRun& run, const std::string& field, const std::string& expected) {
    Object* object = run.Find(field);
    if (!object) return run.Missing(field);
    const auto* image = object->Get<Image>();
    const std::string text = run.TextOf(*object);
    const std::string shown = text.empty() && image && image->GetSprite() ? image->GetSprite()->name : text;
    const std::string whole =
        expected.starts_with('@') ? TextOfKey(*run.Context().localisation, expected, ArgumentOf(expected)) : expected;
    const std::string_view start = std::string_view(whole).substr(0, whole.size() - whole.ends_with('*'));
    const bool isRight = whole.ends_with('*') ? shown.starts_with(start) : shown == start;
    return isRight ? "" : field + " shows '" + shown + "', expected '" + whole + "'";
}

std::string WithNewNumbers(GameRun& run, const std::string& field, const std::string& expected) {
    Object* object = run.Find(field);
    std::string shown = object ? run.TextOf(*object) : "", known = expected, key;
    if (expected.starts_with('@')) {
        constexpr const char* kPlace = "\x01";
        known = ArgumentOf(expected);
        key = expected.substr(0, expected.size() - known.size());
        const std::string around = TextOfKey(*run.Context().localisation, expected, kPlace);
        const size_t place = around.find(kPlace);
        if (known.empty() || place == around.npos) return {};
        const std::string before = around.substr(0, place), after = around.substr(place + 1);
        if (shown.size() < before.size() + after.size() || !shown.starts_with(before) || !shown.ends_with(after))
            return {};
        shown = shown.substr(before.size(), shown.size() - before.size() - after.size());
    }
    return !shown.empty() && WithoutNumbers(shown) == WithoutNumbers(known) ? key + shown : "";
}
