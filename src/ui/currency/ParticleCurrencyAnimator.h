// Throws a cloud of a currency's icons from where it was won to the display that counts it.
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "schema/currency.h"

class GlobalContext;

class ParticleCurrencyAnimator : public Component {
    UI_COMPONENT(ParticleCurrencyAnimator, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    // False: this currency does not fly, or nobody would see it, and the callback is the caller's to run.
    bool AddCurrency(Object* source, Object& target, CurrencyType type, int amountToAdd,
                     Action onParticlesReachedTarget);

    static constexpr int MaxParticles = 30;

protected:
    void OnDisabled() override;

private:
    Routine Fly(std::vector<Ref<Object>> particles, Vec2 from, Ref<Object> target, Action onReached);

    Template<Image> particleTemplate;

    Ref<GlobalContext> globalContext;
    struct Running {
        std::vector<Ref<Object>> particles;  // of all clouds
    };
    Fresh<Running> running;
};
