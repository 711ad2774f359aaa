#include "ui/ContextUser.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"

void ContextUser::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

std::string ContextUser::Translate(std::string_view key) const {
    return globalContext->localisation->GetTranslation(key);
}
std::string ContextUser::Translate(std::string_view key, const std::vector<TextArgument>& args) const {
    return globalContext->localisation->GetFormattedTranslation(key, args);
}
