#include "social/OtherPlayerProfilePopup.h"

#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/maps/WorldMapDialog.h"
#include "model/PlayerService.h"
#include "schema/land_progress.h"
#include "social/FriendChatPopup.h"
#include "social/FriendsPopup.h"
#include "social/base/FriendsService.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"

UI_TEMPLATE(OtherPlayerProfilePopup, facebookPlayerDisplay, tribeInfoDisplay, starSignText, landText, starSignImage,
            addButton, messageButton, removeFriendButton)
UI_CALLS(OtherPlayerProfilePopup, VisitLand)

void OtherPlayerProfilePopup::Show(GlobalContext& context, const Shared<PlayerTO>& player) {
    context.rootUI->OpenAbove<OtherPlayerProfilePopup>(player);
}

void OtherPlayerProfilePopup::Init(const Shared<PlayerTO>& player) {
    AbstractPlayerProfilePopup::Init(player);
    const LocalisationRepository& texts = *globalContext->localisation;
    facebookPlayerDisplay->InitDependencies(*globalContext);
    facebookPlayerDisplay->Init(
        *globalContext->playerCache->GetPlayerData(PlayerService::CreatePlayerInfo(*player), false)->playerLandInfo);
    ShowTribe();
    landText->SetText(NameOfLand(player->coreInfo->landProgress->landNumber, *globalContext));
    const std::string sign = player->stats->starSign.empty() ? "Secret" : player->stats->starSign.str();
    starSignText->SetText(texts.GetTranslation(sign));
    starSignImage->object->SetActive(globalContext->uiService->SetSpriteImage("PlayerProfile", sign, *starSignImage));
    addButton->SetAction<&OtherPlayerProfilePopup::AddPlayerAsFriend>(this);
    messageButton->SetAction<&OtherPlayerProfilePopup::SendMessageToPlayer>(this);
    removeFriendButton->SetAction<&OtherPlayerProfilePopup::RemovePlayerAsFriend>(this);
    globalContext->friendsService->onNewFriend.Add<&OtherPlayerProfilePopup::InitButtons>(this);
    InitButtons();
}

void OtherPlayerProfilePopup::ShowTribe() {
    const auto& membership = std::as_const(*playerToDisplay->coreInfo).playerTribeInfo;
    const bool isKnown = membership && !membership->tribeIcon.empty();
    tribeInfoDisplay->object->SetActive(isKnown);
    if (!isKnown) return;
    TribeBasicInfo tribe;
    tribe.tribeName = membership->tribeName;
    tribe.tribeIcon = membership->tribeIcon;
    tribeInfoDisplay->InitDependencies(*globalContext);
    tribeInfoDisplay->Init(tribe);
}

// Friends of the social network alone can be asked, too: only then can they be written to.
void OtherPlayerProfilePopup::InitButtons() {
    FriendsService& friends = *globalContext->friendsService;
    const std::string id = playerToDisplay->playerId.str();
    const bool isFriend = friends.IsInGameFriend(id);
    addButton->object->SetActive(!isFriend);
    friends.ShowAddButton(*addButton, id);
    messageButton->object->SetActive(isFriend);
    removeFriendButton->object->SetActive(isFriend);
}

void OtherPlayerProfilePopup::AddPlayerAsFriend() {
    FriendsService& friends = *globalContext->friendsService;
    friends.SendPlayerInvite({}, {playerToDisplay->playerId.str()});
    if (friends.friendsPopup) friends.friendsPopup->SetFriendsTabDirty();
    InitButtons();
    globalContext->rootUI->ShowTopSuccess(Translate("FriendsDialog_RequestSent"));
}

void OtherPlayerProfilePopup::SendMessageToPlayer() {
    globalContext->rootUI->OpenAbove<FriendChatPopup>(PlayerService::CreatePlayerInfo(*playerToDisplay));
}

void OtherPlayerProfilePopup::RemovePlayerAsFriend() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string name = GetPlayerName(texts, *playerToDisplay);
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        texts.GetFormattedTranslation("FriendsDialog_RemoveFriend_Confirmation", name),
        Action::To<&OtherPlayerProfilePopup::Remove>(this), Action());
}
void OtherPlayerProfilePopup::Remove() {
    globalContext->friendsService->RemoveFriend(playerToDisplay->playerId.str());
    Close();
}

void OtherPlayerProfilePopup::VisitLand() {
    const Ref<GlobalContext> context = globalContext;
    const Shared<PlayerTO> player = playerToDisplay;
    context->friendsService->VisitPlayerLand(player);
}
void FriendsService::VisitPlayerLand(const Shared<PlayerTO>& player) {
    WorldMapDialog::ShowMapOf(globalContext, player);
}
