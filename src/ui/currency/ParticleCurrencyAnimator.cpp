#include "ui/currency/ParticleCurrencyAnimator.h"

#include "app/GlobalContext.h"
#include "engine/device/Device.h"
#include "engine/sound/Sounds.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "ui/Assured.h"
#include "ui/UIService.h"

UI_TEMPLATE(ParticleCurrencyAnimator, particleTemplate)

namespace {
constexpr float kBurstSeconds = 0.35f, kFlightSeconds = 0.55f, kApartSeconds = 0.02f;
constexpr float kSpread = 190;  // canvas units round the source

bool Flies(CurrencyType type) {
    switch (type) {
        case CurrencyType::Standard:
        case CurrencyType::Premium:
        case CurrencyType::Energy:
        case CurrencyType::XPPotion:
        case CurrencyType::XPPotionSmall:
        case CurrencyType::Stars:
        case CurrencyType::Cards:
        case CurrencyType::HugEvent:
        case CurrencyType::Spins:
            return true;
        default:
            return false;
    }
}
}  // namespace

bool ParticleCurrencyAnimator::AddCurrency(Object* source, Object& target, CurrencyType type, int amountToAdd,
                                           Action onParticlesReachedTarget) {
    if (!Flies(type) || !AcceptsRoutines()) return false;
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(CurrencyHelper::CurrencyTemplateId(type));
    std::vector<Ref<Object>> particles;
    for (int i = 0; i < std::min(amountToAdd, MaxParticles); ++i) {
        Image* particle = particleTemplate.Instantiate(object);
        if (known) globalContext->uiService->SetSpriteImage("CommonUI", known->iconName.str(), *particle);
        particles.push_back(particle->object);
    }
    std::erase_if(running.particles, [](const auto& particle) { return !particle; });
    running.particles.insert(running.particles.end(), particles.begin(), particles.end());
    const Vec2 from = source ? source->WorldPosition() : object->WorldRect().max * 2;
    Sounds::Play(Sounds::Find("coins_fly"));
    StartRoutine(Fly(std::move(particles), from, &target, Assured(std::move(onParticlesReachedTarget))));
    return true;
}
void ParticleCurrencyAnimator::OnDisabled() {  // they would hang in the air when it comes back
    for (const auto& particle : std::exchange(running.particles, {})) {
        if (particle) particle->Destroy();
    }
}

// Each bursts out of the source, then is drawn to the target on a bow of its own.
Routine ParticleCurrencyAnimator::Fly(std::vector<Ref<Object>> particles, Vec2 from, Ref<Object> target,
                                      Action onReached) {
    const float scale = object->ToWorld().ScaleFactor();
    std::vector<Vec2> bursts;
    for (size_t i = 0; i < particles.size(); ++i) {
        const float angle = Random::Float(0, 6.2831853f), distance = Random::Float(0.3f, 1) * kSpread * scale;
        bursts.push_back(from + Vec2{std::cos(angle), std::sin(angle)} * distance);
    }
    Vec2 to = from;
    const float end = kBurstSeconds + kFlightSeconds + kApartSeconds * static_cast<float>(particles.size());
    bool reached = false;
    for (float time = 0; time < end; time += static_cast<float>(Time::FrameSeconds())) {
        if (target) to = target->WorldPosition();
        for (size_t i = 0; i < particles.size(); ++i) {
            if (!particles[i]) continue;
            const float own = time - kApartSeconds * static_cast<float>(i);
            const float burst = std::clamp(own / kBurstSeconds, 0.f, 1.f), out = burst * (2 - burst);
            const float flight = std::clamp((own - kBurstSeconds) / kFlightSeconds, 0.f, 1.f), in = flight * flight;
            const Vec2 start = from + (bursts[i] - from) * out;
            particles[i]->SetWorldPosition(start + (to - start) * in);
            particles[i]->pose.scale = own < 0 ? 0 : 0.5f + 0.5f * out - 0.4f * in;
            particles[i]->pose.rotation = 40 * (1 - in) * (i % 2 ? 1.f : -1.f);
            if (flight < 1) continue;
            particles[i]->Destroy();
            if (!reached) onReached();  // the display counts while the rest arrive
            reached = true;
        }
        co_await NextFrame{};
    }
    for (const auto& particle : particles) {
        if (particle) particle->Destroy();
    }
    if (!reached) onReached();
}
