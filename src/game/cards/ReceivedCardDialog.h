// Cards that somebody has given the player: they lie face down in rows and turn over one after the other.
#pragma once

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "schema/currency.h"
#include "ui/UIDialog.h"

class Animator;
class CardRevealAnimator;
class CustomButton;
class Text;

class ReceivedCardDialog final : public GameUIDialog {
    UI_COMPONENT(ReceivedCardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/ReceivedCardDialog";

    void Close() override;

    void Init(const CurrencyList& received);
    void AllowClose(bool allowed);
    Event<> onClose;

private:
    Routine RevealCardsAfterDelay(float startDelay, float betweenCardDelay);

    Ref<Animator> animator;
    Ref<Text> subtitleText;
    Ref<CustomButton> closeButton;
    Ref<Object> cardGrid;  // three to a row
    std::vector<Ref<CardRevealAnimator>> cards;
};
