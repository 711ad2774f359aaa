// A building on the picture of a land: its level, its damage, and how it is built, repaired and hit.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/lands/LandLook.h"
#include "game/lands/ShownLand.h"

class BuildingSmoke;
class GraphicChanger;
class LandItemView;

class LandFeatureView final : public Component {
    UI_COMPONENT(LandFeatureView, Component)
public:
    using Items = std::vector<Ref<LandItemView>>;  // the decorations of the building; they move with it

    // Damage smokes in a container of its own when there is one.
    void Init(const ShownLand& land, const LandFeatureTemplate& feature, Object& buildAnimationParent,
              Object* parentOfDestroyedFX);
    void Refresh();
    void PutOutFires();  // for good: it lies under water

    // To the level of the record, and to an undamaged building. Both take two seconds.
    void Upgrade(const Items& items, Action whenBuilt);
    void Fix(const Items& items, Action whenFixed);
    void ReceiveAttack();
    void VibrateFeature();
    Routine HideWithAnimation(Items items);  // so that raiders see the ground; takes hideAnimationLength

    const std::string& FeatureId() const { return featureId; }
    int CurrentLevelNumber() const { return currentLevelNumber; }  // -1: not built
    bool ShowsDestroyedState() const { return showingDestroyedState; }
    bool IsUpgrading() const { return upgradeRoutine.Running(); }
    Vec2 GetAnchorPositions(Vec2 part) const;  // a point of the building as an anchor of the land

    static constexpr float hideAnimationLength = 1;  // seconds

private:
    void Place(AnchorPoint anchorPoint, Vec2 place, Vec2 size);
    void ShowLook(GraphicAssetMode mode, const protobuf::Str& assetName);
    void SetLookMoves(bool on);
    void ShowDestroyedEffects();
    void StartBuilding(const Items& items, Action whenDone);
    void ShowSmoke();
    Routine Build(Items items, Action whenDone);
    Routine Scale(Items items, bool grows, float seconds);
    void StandOnGround(const Items& items);
    void SetScale(const Items& items, float scale);

    Ref<Group> look;  // the level, without its damage
    Ref<Object> lookContainer;
    Ref<Image> image;
    Ref<SimpleAnimation> simpleAnimation;
    Ref<GraphicChanger> destroyedGraphicChanger;
    Ref<Particles> destroyedEffectParticles;
    std::vector<Ref<Object>> fires;
    Template<BuildingSmoke> buildingSmoke;
    Sound buildingAudio;
    Color destroyedTint{0.64f, 0.55f, 0.61f, 1};  // of a look that has no other for its damage
    float destroyedLean = -4;                     // degrees

    ShownLand shownLand;
    const LandFeatureTemplate* feature = nullptr;  // of the land that is shown, which keeps it
    std::string featureId;
    int currentLevelNumber = -1;
    bool showingDestroyedState = false;
    Ref<Object> buildAnimationParent;
    Ref<BuildingSmoke> smoke;
    RoutineHandle upgradeRoutine;
};
