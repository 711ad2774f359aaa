#include "ui/settings/SettingsPopup.h"

#include "analytics/LocalNotificationService.h"
#include "app/EnvBuildConfig.h"
#include "app/GameReloader.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/SecureStorage.h"
#include "engine/core/Assured.h"
#include "engine/device/System.h"
#include "engine/net/Http.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Toggle.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/lands.h"
#include "schema/player_audits.h"
#include "ui/ConfirmationPopup.h"
#include "ui/LanguageSelectionPopup.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/main/MenuEntry.h"
#include "ui/settings/GridColorSwatch.h"

UI_TEMPLATE(SettingsPopupItem, label, toggle)
UI_TEMPLATE(SettingsPopup, musicSetting, soundEffectSetting, attackNotificationSetting, generalNotificationSetting,
            languageDropdown, supportButton, termsConditionsButton, privacyButton, facebookButton, versionButton,
            gridColorButton, gridSwatchButton, gridColorSwatch, colorSelectionBubble, colorSwatchParent,
            colorSwatchTemplate, androidBundleVersionCode, popupResetDialogAmount)

namespace {

void SaveSettings(GlobalContext& context, const Shared<PlayerSettingsTO>& settings) {
    if (!context.player || !context.gameRpcService) return;
    const auto change = std::make_shared<SaveSettingsAuditChange>();
    change->audit.settings = settings->Clone();
    Enact(context, change);
}

}  // namespace

void SettingsPopupItem::Init(const std::string& labelText, bool toggleOn, Callback<bool> onSettingChanged) {
    label->SetText(labelText);
    toggle->SetOnSilently(toggleOn);
    toggle->onChanged.Set(std::move(onSettingChanged));
}

void SettingsPopup::Init() {
    settingsTO = globalContext->player->gameData->playerSettings;
    if (!settingsTO) settingsTO = protobuf::Make<PlayerSettingsTO>();
    InitSwitch(*musicSetting, "Settings_Music", &PlayerSettingsTO::musicOn);
    InitSwitch(*soundEffectSetting, "Settings_SoundEffects", &PlayerSettingsTO::soundEffectsOn);
    InitSwitch(*attackNotificationSetting, "Settings_AttackNotifications", &PlayerSettingsTO::attackNotifications);
    InitSwitch(*generalNotificationSetting, "Settings_GeneralNotifications", &PlayerSettingsTO::generalNotifications);
    InitLanguages();
    InitColors();
    const ServiceSettings& services = globalContext->buildConfig->services;
    InitLink(*supportButton, services.supportAddress.empty() ? "" : SupportMail());
    InitLink(*termsConditionsButton, services.termsPage);
    InitLink(*privacyButton, services.privacyPage);
    InitLink(*facebookButton, services.followPage);
    versionButton->SetLabelText(Translate("Settings_CurrentVersion", System::AppVersion() + BuildCode()));
    versionButton->SetAction<&SettingsPopup::OnVersionClicked>(this);
    const auto save = [context = globalContext, playerId = globalContext->player->playerId, settings = settingsTO] {
        if (context->player->playerId != playerId) return;  // somebody else has logged in meanwhile
        SaveSettings(*context, settings);
    };
    AddCloseAction(Assured({globalContext.get(), save}));
}

void SettingsPopup::InitSwitch(SettingsPopupItem& item, const char* labelKey, bool PlayerSettingsTO::*setting) {
    item.Init(Translate(labelKey), (*settingsTO).*setting,
              {this, [this, setting](bool on) {
                   (*settingsTO).*setting = on;
                   SaveSettings(*globalContext, settingsTO);  // at once: the player may leave the game right here
                   // The switch may be that of notifications.
                   globalContext->localNotificationService->ProcessNotifications();
               }});
}

void SettingsPopup::InitLanguages() {
    std::vector<std::string> names;
    languageLabelList.clear();
    for (const auto& [language, name] : LanguageSelectionPopup::Offered(*globalContext)) {
        languageLabelList.push_back(language);
        names.push_back(name);
    }
    const auto current =
        std::find(languageLabelList.begin(), languageLabelList.end(), globalContext->localisation->GetLanguage());
    languageDropdown->SetOptions(std::move(names));
    languageDropdown->SetValueSilently(static_cast<int>(current - languageLabelList.begin()));
    languageDropdown->onChanged.Set(Callback<int>::To<&SettingsPopup::OnLanguageChosen>(this));
}
void SettingsPopup::OnLanguageChosen(int index) {
    if (index < 0 || index >= static_cast<int>(languageLabelList.size())) return;
    LanguageSelectionPopup::ChangeLanguage(*globalContext, languageLabelList[index], *this);
}

// ---- Colours of the merge board

void SettingsPopup::InitColors() {
    for (const LandGridColorsSetTemplate* set : globalContext->Config().GetSortedGridColorSetTemplates()) {
        colorSwatches.push_back(colorSwatchTemplate.Instantiate(colorSwatchParent.get()));
        colorSwatches.back()->Init(*set, *globalContext, Callback<int>::To<&SettingsPopup::ChangeMergeGridColor>(this));
    }
    for (const auto& opener : {gridColorButton, gridSwatchButton}) {
        opener->SetAction<&SettingsPopup::ShowColorSelection>(this);
    }
    ShowSelectedColor();
}
void SettingsPopup::ShowColorSelection() {
    colorSelectionBubble->SetActive(!colorSelectionBubble->IsActive());
}
void SettingsPopup::ChangeMergeGridColor(int colorSetId) {
    if (globalContext->gameLogicHandler->SetMergeGridColors(colorSetId)) ShowSelectedColor();
}
void SettingsPopup::ShowSelectedColor() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const auto* chosen = PlayerService::GetSelectedColorSet(core, globalContext->Config());
    if (chosen) gridColorSwatch->SetColor(chosen->GetDisplayColor(core, globalContext->Config()));
    colorSelectionBubble->SetActive(false);
    for (const auto& swatch : colorSwatches) {
        swatch->ShowAsSelectedColor(chosen && swatch->colorSetTemplateId() == chosen->id);
    }
}

void SettingsPopup::InitLink(CustomButton& button, const std::string& address) {
    button.object->SetActive(!address.empty());
    button.SetAction(Action(&button, [address] { System::OpenAddress(address); }));
}

// Without the ids of guests and of Apple's accounts, which would open the game to whoever reads the mail.
std::string SettingsPopup::SupportMail() const {
    const LocalisationRepository& texts = *globalContext->localisation;
    const PlayerTO& player = *globalContext->player;
    const auto asItIs = [](std::string text) { return Markup{std::move(text)}; };  // a mail has no tags
    std::string id = player.playerId.str();
    const std::string facebookId = globalContext->secureStorage->GetFacebookId();
    if (!facebookId.empty()) id += " (facebookId:" + facebookId + ")";
    const std::string body = texts.GetFormattedTranslation(
        "SupportEmailBody", asItIs(id), asItIs(GetPlayerName(texts, player)), System::AppVersion(),
        asItIs(System::OsName()), asItIs(System::DeviceModel()), BuildCode());
    return "mailto:" + globalContext->buildConfig->services.supportAddress + "?" +
           Http::Query({{"subject", Translate("SupportEmailSubject")}, {"body", body}});
}

void SettingsPopup::OnVersionClicked() {
    const RootConfig& root = *globalContext->Config().root;
    const int needed = root.versionTextClickTimes < 1 ? popupResetDialogAmount : root.versionTextClickTimes;
    if (++clickAmount != needed || !root.versionTextActionEnable) return;
    clickAmount = 0;
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        Translate("Setting_Reset_Game"), Translate("Standard_OK"), Translate("Standard_No"),
        Action::To<&GameReloader::EraseGame>(globalContext->gameReloader.get()), Action());
}

MENU_ENTRY(settingsButton, {.label = "MainMenu_Settings",
                            .open = [](GlobalContext& context) { context.rootUI->Open<SettingsPopup>(); }})
MENU_ENTRY(communityButton,
           {.label = "Standard_Community",
            .open = [](GlobalContext& context) { System::OpenAddress(context.buildConfig->services.communityPage); },
            .isOffered =
                [](const GlobalContext& context) { return !context.buildConfig->services.communityPage.empty(); },
            .leavesGame = true})
