// Texts by key, in the player's language.
#pragma once

#include <string>
#include <vector>

#include "schema/translation.h"

class LocalisationRepository {
public:
    explicit LocalisationRepository(Language language);

    bool TryGetTranslation(const std::string& translationId, std::string& translation) const;
    std::string GetTranslation(const std::string& translationId) const;  // "Missing Text" when there is none
    std::string GetQuantityDependentTranslation(const std::string& translationId, int64_t quantity) const;

    // {0}, {1} ... in the text are replaced by the arguments.
    std::string GetFormattedTranslation(const std::string& translationId, const std::vector<std::string>& args) const;
    template <class... Args>
    std::string GetFormattedTranslation(const std::string& translationId, const Args&... args) const {
        return GetFormattedTranslation(translationId, std::vector<std::string>{ToText(args)...});
    }

    static std::string Format(const std::string& format, const std::vector<std::string>& args);  // of any text

    static constexpr const char* INVALID = "Missing Text";

private:
    static std::string ToText(const std::string& text) { return text; }
    static std::string ToText(const char* text) { return text; }
    template <class Number>
    static std::string ToText(const Number& number) {
        return std::to_string(number);
    }

    Shared<TranslationConfiguration> translation;
};
