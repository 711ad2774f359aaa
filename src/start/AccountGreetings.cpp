// What greets players for the account that they have, or lack.
#include "app/LocalisationRepository.h"
#include "model/PlayerService.h"
#include "schema/land_progress.h"
#include "social/FacebookService.h"
#include "start/MockLoginSequence.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

static void WarnOfOtherDevice(GlobalContext& context) {
    if (!context.playerService->duplicateLogin) return;
    const auto warn = [&context](const Action& whenClosed) {
        context.rootUI->Say(context.localisation->GetTranslation("Warning_AnotherActiveDeviceMessage"), whenClosed);
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), warn});
}
GREETING(10, WarnOfOtherDevice)

// Offline there is no account to keep.
static void InviteToConnect(GlobalContext& context) {
    const PlayerTO& player = *context.player;
    if (player.playerId == MockLoginSequence::PlayerId || player.coreInfo->landProgress->landNumber <= 1 ||
        FacebookService::IsFacebookLinked(*player.coreInfo)) {
        return;
    }
    const auto invite = [&context](const Action& whenClosed) {
        context.facebookService->OpenFacebookLoginDialog(whenClosed, false, whenClosed);
    };
    context.dialogQueue->Invite(Invitation::Account, {&context, invite});
}
GREETING(80, InviteToConnect)
