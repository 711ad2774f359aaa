// What screens of events can be made of, on the Candy event: content/ui/Samples/Gallery/Events.ui.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class MetaGameBonusAnimation;
class MetaGameCurrencyDispenser;
class MetaGameProgressBar;
class MetaGameProgressiveProgressBar;

class EventsGallery final : public GameUIDialog {
    UI_COMPONENT(EventsGallery, GameUIDialog)
public:
    void InitDependencies(GlobalContext& context) override;

private:
    void OnGainClicked();
    void OnBonusClicked();

    Ref<MetaGameProgressBar> levelBar;
    Ref<MetaGameProgressiveProgressBar> currencyBar, pointsBar;
    Ref<MetaGameCurrencyDispenser> dispenser;
    Ref<Object> counter;
    Ref<Text> countText;
    Ref<MetaGameBonusAnimation> bonusAnimation;
};
