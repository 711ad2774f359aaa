// Throws a cloud of a currency from where it was won to the display that counts it.
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "ui/ContextUser.h"

class ParticleAttractor;

// Bursts out of its source, then is drawn to the target. A currency's look is its template:
// content/ui/CurrencyParticleClouds.
class CurrencyParticleCloud final : public Component {
    UI_COMPONENT(CurrencyParticleCloud, Component)
public:
    bool IsFree() const;
    // The callback comes with the first of them: the display counts while the rest arrive.
    void PlayParticles(int numParticles, Vec2 from, Object& target, Action onParticlesReachedTarget);
    void End();                       // at once, and the callback comes
    float TimeToReachTarget() const;  // seconds

    Ref<const Object> thrower;  // empty: the particles come from outside the screen
    Ref<Object> target;         // flights follow it

protected:
    void OnFrame(float seconds) override;

private:
    Ref<ParticleAttractor> particleAttractor;
    Sound audioClip;

    Vec2 source;
};

class ParticleCurrencyAnimator : public Component, public ContextUser {
    UI_COMPONENT(ParticleCurrencyAnimator, Component)
public:
    // False: this currency does not fly, or nobody would see it, and the callback is the caller's to run.
    bool AddCurrency(Object* source, Object& target, CurrencyType type, int amountToAdd,
                     Action onParticlesReachedTarget);

    bool IsFlying() const;                          // something is on its way, in sight
    void CallOff(const Object& source);             // what it has thrown is gone, and the callbacks come
    void Redirect(const Object& from, Object& to);  // what is on its way to one display goes on to another
    float GetTimeToReachTarget(CurrencyType type);  // 0: it does not fly

    static constexpr int MaxParticles = 30;

private:
    CurrencyParticleCloud* GetNextParticleSystem(CurrencyType type);

    std::string templateSuffix;  // of other looks: "_Small" flies CurrencyParticleCloud_Spins_Small, if there is one

    std::map<CurrencyType, std::vector<Ref<CurrencyParticleCloud>>> uiParticleSystems;
};
