#include "ui/effects/Rotators.h"

#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Character.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(RotatorConstant, degreesPerSecond, randomizeOnEnable, initRotationOnDisable, smoothing)
UI_TEMPLATE(RotatorConstantInterval, timeBetweenRotation, rotationIntervalDegrees, randomizeOnEnable)
UI_TEMPLATE(LightSequenceAnimator, lights, moveDuration, flashOnOffDuration)
UI_CALLS(LightSequenceAnimator, AllOff, AllOn, PlayPingPong, Stop)
UI_TEMPLATE(RawImageOffsetter, offsetPerSecond)
UI_TEMPLATE(SkeletonGraphicSizer, skeletonGraphic, scaleMultiplier, allowEnlargement)

// ---- Turning

void RotatorConstant::RandomizeRotation() {
    object->SetRotation(object->GetPlacement().rotation - Random::Float(0, 360, Random::Look));
}

void RotatorConstant::OnEnabled() {
    running.smoothedRotation.smoothing = smoothing;
    running.smoothedRotation.UpdateWithoutSmoothing(0);
    if (randomizeOnEnable) RandomizeRotation();
}

void RotatorConstant::OnFrame(float seconds) {
    if (seconds <= 0) return;
    running.smoothedRotation.UpdateValue(degreesPerSecond * seconds);
    running.smoothedRotation.UpdateSmoothing();
    object->SetRotation(std::fmod(object->GetPlacement().rotation + running.smoothedRotation.smoothedValue, 360.f));
}

void RotatorConstant::OnDisabled() {
    if (initRotationOnDisable) object->SetRotation(running.initialRotation);
}

int RotatorConstantInterval::GetNumRotationSteps() const {
    return rotationIntervalDegrees == 0 ? 1 : std::max(1, static_cast<int>(360 / std::abs(rotationIntervalDegrees)));
}
void RotatorConstantInterval::SetRotation(int rotationIntervalNumber) {
    object->SetRotation(-rotationIntervalDegrees * static_cast<float>(rotationIntervalNumber));
}
void RotatorConstantInterval::RandomizeRotation() {
    const int number = Random::Below(GetNumRotationSteps(), Random::Look);
    SetRotation(number);
    running.rotationIntervalNumber = (number + 1) % GetNumRotationSteps();
}

void RotatorConstantInterval::OnEnabled() {
    if (randomizeOnEnable) RandomizeRotation();
}
void RotatorConstantInterval::OnFrame(float seconds) {
    running.timer -= seconds;
    if (running.timer > 0) return;
    SetRotation(running.rotationIntervalNumber);
    running.timer = timeBetweenRotation;
    running.rotationIntervalNumber = (running.rotationIntervalNumber + 1) % GetNumRotationSteps();
}

// ---- Lamps

void LightSequenceAnimator::Light(float alpha) {
    for (const auto& light : lights) light->alpha = alpha;
}

void LightSequenceAnimator::Stop() {
    running.whenOver.CallOff();
    running.animation.Stop();
    running.runsToAndFro = running.flashes = false;
    AllOff();
    running.currentLightValue = 0;
    running.lastLight = 0;
    running.direction = 1;
}

void LightSequenceAnimator::PlayPingPong() {
    Stop();
    running.runsToAndFro = true;
    if (AcceptsRoutines()) running.animation = StartRoutine(PingPong());
}
void LightSequenceAnimator::OnEnabled() {
    if (running.runsToAndFro) PlayPingPong();
}
void LightSequenceAnimator::OnDisabled() {
    if (!std::exchange(running.flashes, false)) return;
    running.animation.Stop();
    AllOff();
    running.whenOver = {};
}
Routine LightSequenceAnimator::PingPong() {
    while (true) {
        Run(static_cast<float>(Time::FrameSeconds()) * Calm::Pace());
        co_await NextFrame{};
    }
}

void LightSequenceAnimator::Run(float seconds) {
    if (lights.empty()) return;
    const int last = static_cast<int>(lights.size()) - 1;
    const auto nearest = [](float value) { return static_cast<int>(std::nearbyint(value)); };
    lights[running.lastLight]->alpha = 0;
    const float step = moveDuration > 0 ? std::min(seconds / moveDuration, 1.f) : 1;
    running.currentLightValue += step * static_cast<float>(running.direction);
    if (nearest(running.currentLightValue) < 0 || nearest(running.currentLightValue) > last) {
        running.direction = -running.direction;
        running.currentLightValue += static_cast<float>(running.direction);
    }
    running.lastLight = std::clamp(nearest(running.currentLightValue), 0, last);
    lights[running.lastLight]->alpha = 1;
}

void LightSequenceAnimator::FlashOnOff(int cycles, Action whenOver) {
    Stop();
    running.whenOver = Promise(std::move(whenOver));
    running.flashes = true;
    if (!AcceptsRoutines()) return OnDisabled();
    const RoutineHandle started = StartRoutine(Flash(cycles));
    if (started.Running())
        running.animation = started;  // otherwise it is over already, and its callback may have started another
}
Routine LightSequenceAnimator::Flash(int cycles) {
    for (int i = 0; i < cycles; ++i) {
        co_await Wait{flashOnOffDuration};
        AllOn();
        co_await Wait{flashOnOffDuration};
        AllOff();
    }
    running.flashes = false;
    std::exchange(running.whenOver, {}).Keep();
}

// ---- Pictures and figures

void RawImageOffsetter::OnFrame(float seconds) {
    Image* image = object->Get<Image>();
    if (!image) return;
    const Vec2 size = image->uv.Size(), moved = image->uv.min + offsetPerSecond * seconds;
    // Looks the same, and the numbers never grow.
    const Vec2 start = moved - Vec2{std::floor(moved.x), std::floor(moved.y)};
    image->uv = {start, start + size};
}

void SkeletonGraphicSizer::UpdateScale() {
    if (!skeletonGraphic) return;
    const Vec2 room = object->Size(), figure = skeletonGraphic.get()->FigureSize();
    const float least = std::min(room.x, room.y), largest = std::max(figure.x, figure.y);
    if (least <= 0 || largest <= 0) return;
    const float scale = scaleMultiplier * least / largest;
    object->SetScale(allowEnlargement ? scale : std::min(scale, 1.f));
}
