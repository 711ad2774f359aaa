// Looking texts up, and the keys of what the game names.
#include "app/LocalisationRepository.h"
#include "schema/board.h"
#include "schema/currency.h"
#include "schema/model_types.h"

const protobuf::Str* LocalisationRepository::FindText(const TranslationConfiguration& texts, std::string_view id) {
    const TranslationString* label = texts.label.Find(id);
    if (label && !label->translation.empty()) return &label->translation;
    const QuantityDependentTranslationString* forms = texts.quantityDependentTranslations.Find(id);
    return forms && !forms->defaultTranslation.empty() ? &forms->defaultTranslation : nullptr;
}

bool LocalisationRepository::TryGetTranslation(std::string_view translationId, std::string& text) const {
    const protobuf::Str* found = FindText(*translation, translationId);
    if (found) text = found->str();
    return found != nullptr;
}
std::string LocalisationRepository::GetTranslation(std::string_view translationId) const {
    const protobuf::Str* found = FindText(*translation, translationId);
    return found ? found->str() : INVALID;
}

std::string LocalisationRepository::GetTranslation(std::string_view prefix, std::string_view id) const {
    return GetTranslation(std::string(prefix).append(id));
}
std::string LocalisationRepository::GetCurrencyName(std::string_view currencyId, int64_t amount) const {
    return GetQuantityDependentTranslation(CurrencyNamePrefix + std::string(currencyId), amount);
}
std::string LocalisationRepository::GetPetUsedMessage(std::string_view petId) const {
    return GetFormattedTranslation(PetUsedMessageFormatPrefix + std::string(petId), GetPetName(petId));
}
std::string LocalisationRepository::FormatCurrencyAmount(const std::string& currencyName,
                                                         const std::string& formattedCurrencyAmount) const {
    return GetFormattedTranslation(CurrencyFormat, formattedCurrencyAmount, currencyName);
}
std::string LocalisationRepository::GetQuantityDependentTranslation(std::string_view translationId,
                                                                    int64_t quantity) const {
    const auto* forms = translation->quantityDependentTranslations.Find(translationId);
    if (!forms) return INVALID;
    for (const TranslationQuantity& form : forms->quantities) {
        if (form.minValue <= quantity && quantity <= form.maxValue) return form.translation.str();
    }
    return forms->defaultTranslation.str();
}

void LocalisationRepository::AddMockTranslation(const std::string& translationId,
                                                const std::string& translationString) {
    Shared<TranslationString> label = protobuf::Make<TranslationString>();  // all languages may share the old one
    label->id = translationId;
    label->translation = translationString;
    translation->label.Put(translationId, label);
}

std::string LocalisationRepository::GetFormattedTranslation(std::string_view formatID,
                                                            const std::vector<TextArgument>& args) const {
    return FormatText(GetTranslation(formatID), args, cultureInfo);
}

// ---- Names

std::string LocalisationRepository::GetMetaGameName(std::string_view nameTextId, bool includeFormatting) const {
    std::string name = GetTranslation(std::string(nameTextId) + MetaGameTitleSuffix);
    if (includeFormatting) return name;
    std::erase(name, '~');
    std::replace(name.begin(), name.end(), '\n', ' ');
    return name;
}

std::string LocalisationRepository::GetGameStateName(GameState gameState) const {
    switch (gameState) {
        case GameState::Attack:
            return GetTranslation("MetaGame_Attack");
        case GameState::DoubleAttackOne:
        case GameState::DoubleAttackTwo:
            return GetTranslation("MetaGame_DoubleAttack");
        case GameState::Steal:
            return GetTranslation("MetaGame_Raid");
        default:
            return INVALID;
    }
}

std::string LocalisationRepository::GetMergeItemName(const ItemLevelTemplate& mergeItemTemplate) const {
    const std::string id = mergeItemTemplate.groupIdAndLevel.str();
    return GetTranslation(MergeItemNamePrefix + id.substr(0, id.find('-')));
}
std::string LocalisationRepository::GetMergeItemNameAndLevel(const ItemLevelTemplate& mergeItemTemplate) const {
    const std::string id = mergeItemTemplate.groupIdAndLevel.str();
    const size_t hyphen = std::min(id.find('-'), id.size());
    return GetFormattedTranslation(MergeItemLevelFormat, id.substr(0, hyphen),
                                   id.substr(std::min(hyphen + 1, id.size())));
}
