// The events that run, as buttons beside the pages that have room for them: what it is, how far the player is, how long
// it still goes on.
#pragma once

#include "engine/core/Callback.h"
#include "engine/motion/SpriteList.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

class Animator;
class CustomButton;
class EndTimeDisplay;
class GlobalContext;
class Image;
class MainDialogPage;

class MetaGameButton final : public Component {
    UI_COMPONENT(MetaGameButton, Component)
public:
    // The number decides its colour.
    void Init(GlobalContext& context, const MetaGameTemplate& event, size_t number, Action whenEnded);
    void UpdateProgressBar();

private:
    const MetaGameTemplate* Event() const;  // null: the configuration has it no more
    void Open();

    Ref<CustomButton> button;
    Ref<Image> background, iconImage, progressImage;
    SpriteList backgrounds;
    Ref<EndTimeDisplay> endTimeDisplay;

    Ref<GlobalContext> globalContext;
    std::string eventId;
};

class MetaGameManager final : public Component {
    UI_COMPONENT(MetaGameManager, Component)
public:
    void Init(GlobalContext& context);
    void InitMetaGames();  // all anew: a land or the time has brought or ended some
    void SetMainDialogPage(const MainDialogPage& page);
    void RefreshMetaGameProgressUI() const;

private:
    Ref<Animator> animator;
    Ref<Object> leftList, rightList;
    Template<MetaGameButton> buttonTemplate;
    int maxButtonsOnASide = 2;

    Ref<GlobalContext> globalContext;
    std::vector<Ref<MetaGameButton>> buttons;
};
