// What the world map shows beside the lands: events while they run, what an island has only once it is complete, and
// what lies above the bay.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

// A running event: a tap opens its screen.
class MetaGameUIOnMap final : public Component {
    UI_COMPONENT(MetaGameUIOnMap, Component)
public:
    void Init(GlobalContext& context, int32_t currentLandNumber);  // hides it unless it runs
    void SetInteractable(bool on);
    void Hide() { object->SetActive(false); }
    const std::string& EventId() const { return metaGameId; }
    bool isUnlockedLevel() const { return isUnlocked; }

private:
    void ShowEvent();

    std::string metaGameId;
    Ref<CustomButton> interactButton;

    Ref<GlobalContext> globalContext;
    bool isUnlocked = false;
};

// The land of a running event, with what drifts around it.
class SpecialLevelUIOnMap final : public Component {
    UI_COMPONENT(SpecialLevelUIOnMap, Component)
public:
    void Init(const GlobalContext& context, int32_t currentLandNumber, Callback<SpecialLevelUIOnMap&> onPressed);
    void SetInteractable(bool on);
    void Hide();
    const SpecialLandMetaGameTemplate* Event() const { return event.get(); }  // null while it is hidden
    bool isUnlockedLevel() const { return isUnlocked; }

private:
    std::string levelId;  // of its land
    Ref<CustomButton> levelButton;
    std::vector<Optional<Object>> decorationsForSpecialLevel;

    Shared<SpecialLandMetaGameTemplate> event;
    bool isUnlocked = false;
};

// Life that comes to an island when the last of its lands is complete.
class WorldMapAnimationManager final : public Component {
    UI_COMPONENT(WorldMapAnimationManager, Component)
public:
    // True: it has just come to life.
    bool Refresh(int32_t currentLandNumber);

private:
    Ref<Object> parentObject;
    int lastRequiredLand = 1;  // lands are completed in their order
};

// On the map's content: its upper part stays out of reach while it is locked.
class MapPosLimiter final : public Component {
    UI_COMPONENT(MapPosLimiter, Component)
public:
    void SetLocked(bool on) { object->SetHeight(on ? lockedHeight : openHeight); }

private:
    float lockedHeight = 0, openHeight = 0;  // canvas units, from the map's lower end
};
