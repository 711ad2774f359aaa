// The lands beyond the bay: a way that climbs from isle to isle, as long as the player likes to look. Only the segments
// near the screen are there. The world map opens it, and closes it when it closes itself.
#pragma once

#include <map>

#include "app/GlobalContext.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/maps/ExplorationMapSegment.h"
#include "ui/UIDialog.h"

class ExplorationMapVehicle;
class ScrollView;

class ExplorationMapDialog final : public GameUIDialog {
    UI_COMPONENT(ExplorationMapDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/ExplorationMap/ExplorationMap";

    struct Opening {
        int32_t landNumber = 1;  // on a journey: the land just completed
        bool isLevelUpScene = false;
        Callback<int32_t> onViewLevelClicked = {};
        Action returnToPlayerLand = {};  // after the journey
    };
    void Init(Opening opening);

    void Close() override;
    void OnOpenAnimationComplete();  // called by the clip

protected:
    void OnLateFrame(float seconds) override;

private:
    Ref<Animator> animator;
    Ref<ScrollView> scrollView;
    Ref<Object> content, backgroundParent, segmentParent, vehicleParent;  // of the content, from behind
    Ref<Object> harbour;                                                  // where the way begins
    Ref<CustomButton> closeButton;
    Ref<Object> blocker;
    Ref<Text> titleText;
    Ref<SimpleAnimation> titleAnimation;  // plays when the name changes
    Ref<Object> landNameBanner;
    Ref<Animator> landNameAnimator;
    Ref<Text> landNameText;
    Sound arriveAudioClip;
    float harbourHeight = 300, extraVisibilityDistanceTop = 900;  // canvas units
    float bottomClearance = 50;                                   // from the screen's edge to the land of a journey
    float nextLevelMoveDelay = 0.6f, nextLevelMoveTime = 1.9f, enterNewLevelWaitTime = 1;  // seconds
    float decorationAppearanceStart = 0.2f, decorationAppearanceEnd = 0.9f;                // parts of nextLevelMoveTime

    // ---- Segments, by the number of their map: 0 is the one after the world map
    int MapNumberOf(int32_t landNumber) const;
    const MapTemplate* MapOf(int mapNumber) const;  // null: there is no such map yet
    const Object* PrototypeOf(int mapNumber) const;
    float HeightOf(int mapNumber) const;
    void UpdateVisibleSegments();
    ExplorationMapSegment* CreateMapSegment(const Object& prototype);
    void ShowSegment(int mapNumber, float bottom);
    void ConnectSegments();
    void ShowMap(int mapNumber);
    void ShowTitle();
    LevelUIOnMap* LevelOf(int32_t landNumber) const;

    // ---- The journey
    ExplorationMapVehicle* CreateVehicle(int32_t landNumber);
    void PlaceVehicle();
    Vec2 GetPositionToShow(const Object& place) const;
    Routine GoToNextLand();
    Routine ScrollTo(Ref<Object> place);
    void ShowArrival(LevelUIOnMap& level);

    Opening opened;
    std::map<int, Ref<ExplorationMapSegment>> shown;
    std::map<const Object*, std::vector<Ref<ExplorationMapSegment>>> created;  // by template; hidden ones wait for use
    Ref<ExplorationMapVehicle> vehicle;
    int titledMap = -1;
};
