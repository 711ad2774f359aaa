// All small games side by side: the lucky wheel, and those that come as events, with the time at which they do.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/events.h"
#include "ui/UIDialog.h"

class EndTimeDisplay;
class GlobalContext;
class LockedGraphicChanger;

class MiniGameListElement : public Component {
    UI_COMPONENT(MiniGameListElement, Component)
public:
    void InitDependencies(GlobalContext& context, Action closeList);
    void PlayAnimation();  // until then it cannot be seen

protected:
    void SetLocked(bool isLocked, const std::string& unlockCondition);
    virtual bool ShowNotificationDot() const { return false; }

    Ref<GlobalContext> globalContext;
    Action closeParent;
    Ref<CustomButton> openButton;
    Ref<Text> miniGameTitle;

private:
    Ref<LockedGraphicChanger> graphicLock;
    Ref<Object> notificationObject;
    Ref<Text> unlockConditionText;
    Ref<SimpleAnimation> simpleAnimation;
    Ref<Group> graphicsCanvasGroup;
};

class PrizeWheelMiniGameElement final : public MiniGameListElement {
    UI_COMPONENT(PrizeWheelMiniGameElement, MiniGameListElement)
public:
    void Init();

private:
    bool ShowNotificationDot() const override;
    bool IsUnlocked() const;
    void OpenDailySpin();
};

class MetaGameMiniGameListElement final : public MiniGameListElement {
    UI_COMPONENT(MetaGameMiniGameListElement, MiniGameListElement)
public:
    void Init(const MetaGameTemplate& event);

protected:
    void OnFrame(float seconds) override;  // it may end while the list is open

private:
    void Refresh();
    void OpenMetaGame();
    void ShowInfo();

    Ref<CustomButton> infoButton;
    Ref<Image> eventImage;
    Ref<EndTimeDisplay> timeDisplay;

    std::string eventId;
    bool locked = true;
};

class MiniGameListDialog final : public AnimatedDialog {
    UI_COMPONENT(MiniGameListDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/MiniGamesList/MiniGameListDialog";

    void Init();

private:
    Routine ShowOneByOne(std::vector<Ref<MiniGameListElement>> miniGames);

    Ref<Object> miniGamesParent;
    Ref<CustomButton> closeButton;
    Ref<PrizeWheelMiniGameElement> prizeWheelMiniGame;
};
