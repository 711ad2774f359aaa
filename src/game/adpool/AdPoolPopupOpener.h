// The main screen's button of the day's video treats. It counts those that can be taken, and merges that bring one
// nearer send it a token.
#pragma once

#include "engine/core/Geometry.h"
#include "ui/DialogOpener.h"

class CountBadge;
class MergeGridItemViewBase;
class TokenDispenser;

class AdPoolPopupOpener final : public DialogOpener {
    UI_COMPONENT(AdPoolPopupOpener, DialogOpener)
public:
    void Refresh() override;
    void HideFor(const Object* announcement);  // hides the button until the announcement is gone; null: shows it again

private:
    void InitDialogOpener() override;
    void OnItemLevelUp(MergeGridItemViewBase& merged);
    void OnItemMoved(MergeGridItemViewBase& moved);
    void SendToken();
    void ReceiveToken();
    int64_t PointsToday() const;

    Ref<Animator> animator;
    Ref<SimpleAnimation> tokenReceivedAnimation;
    Ref<CountBadge> notificationDot;

    Ref<const Object> announcement;
    Ref<TokenDispenser> tokenDispenser;
    Vec2 placeOfMerge;
    int64_t adCurrencyAmount = 0;  // the day's points for which tokens have flown
};
