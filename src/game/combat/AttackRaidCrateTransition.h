// Covers the screen for a change behind it, as when a raid is left, and shows what crates were won: the first one flies
// to its place on the merge board, or to the holder beside it. The record has them all before.
//
//     rootUI->Open<AttackRaidCrateTransition>(Action::To<&RaidDialog::OnOutOfSight>(this), crates, whenOver);
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class MergePage;
class ScreenTransitionEvents;
class UIPositionAnimator;

class AttackRaidCrateTransition final : public GameUIDialog {
    UI_COMPONENT(AttackRaidCrateTransition, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/AttackRaidCrateTransitionDialog";

    bool LeavesBalances() const override { return true; }

    // Both actions always run: the first closes the caller's screen and, for crates, opens the page of the board.
    void Init(Action midTransitionAction, const protobuf::MessageList<MergeItemTO>& rewardCrates,
              Action endTransitionAction);

protected:
    void OnDestroyed() override { LetGoOfBoard(); }

private:
    void OnMidTransition();
    void OnTransitionAnimFinished();
    Routine BringCrate();
    Object* PictureOnBoard() const;  // null: the crate waits in the holder
    void LetGoOfBoard();
    void End();

    Ref<ScreenTransitionEvents> screenTransitionEvents;
    Ref<UIPositionAnimator> crateUIAnimator;
    Ref<SimpleAnimation> crateSquashSimpleAnim;
    Ref<Image> crateImage;

    Ref<MergePage> mergePage;   // while the crate is on its way there
    Shared<MergeItemTO> crate;  // the first one; empty: there are none
    Ref<Object> hiddenPicture;
    Action whenCovered, whenOver;
    bool uncovered = false;
};
