// The land of an event: the player builds it with the event's currency and sees it complete. The world map opens it.
//
//     rootUI->Open<SpecialLandViewDialog>(event);
#pragma once

#include "engine/template/Fields.h"
#include "schema/events.h"
#include "schema/forward/lands.h"
#include "ui/RootUI.h"

class CurrencyDisplay;
class EndTimeDisplay;
class LandCelebration;
class MessageDisplayer;
class SliderController;
class SpecialLandView;

class SpecialLandViewDialog final : public GameUIDialog, public ICurrencyChangeListener {
    UI_COMPONENT(SpecialLandViewDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/SpecialLandViewDialog";

    void InitDependencies(GlobalContext& context) override;
    void Close() override;  // under a wave, back to the map
    void OnClosed() override;
    void PlayerCurrencyChanged(CurrencyType) override { ShowBalance(); }

    void Init(const SpecialLandMetaGameTemplate& event);
    void Refresh();

protected:
    void OnFrame(float seconds) override;

private:
    void ShowLand();
    void ShowCompletionRewards();
    void ShowBalance();
    void OnEventOver();
    void ShowProgress();
    void RefreshLandCompleted();
    void OnFeaturePressed(const LandFeatureTemplate& feature);
    void OpenSocialGiftsPopup();
    void ShowTips();  // how to get the event's currency

    Ref<Object> landViewParent;
    Ref<Text> landName;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CurrencyDisplay> currencyDisplay;
    Ref<CustomButton> mapButton, askButton;
    Ref<Object> progressParent;  // the progress and the buttons, which a complete land does not need
    Ref<Object> rewardParent;
    Ref<SliderController> progressSlider;
    Template<CurrencyDisplay> rewardTemplate;
    Ref<LandCelebration> celebration;
    Ref<MessageDisplayer> messageDisplayer;

    Shared<SpecialLandMetaGameTemplate> event;  // copies: logins replace the configuration
    Shared<LandTemplate> land;
    int64_t endTime = 0;
    Ref<SpecialLandView> landView;  // none: the land has no picture
};
