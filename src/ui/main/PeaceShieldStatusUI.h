// Beside the shields: the peace shields that the player has, and how long the one that is up still keeps attackers
// away. Pressing it raises one, or offers one to who has none. Not there before its land.
#pragma once

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

class EndTimeDisplay;
class GlobalContext;
class GraphicChanger;
class SpriteOverrider;
class TextBubble;

class PeaceShieldStatusUI final : public Component {
    UI_COMPONENT(PeaceShieldStatusUI, Component)
public:
    void Init(GlobalContext& context);
    void Refresh();
    void ShowAmount();
    Object& ActivateShieldButton() const;  // new ones fly there

    bool showTooltip = false;  // as soon as there is a shield to raise: for who has just bought one

    void OnActivationAnimationStarted();  // by its clip

    // Raises a peace shield. The action comes when the dialog that shows it has closed. False: there is none to raise.
    static bool Activate(GlobalContext& context, std::string_view shieldCurrencyTemplateId, Action whenSeen);

    // The shop sells them: src/start/Services.cpp names how. The action runs when the player has tried to buy.
    using Offer = void (*)(GlobalContext& context, Action whenTried);
    static void OfferBy(Offer offer);

private:
    void OnActivateShieldPressed();

    Ref<Animator> animator;
    Ref<GraphicChanger> activeGraphicChanger, multipleShieldsGraphicChanger;
    Ref<Text> availableAmountText;
    Ref<SpriteOverrider> purchaseActivateButtonSpriteOverrider;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<TextBubble> newShieldTextBubble;
    Ref<CustomButton> m_ActivateShieldButton;
    Sound peaceShieldActivatedAudio;

    Ref<GlobalContext> globalContext;
    int64_t previousEndTime = 0;
    bool peaceShieldActive = false;  // when it was last shown
};
