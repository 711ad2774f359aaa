// The lands beyond the bay: a way that climbs from isle to isle, as long as the player likes to look. Only the segments
// near the screen are there. The world map opens it, and closes it when it closes itself.
#pragma once

#include <map>

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "game/maps/ExplorationMapSegment.h"
#include "ui/UIDialog.h"
#include "ui/widgets/lists/ObjectPool.h"

class Animator;
class AutoScroller;
class CustomButton;
class ScrollView;
class UIPositionAnimator;

class ExplorationMapDialog final : public GameUIDialog {
    UI_COMPONENT(ExplorationMapDialog, GameUIDialog)
public:
    struct Opening {
        int32_t landNumber = 1;  // with a journey: the complete one
        bool isLevelUpScene = false;
        Callback<int32_t> onViewLevelClicked = {};
        Action returnToPlayerLand = {};  // after the journey
    };
    void Init(Opening opening);

    std::string GetDialogID() const override { return "ExplorationMapDialog"; }
    void InitDependencies(GlobalContext& context) override { globalContext = &context; }
    void Close() override;
    void OnOpenAnimationComplete();  // called by the clip

protected:
    void OnLateFrame(float seconds) override;

private:
    Ref<Animator> animator;
    Ref<ScrollView> scrollView;
    Ref<Object> segmentParent, harbour;  // where the airship comes from at first
    Template<ExplorationMapSegment> placeholder;
    Ref<UIPositionAnimator> airship;
    Ref<Object> airshipGraphics;
    Ref<CustomButton> closeButton;
    Ref<Object> blocker;
    float bottomClearance = 300, extraVisibilityDistanceTop = 900;  // canvas units
    float nextLevelMoveDelay = 0.6f, enterNewLevelWaitTime = 1;     // seconds

    // ---- Segments, by the number of their map: 0 is the one after the world map
    int MapNumberOf(int32_t landNumber) const;
    const Object& PrototypeOf(int mapNumber) const;
    void UpdateVisibleSegments();
    void ShowSegment(int mapNumber, float bottom);
    void ShowMap(int mapNumber);
    LevelUIOnMap* LevelOf(int32_t landNumber) const;
    AutoScroller& Scroller() const;

    void PlaceAirship();
    void TurnAirship(const Object& from, const Object& to);
    Routine GoToNextLand();

    Ref<GlobalContext> globalContext;
    Opening opened;
    std::map<int, Ref<ExplorationMapSegment>> shown, ownSegments;
    ObjectPool<ExplorationMapSegment> placeholders;
    bool followsAirship = false;
};
