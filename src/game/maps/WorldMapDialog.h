// The lands of the bay on one picture, which can be moved about. The player goes back to the own land, looks at those
// that are complete, and after each land sees the journey to the next one:
//
//     WorldMapDialog::ShowMap(context);                      // at the player's land
//     WorldMapDialog::ShowMapOf(context, otherPlayer);
//     if (auto* map = WorldMapDialog::ShowJourney(context, completedLand)) map->CloseAfterAnimation(showNewLand, {});
#pragma once

#include "app/GlobalContext.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"
#include "game/maps/LevelUIOnMap.h"
#include "schema/player.h"
#include "ui/UIDialog.h"

class Animator;
class BuildingSmoke;
class CharacterMessageBubble;
class CountBadge;
class CustomButton;
class FacebookPlayerDisplay;
class Group;
class ScrollView;
class SimpleAnimation;
class Text;
class Toggle;

class WorldMapDialog final : public GameUIDialog {
    UI_COMPONENT(WorldMapDialog, GameUIDialog)
public:
    // Null when a map is open already.
    static WorldMapDialog* ShowMap(GlobalContext& context);
    static WorldMapDialog* ShowMapOf(GlobalContext& context, Shared<PlayerTO> otherPlayer);
    static WorldMapDialog* ShowJourney(GlobalContext& context, int32_t completedLandNumber);

    std::string GetDialogID() const override { return "WorldMapDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void Close() override;
    void OnClosed() override;

    // After ShowJourney: the server has granted the new land. The first action comes when the journey has reached it,
    // still behind the map; the second when the map is out of sight.
    void CloseAfterAnimation(Action onFinishedMovingToNewLand, Action whenUncovered);

    bool playingNewLevelAnimation() const { return movingToNextLand.Running(); }
    CustomButton& GetCloseButton() const { return otherPlayerData ? *backButton : *playButton; }
    void RefreshNotifications();

    void OnDialogOpened();  // these are called by the clips
    void OnZoomInAnimationCompleted();
    void OnZoomOutAnimationCompleted();

protected:
    void OnFrame(float seconds) override;

private:
    // ---- Parts of the template
    Ref<Animator> animator;
    Ref<ScrollView> scrollView;
    Ref<Object> zoomObject, blocker;
    std::vector<Ref<LevelUIOnMap>> levels;
    Ref<Object> localPlayerButtons, otherPlayerButtons;
    Ref<CustomButton> playButton, backButton, viewButton, cancelButton, explorationMapButton;
    Ref<Toggle> viewNumbersButton;
    Ref<CountBadge> buildNotification;
    Ref<FacebookPlayerDisplay> otherPlayerDisplay;
    Ref<Object> landNameBanner;
    Ref<Animator> landNameAnimator;
    Ref<Text> landNameText;
    Ref<Object> hammer;
    Ref<SimpleAnimation> hammerAnimation;  // clips: fades out, fades in
    Ref<Group> bubble;
    Template<BuildingSmoke> buildingSmoke;
    Template<Object> starTrail;
    Sound buildAudioClip, buildPointAudioClip;
    Curve animationCurve{{{0, 0}, {1, 1}}};
    float focusingAnimationDuration = 0.75f;
    float minDiffToAnimate = 30;  // canvas units that nobody minds
    float zoomedInScale = 1.4f;   // as the clips have it

    // ---- What is shown
    struct Opening {
        int32_t landNumber = 1;
        bool levelUp = false;
        Shared<PlayerTO> otherPlayer = {};
    };
    static WorldMapDialog* Open(GlobalContext& context, Opening opening);
    void Init(Opening opening);
    void InitLevelUIs();
    void InitOtherPlayer();
    void SetLandNumbersVisible(bool on);
    LevelUIOnMap* LevelOf(int32_t landNumber) const;

    // ---- Moving about
    Vec2 GetPositionToCenterOn(const Object& target, float zoom) const;
    void MoveFocusOn(const Object& target, float zoom);
    Routine MoveFocus(Vec2 end);
    void SetScrolling(bool on);

    // ---- Looking at a land
    void OnLevelSelected(LevelUIOnMap& level);
    void ShowSelection(const LevelUIOnMap& level);
    void DeselectLevelUI();
    void OnViewLevelClicked();
    void ViewLand(int32_t landNumber);
    void OpenExplorationMap();

    // ---- The journey: src/game/maps/WorldMapJourney.cpp
    Routine GoToNextLand(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to);
    float ShowSmokeOn(const LevelUIOnMap& level);  // its length in seconds
    void ShowStarTrail(const LevelUIOnMap& level);
    Routine ShowThatTheBayIsComplete();
    Routine LeaveForNewLand();

    Ref<GlobalContext> globalContext;
    Shared<PlayerTO> otherPlayerData;  // empty: the local player's map
    int32_t currentLandNumber = 1;
    int32_t selectedLandNumber = 0;
    bool isLevelUpScene = false;
    RoutineHandle focusing, movingToNextLand;

    bool shouldCloseAfterShowingNewLand = false;
    Action onFinishedMovingToNewLand, whenUncovered;
};
