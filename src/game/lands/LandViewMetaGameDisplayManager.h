// Shows what an event pays for building: an item flies from the building into a crate, and what the next land brings
// has a bonus. Both are granted by then.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/events.h"
#include "ui/widgets/lists/ObjectPool.h"

class BonusAnimation;
class IconPositionAnimator;

class LandViewMetaGameDisplayManager final : public Component {
    UI_COMPONENT(LandViewMetaGameDisplayManager, Component)
public:
    void Init(GlobalContext& context);
    // False: no event pays items for building, and the callback is the caller's to run. Of several items the last one
    // calls back, once for all.
    bool PlayMetaGameTokenAnimations(Vec2 from, bool landComplete, Action onAnimationComplete);

    void OnMovingToNextLand();                      // remembers which events run now
    void ShowLandMetaGameBonusAnimationIfNeeded();  // over the reward dialog
    bool IsBonusAnimationPlaying() const { return landCompleteBonusAnimationPlaying; }

private:
    const MoveLandIdleMetaGameTemplate* EventThatPaysItems() const;
    void OnTokenArrived(IconPositionAnimator& token, bool landComplete);
    void OnCrateAnimationEnd();

    Ref<Object> crate;
    Ref<SimpleAnimation> crateAnimation;  // clips: it appears, goes, and goes after a completed land
    Ref<Object> metaGameIconParent;
    Template<IconPositionAnimator> tokenTemplate;
    Template<BonusAnimation> bonusAnimationTemplate;
    Vec2 crateAnimOffset{0, 200};  // canvas units, from the crate to where items fall into it

    Ref<GlobalContext> globalContext;
    ObjectPool<IconPositionAnimator> tokens;
    int metaGameIconTokensActive = 0;
    bool isPlayingCrateHide = false;
    Action onMetaGameIconAnimationEnd;
    std::string activeEventName;  // empty: none ran
    bool landCompleteBonusAnimationPlaying = false;
};
