#include "app/LocalisationRepository.h"

#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/template/Templates.h"

LocalisationRepository::LocalisationRepository(Language language)
    : translation(protobuf::Make<TranslationConfiguration>()) {
    const std::string file = "localisation-" + protobuf::NameOf(language) + ".bytes";
    if (const auto bytes = Resources::Read(file)) {
        try {
            translation = protobuf::MessageReader::Read<TranslationConfiguration>(*bytes);
        } catch (const protobuf::ParseError& error) {
            Log::Write(Log::Error, file + ": " + error.what());
        }
    }
    Templates::SetTranslations({.find = [texts = translation](const std::string& key) -> std::optional<std::string> {
                                    const TranslationString* found = texts->label.Find(key);
                                    return found ? std::optional(found->translation.str()) : std::nullopt;
                                },
                                .keys =
                                    [texts = translation] {
                                        std::vector<std::string> keys;
                                        for (const TranslationString& label : texts->label)
                                            keys.push_back(label.id.str());
                                        return keys;
                                    }});
}

bool LocalisationRepository::TryGetTranslation(const std::string& translationId, std::string& text) const {
    const TranslationString* label = translation->label.Find(translationId);
    const auto* forms = label ? nullptr : translation->quantityDependentTranslations.Find(translationId);
    if (label && !label->translation.empty()) {
        text = label->translation.str();
    } else if (forms && !forms->defaultTranslation.empty()) {
        text = forms->defaultTranslation.str();
    } else {
        return false;
    }
    return true;
}

std::string LocalisationRepository::GetQuantityDependentTranslation(const std::string& translationId,
                                                                    int64_t quantity) const {
    const auto* forms = translation->quantityDependentTranslations.Find(translationId);
    if (!forms) return INVALID;
    for (const TranslationQuantity& form : forms->quantities) {
        if (form.minValue <= quantity && quantity <= form.maxValue) return form.translation.str();
    }
    return forms->defaultTranslation.str();
}

std::string LocalisationRepository::GetTranslation(const std::string& translationId) const {
    std::string text = INVALID;
    TryGetTranslation(translationId, text);
    return text;
}

std::string LocalisationRepository::GetFormattedTranslation(const std::string& translationId,
                                                            const std::vector<std::string>& args) const {
    return Format(GetTranslation(translationId), args);
}

std::string LocalisationRepository::Format(const std::string& format, const std::vector<std::string>& args) {
    std::string text;
    for (size_t at = 0; at < format.size(); ++at) {
        const size_t end = format[at] == '{' ? format.find('}', at) : format.npos;
        const std::string number = end == format.npos ? "" : format.substr(at + 1, end - at - 1);
        const bool isNumber = number.size() == 1 && number[0] >= '0' && number[0] <= '9';
        if (isNumber && static_cast<size_t>(number[0] - '0') < args.size()) {
            text += args[static_cast<size_t>(number[0] - '0')];
            at = end;
        } else {
            text += format[at];
        }
    }
    return text;
}
