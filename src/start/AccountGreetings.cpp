// What greets players for the account that they have, or lack.
#include "app/LocalisationRepository.h"
#include "model/PlayerService.h"
#include "social/base/FacebookService.h"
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

static void InviteToConnect(GlobalContext& context) {
    if (context.LandNumber() <= 1 || !context.facebookService->MayInvite()) return;
    const auto invite = [&context](const Action& whenClosed) {
        context.facebookService->OpenFacebookLoginDialog(whenClosed, false, whenClosed);
    };
    context.dialogQueue->Invite(Invitation::Account, {&context, invite});
}
GREETING(80, InviteToConnect)
