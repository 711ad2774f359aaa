// The ladder and the piggy bank on the main screen.
#pragma once

#include "events/base/MetaGameButtonUpdater.h"

// Tells that the next step costs nothing.
class LadderMetaGameButtonUpdater final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(LadderMetaGameButtonUpdater, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override;
};

// Tells when there is more inside than at the last look, and opens by itself when it has become full.
class PiggyBankButtonUpdater final : public MetaGameButtonUpdater {
    UI_COMPONENT(PiggyBankButtonUpdater, MetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void UpdateProgressBar() override;
    bool HasNotifications() const override { return notificationDot->IsActive(); }

protected:
    void OnDialogOpened() override;

private:
    int32_t PointsOfReachedGoal() const;  // 0: none
    bool IsFull() const;

    Ref<Object> notificationDot;

    int32_t previousGoal = 0;
};
