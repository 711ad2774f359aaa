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
#include "schema/events.h"
#include "schema/profiles.h"
#include "ui/UIDialog.h"

class BuildingSmoke;
class CountBadge;
class FacebookPlayerDisplay;
class MapPosLimiter;
class MetaGameUIOnMap;
class ScrollView;
class SpecialLevelUIOnMap;
class Toggle;
class WorldMapAnimationManager;

class WorldMapDialog final : public GameUIDialog {
    UI_COMPONENT(WorldMapDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MapDialog/WorldMapDialog_1";

    struct Opening {
        int32_t landNumber = 1;
        bool levelUp = false, onStartUp = false;
        Shared<PlayerTO> otherPlayer = {};
    };
    void Init(Opening opening);

    static WorldMapDialog* ShowMap(GlobalContext& context);  // or the open one; null: it is not unlocked yet
    // The game begins on it: it lies on the land's page until the player goes on.
    static WorldMapDialog* ShowAtStart(GlobalContext& context, Object& landPage);
    static WorldMapDialog* ShowMapOf(GlobalContext& context, Shared<PlayerTO> otherPlayer);
    static WorldMapDialog* ShowJourney(GlobalContext& context, int32_t completedLandNumber);

    void InitDependencies(GlobalContext& context) override;
    void Close() override;
    void LeaveWithPage();  // on which it lies
    void OnClosed() override;

    // After ShowJourney: the server has granted the new land. The first action comes when the journey has reached it,
    // still behind the map; the second when the map is out of sight.
    void CloseAfterAnimation(Action onFinishedMovingToNewLand, Action whenUncovered);
    void TurnBack(Action whenUncovered);  // the server has refused the new land

    bool playingNewLevelAnimation() const { return movingToNextLand.Running(); }
    CustomButton& GetCloseButton() const { return otherPlayerData ? *backButton : *playButton; }
    void RefreshNotifications();
    // Moves an event's place to the middle of the screen; nothing for one that the map does not show.
    void FocusOnMetaGame(const MetaGameTemplate& event);
    void FocusOnSpecialLand(const SpecialLandMetaGameTemplate& event);

    void OnMapEnabled();  // these are called by the clips
    void OnDialogOpened();
    void OnZoomInAnimationCompleted();
    void OnZoomOutAnimationCompleted();

protected:
    void OnFrame(float seconds) override;
    void OnLateFrame(float seconds) override;

private:
    // ---- Parts of the template
    Ref<Animator> animator;
    Ref<ScrollView> scrollView;
    Ref<Object> zoomObject, blocker;
    std::vector<Ref<LevelUIOnMap>> levels;
    std::vector<Optional<SpecialLevelUIOnMap>> specialLevels;
    std::vector<Optional<MetaGameUIOnMap>> metaGames;
    std::vector<Optional<WorldMapAnimationManager>> animationManagers;
    Ref<Object> title, controls, localPlayerButtons, otherPlayerButtons;
    Ref<CustomButton> playButton, backButton, explorationMapButton;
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
    // The second island, above the bay: it lies behind clouds until a certain land is complete.
    Ref<MapPosLimiter> mapPosLimiter;
    Ref<Object> secondIsland, cloudsOverIsland;
    Ref<Animator> secondIslandAnimator;  // the clouds part, and it appears
    Ref<CustomButton> secondIslandButton;
    // The figure that walks to the next land, and the steps it leaves on the road.
    Ref<Object> traveller;
    Template<Object> footstep;
    Sound stepAudioClip, islandAudioClip;
    Ref<Particles> confetti;
    int landNumForSecondIsland = 45;  // that land
    Curve animationCurve{{{0, 0}, {1, 1}}};
    float focusingAnimationDuration = 0.75f;
    float xMinDiffToAnimate = 30, yMinDiffToAnimate = 30;  // canvas units: the map does not move for less
    float zoomedInScale = 1.4f;                            // as the clips have it
    float travelTime = 1.8f, islandTime = 1.6f;            // seconds

    // ---- What is shown
    static WorldMapDialog* Open(GlobalContext& context, Opening opening);
    void InitLevelUIs();
    void ShowDamage();
    void InitPlaces();
    void FollowEvents(float seconds);  // they come and go while somebody looks at the map
    void InitSecondIsland();
    const MapTemplate& Map() const;
    Shared<PlayerLandInfoTO> OtherPlayer() const;
    void LieOnPage(Object& landPage);
    void SetInteractable(bool on);
    void SetLandNumbersVisible(bool on);
    LevelUIOnMap* LevelOf(int32_t landNumber) const;

    // ---- Moving about
    Vec2 GetPositionToCenterOn(const Object& target, float zoom) const;
    Vec2 WithinEdges(Vec2 position, float zoom) const;
    void MoveFocusOn(const Object& target, float zoom);
    Routine MoveFocus(Vec2 end);
    void SetScrolling(bool on);

    // ---- Looking at a land
    void OnLevelSelected(LevelUIOnMap& level);
    static void PlaceOnMap(Object& sign, Vec2 place);  // whole: nothing is seen beyond the map's edges
    void ShowSelection(const LevelUIOnMap& level);
    void DeselectLevelUI();
    void OnViewLevelClicked();
    void ViewLand(int32_t landNumber);
    void GoToOwnLand();
    void VisitOtherPlayer() { ViewLand(currentLandNumber); }
    void OpenExplorationMap();
    Routine GoToSpecialLand(Ref<SpecialLevelUIOnMap> place);
    void ShowSpecialLand(const SpecialLandMetaGameTemplate& event);
    void ReturnFromSpecialLand();

    // ---- For who sees it for the first time: src/game/maps/WorldMapLesson.cpp
    void MayExplain();
    Routine Explain();
    void EndExplanation();

    // ---- The journey: src/game/maps/WorldMapJourney.cpp
    Routine GoToNextLand(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to);
    float ShowSmokeOn(const LevelUIOnMap& level);  // its length in seconds
    void ShowStarTrail(const LevelUIOnMap& level);
    Routine ShowCompleteIslands();
    Routine Travel(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to);
    Vec2 PointOnRoad(const LevelUIOnMap& from, const LevelUIOnMap& to, float part) const;
    void ShowNameOf(const LevelUIOnMap& level);
    Routine ShowThatTheBayIsComplete();
    Routine LetTheMayorSpeak();
    Routine LeaveForNewLand();

    Shared<PlayerTO> otherPlayerData;  // empty: the local player's map
    int32_t currentLandNumber = 1;
    int32_t selectedLandNumber = 0;
    bool isLevelUpScene = false, isOnLandPage = false, isExplaining = false;
    std::vector<std::string> shownEvents;  // ids of those that run
    float sinceRefresh = 0;
    RoutineHandle focusing, movingToNextLand;

    bool shouldCloseAfterShowingNewLand = false;
    Action onFinishedMovingToNewLand, whenUncovered;
};
