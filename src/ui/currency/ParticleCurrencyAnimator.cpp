#include "ui/currency/ParticleCurrencyAnimator.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "schema/currency_types.h"
#include "ui/effects/ParticleEffects.h"

UI_TEMPLATE(CurrencyParticleCloud, particleAttractor, audioClip)
UI_TEMPLATE(ParticleCurrencyAnimator, templateSuffix)

namespace {

const std::map<CurrencyType, const char*> kAnimationTemplateNames = {
    {CurrencyType::Standard, "CurrencyParticleCloud_Standard"},
    {CurrencyType::Premium, "CurrencyParticleCloud_Premium"},
    {CurrencyType::Energy, "CurrencyParticleCloud_Energy"},
    {CurrencyType::XPPotion, "CurrencyParticleCloud_XPPotion"},
    {CurrencyType::XPPotionSmall, "CurrencyParticleCloud_XPPotionSmall"},
    {CurrencyType::Stars, "CurrencyParticleCloud_Star"},
    {CurrencyType::Cards, "CurrencyParticleCloud_CardStar"},
    {CurrencyType::HugEvent, "CurrencyParticleCloud_HugEvent"},
    {CurrencyType::Spins, "CurrencyParticleCloud_Spins"},
};

}  // namespace

// ---- A cloud

bool CurrencyParticleCloud::IsFree() const {
    return particleAttractor->affectedParticles->Live().empty();
}

void CurrencyParticleCloud::PlayParticles(int numParticles, Vec2 from, Object& to, Action onParticlesReachedTarget) {
    source = from;
    target = &to;
    OnFrame(0);
    particleAttractor->affectedParticles->Emit(numParticles);
    Sounds::Play(audioClip);
    StartRoutine(After(Wait{TimeToReachTarget()}, Assured(std::move(onParticlesReachedTarget))));
}

void CurrencyParticleCloud::End() {
    StopAllRoutines();
    particleAttractor->affectedParticles->Clear();
}

float CurrencyParticleCloud::TimeToReachTarget() const {
    return particleAttractor->affectedParticles->life.least;
}

void CurrencyParticleCloud::OnFrame(float) {
    if (target) particleAttractor->object->SetWorldPosition(target->WorldRect().Center());
    particleAttractor->affectedParticles->object->SetWorldPosition(source);
}

// ---- All of them

// Clouds are kept: there are as many of a currency as have ever flown at once.
CurrencyParticleCloud* ParticleCurrencyAnimator::GetNextParticleSystem(CurrencyType type) {
    const auto name = kAnimationTemplateNames.find(type);
    if (name == kAnimationTemplateNames.end()) return nullptr;
    auto& clouds = uiParticleSystems[type];
    for (const auto& cloud : clouds) {
        if (cloud && cloud->IsFree()) return cloud.get();
    }
    const std::string path = std::string("CurrencyParticleClouds/") + name->second;
    const Object* made = globalContext->prefabPool->LoadPrefab(path + templateSuffix);
    if (!made) made = globalContext->prefabPool->LoadPrefab(path);
    if (!made) return nullptr;
    clouds.emplace_back(Instantiate<CurrencyParticleCloud>(*made, object));
    return clouds.back().get();
}

bool ParticleCurrencyAnimator::AddCurrency(Object* from, Object& target, CurrencyType type, int amountToAdd,
                                           Action onParticlesReachedTarget) {
    CurrencyParticleCloud* cloud = AcceptsRoutines() ? GetNextParticleSystem(type) : nullptr;
    if (!cloud) return false;
    const Vec2 source = from ? from->WorldRect().Center() : object->WorldRect().max * 2;
    cloud->thrower = from;
    cloud->PlayParticles(std::min(amountToAdd, MaxParticles), source, target, std::move(onParticlesReachedTarget));
    return true;
}

bool ParticleCurrencyAnimator::IsFlying() const {
    const auto isOnItsWay = [](const auto& cloud) { return cloud && !cloud->IsFree(); };
    return AcceptsRoutines() && std::ranges::any_of(uiParticleSystems, [&](const auto& ofCurrency) {
               return std::ranges::any_of(ofCurrency.second, isOnItsWay);
           });
}

void ParticleCurrencyAnimator::CallOff(const Object& source) {
    for (const auto& [type, clouds] : uiParticleSystems) {
        for (const auto& cloud : clouds) {
            if (cloud && cloud->thrower.get() == &source) cloud->End();
        }
    }
}

void ParticleCurrencyAnimator::Redirect(const Object& from, Object& to) {
    for (const auto& [type, clouds] : uiParticleSystems) {
        for (const auto& cloud : clouds) {
            if (cloud && cloud->target.get() == &from) cloud->target = &to;
        }
    }
}

float ParticleCurrencyAnimator::GetTimeToReachTarget(CurrencyType type) {
    const CurrencyParticleCloud* cloud = GetNextParticleSystem(type);
    return cloud ? cloud->TimeToReachTarget() : 0;
}
