#include "social/OtherPlayerProfilePopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "schema/land_progress.h"
#include "social/FacebookPlayerDisplay.h"
#include "social/FriendsService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(OtherPlayerProfilePopup, facebookPlayerDisplay, starSignText, landText, starSignImage, visitLandButton)

void OtherPlayerProfilePopup::Init(const Shared<PlayerTO>& player) {
    AbstractPlayerProfilePopup::Init(player);
    const LocalisationRepository& texts = *globalContext->localisation;
    facebookPlayerDisplay->InitDependencies(*globalContext);
    facebookPlayerDisplay->Init(
        *globalContext->playerCache->GetPlayerData(PlayerService::CreatePlayerInfo(*player), false)->playerLandInfo);
    landText->SetText(texts.GetLandName(std::to_string(player->coreInfo->landProgress->landNumber)));
    const std::string sign = player->stats->starSign.empty() ? "Secret" : player->stats->starSign.str();
    starSignText->SetText(texts.GetTranslation(sign));
    starSignImage->object->SetActive(globalContext->uiService->SetSpriteImage("PlayerProfile", sign, *starSignImage));
    visitLandButton->SetAction<&OtherPlayerProfilePopup::VisitLand>(this);
}

void OtherPlayerProfilePopup::VisitLand() {
    const Ref<GlobalContext> context = globalContext;
    const Shared<PlayerTO> player = playerToDisplay;
    context->friendsService->VisitPlayerLand(player);
}
