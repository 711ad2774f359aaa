// Throws a cloud of a currency's icons from where it was won to the display that counts it.
#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "schema/currency.h"

class GlobalContext;

class ParticleCurrencyAnimator : public Component {
    UI_COMPONENT(ParticleCurrencyAnimator, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    // False: this currency does not fly, and the callback is the caller's to run.
    bool AddCurrency(Object* source, Object& target, CurrencyType type, int amountToAdd,
                     Action onParticlesReachedTarget);

    static constexpr int MaxParticles = 30;

private:
    Routine Fly(std::vector<Ref<Object>> particles, Vec2 from, Ref<Object> target, Action onReached);

    Template<Image> particleTemplate;

    Ref<GlobalContext> globalContext;
};
