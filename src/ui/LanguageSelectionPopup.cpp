#include "ui/LanguageSelectionPopup.h"

#include "app/GameReloader.h"
#include "app/LocalisationRepository.h"
#include "app/SecureStorage.h"
#include "codec/Codec.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/player_audits.h"
#include "ui/RootUI.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LanguagePopupElement, button, graphicChanger, alternateText)
UI_TEMPLATE(LanguageSelectionPopup, languageItemPrefab, languageItemParent)

void LanguagePopupElement::Init(const std::string& label, bool isCurrent, Action onClicked) {
    button->SetLabelText(label);
    alternateText->SetText(label);
    graphicChanger->SetActive(isCurrent);
    button->SetAction(std::move(onClicked));
}

std::map<Language, std::string> LanguageSelectionPopup::Offered(const GlobalContext& context) {
    std::map<Language, std::string> labels;
    for (const TranslationDisplayItem& item : context.Config().root->translationDisplayItems) {
        if (const auto language = protobuf::Parse<Language>(item.language)) labels[*language] = item.displayName;
    }
    return labels;
}

void LanguageSelectionPopup::Init(const std::map<Language, std::string>& languageLabels) {
    for (const auto& old : languageItemParent->Children()) old->Destroy();
    for (const auto& [language, label] : languageLabels) {
        auto* item = languageItemPrefab.Instantiate(languageItemParent.get());
        item->Init(label, language == globalContext->localisation->GetLanguage(),
                   {this, [this, chosen = language] { SelectLanguage(chosen); }});
    }
}

void LanguageSelectionPopup::SelectLanguage(Language newLanguage) {
    ChangeLanguage(*globalContext, newLanguage, *this);
}

void LanguageSelectionPopup::ChangeLanguage(GlobalContext& context, Language newLanguage, UIPopup& chosenIn) {
    if (newLanguage == context.localisation->GetLanguage()) return;
    const bool isInGame = context.player && context.gameRpcService;
    if (isInGame) {
        const auto change = std::make_shared<SaveLanguageAuditChange>();
        change->audit.language = newLanguage;
        Enact(context, change);
    }
    context.secureStorage->SetUserLanguage(protobuf::NameOf(newLanguage));
    context.localisation->SetLanguage(newLanguage);
    chosenIn.Close();
    if (isInGame) {
        context.gameReloader->ReLoginGame();
    } else {
        context.gameReloader->ReShowLoginPage();
    }
}
