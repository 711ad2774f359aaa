#include "events/base/EventDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "model/MetaGameService.h"
#include "social/boards/LeaderboardButton.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(EventDialog, titleText, endTimeDisplay, leaderboardButton, animator, closeButton, music)
UI_CALLS(EventDialog, CloseImmediate)
UI_TRIGGERS(EventDialog, animator, {"Close", {"CloseImmediate"}})

void EventDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    closeButton->SetAction<&EventDialog::Close>(this);
}

void EventDialog::ShowEvent(const MetaGameTemplate& event, Action whenClosed) {
    onClosed = Assured(std::move(whenClosed));
    if (music) globalContext->musicPlayer->PlayAudio(music, true);
    titleText->SetText(globalContext->localisation->GetMetaGameName(event.nameTextId.str(), false));
    endTimeDisplay->Init(MetaGameService::GetEndTime(*globalContext->player, globalContext->Config(), event,
                                                     globalContext->serverTime->NowMs()),
                         *globalContext);
    if (LeaderboardButton* place = leaderboardButton.get()) {
        place->InitDependencies(*globalContext);
        place->Init(event);
    }
}

void EventDialog::Close() {
    if (std::exchange(closing, true)) return;
    animator->SetTrigger("Close");
}
void EventDialog::OnClosed() {
    if (music) globalContext->musicPlayer->PlayGameMusic();
    std::exchange(onClosed, {})();
}
void EventDialog::OnFrame(float) {
    if (globalContext && globalContext->rootUI->IsTopDialog(GetDialogID())) CheckForEscKey();
}

std::string EventDialog::Translate(const char* key) const {
    return globalContext->localisation->GetTranslation(key);
}
