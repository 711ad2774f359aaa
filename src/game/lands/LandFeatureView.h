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
    // Damage smokes in a container of its own when there is one.
    void Init(const ShownBuilding& shown, Object& buildAnimationParent, Object* parentOfDestroyedFX);
    void AddItem(LandItemView& item);  // a decoration of the building: it moves with it
    void Refresh();                    // with its items
    void PutOutFires();                // for good: it lies under water

    // Show the work that leads to the level of the record, or to an undamaged building. Both take two seconds.
    void Upgrade(Action whenBuilt);
    void Fix(bool byPet, Action whenFixed);  // pets have tools that sound different
    void ReceiveAttack();
    void VibrateFeature();
    Routine HideWithAnimation();  // so that raiders see the ground; takes hideAnimationLength

    const ShownBuilding& Building() const { return building; }
    std::string FeatureId() const { return building.feature->id.str(); }
    const std::vector<Ref<LandItemView>>& Items() const { return items; }
    int CurrentLevelNumber() const { return currentLevelNumber; }  // -1: not built
    bool ShowsDestroyedState() const { return showingDestroyedState; }
    bool IsUpgrading() const { return upgradeRoutine.Running(); }
    Vec2 GetAnchorPositions(Vec2 part) const;  // a point of the building as an anchor of the land
    Rect WhatIsSeen() const;                   // world units: the first levels fill only the lower part of their place

    static constexpr float hideAnimationLength = 1;  // seconds

private:
    void Place(AnchorPoint anchorPoint, Vec2 place, Vec2 size);
    void ShowLook(GraphicAssetMode mode, const protobuf::Str& assetName);
    void SetLookMoves(bool on);
    void ShowSmoke();
    void Work(const Sound& audio, Action whenDone);
    Routine Build(Action whenDone);
    Routine Scale(bool grows, float seconds);
    std::vector<Object*> Parts() const;  // itself and its items
    void StandOnGround();
    void SetScale(float scale);

    Ref<Group> look;  // the level, without its damage
    Ref<Object> lookContainer;
    Ref<Image> image;
    Ref<SimpleAnimation> simpleAnimation;
    Ref<GraphicChanger> destroyedGraphicChanger;
    Ref<Particles> destroyedEffectParticles;
    std::vector<Ref<Object>> fires;
    Template<BuildingSmoke> buildingSmoke;
    Sound buildingAudio, fixingAudio;
    Color destroyedTint{0.64f, 0.55f, 0.61f, 1};  // for a look without a picture of its damage
    float destroyedLean = -4;                     // degrees

    ShownBuilding building;
    std::vector<Ref<LandItemView>> items;
    int currentLevelNumber = -1;
    bool showingDestroyedState = false;
    Ref<Object> buildAnimationParent;
    Ref<BuildingSmoke> smoke;
    RoutineHandle upgradeRoutine;
};
