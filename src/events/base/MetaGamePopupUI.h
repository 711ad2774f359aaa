// What the popups of all events have in common: how long the event goes on, and the rewards on the player's way.
#pragma once

#include "engine/template/Fields.h"
#include "model/MetaGame.h"

class CurrencyDisplay;
class EndTimeDisplay;
class MetaGameRewardMarkerProgressBar;
class TextBubble;

class MetaGamePopupUI final : public Component {
    UI_COMPONENT(MetaGamePopupUI, Component)
public:
    void InitDependencies(GlobalContext& context);
    void Init(const MetaGameTemplate& event, bool openingOnLaunch);
    void SetShowEndTime(bool show);

    // The bar is there once one of them has been called.
    void ShowProgressBar(std::string_view currencyId, const MetaGame::Levels& rewards);
    void ShowProgressiveProgressBar(const MetaGame::Levels& rewards);  // by the event's points
    void InitRewardTextBubble(const MetaGameReward& reward);           // what a tap on the gift tells

private:
    Optional<EndTimeDisplay> endTimeDisplay;
    Optional<Text> enjoyText, closeText;
    Optional<MetaGameRewardMarkerProgressBar> metaGameMarkerProgressBar;
    Optional<TextBubble> rewardInformationBubble, infoTextBubble;
    std::vector<Optional<CurrencyDisplay>> rewardCurrencyDisplays;
    Optional<CustomButton> rewardInfoButton;
    bool showEndTime = true;

    Shared<MetaGameTemplate> metaGameTemplate;  // a copy: the configuration may be replaced meanwhile
    Ref<GlobalContext> globalContext;
};
