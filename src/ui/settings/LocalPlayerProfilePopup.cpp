#include "ui/settings/LocalPlayerProfilePopup.h"

#include "app/GameRpcService.h"
#include "engine/core/Assured.h"
#include "engine/ui/Button.h"
#include "model/PlayerHelper.h"
#include "model/TribeHelper.h"
#include "net/AuditChange.h"
#include "net/Commands.h"
#include "net/Enact.h"
#include "schema/player_audits.h"
#include "ui/FacebookLoginOfferBase.h"
#include "ui/ProfilePicture.h"
#include "ui/RootUI.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"
#include "ui/settings/LocalPlayerDisplay.h"
#include "ui/widgets/controls/CustomDropdown.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"

UI_TEMPLATE(LocalPlayerProfilePopup, localPlayerDisplay, tribeInfoDisplay, genderDropdown, starSignDropdown,
            facebookLogin, playerIconButton)
UI_CALLS(LocalPlayerProfilePopup, EditPlayer)

static void SaveProfile(GlobalContext& context, const PlayerTO& player) {
    if (!context.gameRpcService) return;
    const auto change = std::make_shared<SavePlayerProfileInfoAuditChange>();
    change->audit.gender = player.stats->gender;
    change->audit.sign = player.stats->starSign;
    Enact(context, change);
}

void LocalPlayerProfilePopup::Init(Action onPlayerNameOrIconChanged) {
    AbstractPlayerProfilePopup::Init(globalContext->player);
    whenPlayerChanged = std::move(onPlayerNameOrIconChanged);
    localPlayerDisplay->InitDependencies(*globalContext);
    ShowPlayer();
    ShowTribe();
    facebookLogin->Init(*globalContext, Action::To<&LocalPlayerProfilePopup::OnPlayerChanged>(this));

    const auto init = [this](CustomDropdown& dropdown, const std::string& chosen, Callback<const std::string&> choose) {
        dropdown.InitDependencies(*globalContext);
        dropdown.Init(
            {.onItemSelected = std::move(choose), .iconSheetName = "PlayerProfile", .selectedItemName = chosen});
    };
    using Choice = Callback<const std::string&>;
    init(*genderDropdown, playerToDisplay->stats->gender.str(),
         Choice::To<&LocalPlayerProfilePopup::OnGenderChosen>(this));
    init(*starSignDropdown, playerToDisplay->stats->starSign.str(),
         Choice::To<&LocalPlayerProfilePopup::OnStarSignChosen>(this));
    const auto save = [context = globalContext, player = playerToDisplay] {
        if (context->player->playerId != player->playerId) return;  // somebody else has logged in meanwhile
        SaveProfile(*context, *player);
        if (context->gameRpcService) {
            context->gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());  // friends see it at once
        }
    };
    AddCloseAction(Assured({globalContext.get(), save}));
}

void LocalPlayerProfilePopup::ShowTribe() {
    const PlayerTO& player = *std::as_const(playerToDisplay);
    const TribeTO* tribe = PlayerHelper::IsPlayerInTribe(*player.coreInfo, globalContext->Config())
                               ? player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId)
                               : nullptr;
    const bool isKnown = tribe && tribe->tribeBasicInfo;
    tribeInfoDisplay->object->SetActive(isKnown);
    tribeInfoDisplay->InitDependencies(*globalContext);
    if (isKnown) tribeInfoDisplay->Init(*TribeHelper::HeadNow(*tribe, player));
}

void LocalPlayerProfilePopup::EditPlayer() {
    auto* popup = globalContext->rootUI->OpenAbove<ChangePlayerNameIconPopup>(false);
    if (popup) popup->AddCloseAction(Action::To<&LocalPlayerProfilePopup::OnPlayerChanged>(this));
}
// The social network's picture is nothing to choose.
void LocalPlayerProfilePopup::ShowPlayer() {
    localPlayerDisplay->Init(*playerToDisplay);
    playerIconButton->SetInteractable(!OwnFacebookPlayer(*globalContext));
}
void LocalPlayerProfilePopup::OnPlayerChanged() {
    ShowPlayer();
    whenPlayerChanged();
}

// Raids of others may change balances and numbers while the player reads.
void LocalPlayerProfilePopup::PlayerCurrencyChanged(CurrencyType) {
    localPlayerDisplay->Init(*playerToDisplay);
    InitStats();
}

void LocalPlayerProfilePopup::OnGenderChosen(const std::string& gender) {
    playerToDisplay->stats->gender = gender;
    SaveProfile(*globalContext, *playerToDisplay);  // at once: the player may leave the game right here
    RefreshPlayerGender();
}
void LocalPlayerProfilePopup::OnStarSignChosen(const std::string& starSign) {
    playerToDisplay->stats->starSign = starSign;
    SaveProfile(*globalContext, *playerToDisplay);
}
