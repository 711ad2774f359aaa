#include "ui/settings/LocalPlayerDisplay.h"

#include "app/GlobalContext.h"
#include "app/Names.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "services/OutsideServices.h"
#include "ui/ProfilePicture.h"
#include "ui/UIService.h"

UI_TEMPLATE(LocalPlayerDisplay, profileImage, playerNameText, playerCurrencyAmountText)

void LocalPlayerDisplay::Init(PlayerTO& localPlayer) {
    const GlobalContext& context = *globalContext;
    PlayerCoreTO& core = *localPlayer.coreInfo;
    if (Text* name = playerNameText.get()) {
        const std::string shown = GetPlayerName(*context.localisation, localPlayer);
        name->SetText(context.outsideServices->profanityFilter->Clean(shown));
    }
    if (Image* picture = profileImage.get()) {
        const std::string icon =
            PlayerService::GetPlayerProfileIconName(core.playerIcon, context.Config(), localPlayer.playerId);
        context.uiService->SetSpriteImage("PlayerProfile", icon, *picture);
        showing.Stop();
        if (const auto known = OwnFacebookPlayer(context))
            showing = StartLastingRoutine(ShowProfilePicture(globalContext, known, picture));
    }
    if (Text* amount = playerCurrencyAmountText.get()) {
        amount->SetText(CurrencyHelper::FormatCurrencyAmount(
            context.playerCurrencyService->GetShownAmount(core, CurrencyType::Standard)));
    }
}
