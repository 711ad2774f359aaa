// Flies icons of an event's currency that was gained to whatever counts it, which hears with each of them how much of
// the gain has arrived:
//
//     dispenser->PlayDispenseAnimation(*counter, {CurrencyType::Candy, 10, 25}, event.spritesheet,
//                                      Callback<int>::To<&CandyScreen::ShowPercentage>(this), whenAllArrived);
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class TokenDispenser;
struct CurrencyChange;

class MetaGameCurrencyDispenser final : public Component, public ContextUser {
    UI_COMPONENT(MetaGameCurrencyDispenser, Component)
public:
    // Without a gain all has arrived at once.
    void PlayDispenseAnimation(const Object& target, const CurrencyChange& gain, const std::string& spritesheet,
                               Callback<int> onIconReachedTarget, Action onCompleted);

private:
    Ref<TokenDispenser> icons;
};
