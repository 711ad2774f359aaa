// The way to another player's land: clouds close over the main screen, the crab rides by, and they open on the screen
// that was made ready behind them.
//
//     rootUI->OpenFrom<AttackLoadingDialog>("UI/AttackingPlayers/RaidLoadingDialog", target->landProgress->landNumber,
//                                           Action::To<&RaidDialog::OnLoaded>(this));
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class AttackLoadingDialog final : public GameUIDialog {
    UI_COMPONENT(AttackLoadingDialog, GameUIDialog)
public:
    // The action always comes, while the screen is still covered. Land 0: there is none to load.
    void Init(int landNumber, Action onAttackDialogLoaded);
    void SetWaiting(bool waits) { isWaiting = waits; }  // the clouds stay closed for as long
    void GetGameScreenReady();

private:
    Routine Animate(int landNumber);

    Ref<Animator> animator;
    float animationLength = 2;  // seconds that the clouds stay closed, at least
    bool isWaiting = false;

    Action onAttackDialogLoaded;
};
