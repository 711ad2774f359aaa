// The event's button: the spins that can be used, or that the game is complete.
#pragma once

#include "events/base/MetaGameButtonUpdater.h"

class PlatformMetaGameButton final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(PlatformMetaGameButton, NotificationMetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void UpdateProgressBar() override;

protected:
    int64_t NotificationNumber() const override;

private:
    bool IsComplete() const;
    void RefreshCompleteState() { completeText->SetActive(IsComplete()); }

    Ref<Object> completeText;  // covers the time
};
