#include "app/EnvBuildConfig.h"
#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"
#include "ui/settings/IconSelectionPopup.h"
#include "ui/settings/LocalPlayerProfilePopup.h"
#include "ui/settings/SettingsPopup.h"

LOOK_SAMPLE(Settings, "UI/Settings/SettingsPopup", [](GlobalContext& context, const std::string&) {
    ServiceSettings& services = context.buildConfig->services;
    services.supportAddress = "help@example.com";
    services.privacyPage = services.termsPage = services.followPage = "https://example.com";
    context.rootUI->Open<SettingsPopup>();
})
LOOK_SAMPLE(NameAndIcon, "UI/PlayerProfile/ChangePlayerNameIconPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<ChangePlayerNameIconPopup>(false); })
LOOK_SAMPLE(Profile, "UI/PlayerProfile/PlayerProfilePopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<LocalPlayerProfilePopup>(Action()); })
LOOK_SAMPLE(IconSelection, "UI/IconSelection/IconSelectionPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<IconSelectionPopup>(context.Config().tribeIcons, Callback<const std::string&>());
})
