#include "game/combat/AttackRaidService.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void AttackRaidService::ChangeGameStateWithMultiplier(GameState newState, int, Action onStateComplete,
                                                      TargetPlayerDisplay*) {
    if (newState != GameState::Base) {
        const LocalisationRepository& texts = *globalContext.localisation;
        if (MainDialog* main = globalContext.rootUI->GetMainDialog()) {
            main->ShowMessage(texts.GetGameStateName(newState) + ": " + texts.GetTranslation("ComingSoon_Title"));
        }
    }
    onStateComplete();
}
