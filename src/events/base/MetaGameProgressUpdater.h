// Turns what the player has collected in the running events into reward levels, and shows each claimed level's rewards
// as they fly out of the event's button. It belongs to the main screen's event buttons, which tell it of every gain.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "model/EventClaims.h"

class MetaGameProgressDisplayManager;

class MetaGameProgressUpdater final : public Component {
    UI_COMPONENT(MetaGameProgressUpdater, Component)
public:
    void Init(GlobalContext& context, MetaGameProgressDisplayManager& buttons);  // forgets the events it had
    void AddMetaGameToUpdate(const MetaGameTemplate& event);

    // Claims at once; the rewards are shown once no token flies any more. True: something was claimed. The first action
    // comes with each level that has been shown, the other one after all of them, also when there was none.
    bool UpdateProgress(Action onLevelRewardClaimed, Action onAllRewardsClaimed);
    bool isAnimatingCurrency() const { return animatingCurrencyCount > 0; }

private:
    struct Claim {
        std::string eventId;
        ClaimedLevels levels;
    };
    Routine ShowClaims(std::vector<Claim> claims, Action onLevel, Action onAll);

    Ref<GlobalContext> globalContext;
    Ref<MetaGameProgressDisplayManager> displayManager;
    std::vector<std::string> metaGamesToUpdate;  // ids, in the order in which they were added
    int animatingCurrencyCount = 0;
};
