#include "events/journey/PrizeWheel.h"

#include <cmath>

#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(PrizeWheelLabel, ground, lights, edge, winnerLight, label, image, grounds)
UI_TEMPLATE(PrizeWheel, spinnerRectTr, speedLines, pointerTransform, wheelLabelList, maxDegreesPerSecond,
            timeToReachMaxSpeed, minSpinTime, stopTime, preferredNumberOfOptions, pointerRotationDegreesPerSecond,
            pointerRotationAmount, spinWheelAudio, wheelStopAudio)

namespace {

float WrapAngle(float angle) {
    const float rest = std::fmod(angle, 360.f);
    return rest < 0 ? rest + 360 : rest;
}

}  // namespace

// ---- A place

void PrizeWheelLabel::SetPlace(int index, int total) {
    const float part = 1 / static_cast<float>(total);
    object->SetRotation(360 * part * static_cast<float>(index));
    ground->SetSprite(grounds.all.at(static_cast<size_t>(index) % grounds.all.size()));
    const auto cut = [part](Image& disc) {
        disc.SetFill(part);
        disc.object->SetRotation(180 * part);
    };
    cut(*ground);
    for (const auto& light : lights) cut(*light);
    edge->SetRotation(180 * part);
    SetWinning(false);
}
void PrizeWheelLabel::ShowText(const std::string& option) {
    label->SetText(option);
    image->object->SetActive(false);
}
void PrizeWheelLabel::ShowIcon(const Sprite& picture) {
    label->SetText({});
    image->object->SetActive(true);
    image->SetSprite(picture);
}

// ---- What is on it

int PrizeWheel::Arrange(int numOptions) {
    const bool comesOutEven = numOptions > 0 && preferredNumberOfOptions % numOptions == 0;
    running.numOptions = numOptions;
    running.numPlaces = comesOutEven ? std::max(preferredNumberOfOptions, numOptions) : numOptions;
    ScrollItemManager<PrizeWheelLabel>(wheelLabelList).GetScrollItems(running.numPlaces);
    for (int i = 0; i < running.numPlaces; ++i) wheelLabelList[i]->SetPlace(i, running.numPlaces);
    return running.numPlaces;
}
void PrizeWheel::SetLabels(const std::vector<std::string>& labels) {
    const size_t places = static_cast<size_t>(Arrange(static_cast<int>(labels.size())));
    for (size_t i = 0; i < places; ++i) wheelLabelList[i]->ShowText(labels[i % labels.size()]);
}
void PrizeWheel::SetIcons(const std::vector<Sprite>& icons) {
    const size_t places = static_cast<size_t>(Arrange(static_cast<int>(icons.size())));
    for (size_t i = 0; i < places; ++i) wheelLabelList[i]->ShowIcon(icons[i % icons.size()]);
}

// ---- A spin

void PrizeWheel::Spin() {
    if (IsTurning() || running.numPlaces == 0) return;
    running.isWaitingForResult = true;
    for (const auto& place : wheelLabelList) place->SetWinning(false);
    running.turning = StartRoutine(Turn());
}
void PrizeWheel::StopSpinning(int resultIndex) {
    const int repetitions = running.numOptions > 0 ? running.numPlaces / running.numOptions : 0;
    running.stopPlace = resultIndex + running.numOptions * Random::Below(repetitions, Random::Look);
    running.isWaitingForResult = false;
}

Routine PrizeWheel::Turn() {
    running.sound = Sounds::Play(spinWheelAudio, {.loop = true});
    speedLines->SetActive(true);
    running.pointerPhase = 0;
    float elapsed = 0;
    const float atLeast = std::max(timeToReachMaxSpeed, minSpinTime);
    do {
        const float seconds = static_cast<float>(Time::FrameSeconds());
        elapsed += seconds;
        const float gained = timeToReachMaxSpeed > 0 ? std::min(1.f, elapsed / timeToReachMaxSpeed) : 1;
        running.speed = maxDegreesPerSecond * gained;
        TurnTo(running.angle + running.speed * seconds);
        AnimatePointer(seconds);
        co_await NextFrame{};
    } while (running.isWaitingForResult || elapsed < atLeast);
    speedLines->SetActive(false);
    co_await RunOut();
    Finish();
}

// Turns at full speed up to where an even slowing down ends on the result.
Routine PrizeWheel::RunOut() {
    const float speed = running.speed;
    const float slowingWay = speed * stopTime / 2;
    const float stopAngle = 360 * static_cast<float>(running.stopPlace) / static_cast<float>(running.numPlaces);
    float ahead = WrapAngle(stopAngle - slowingWay - running.angle);
    while (ahead > 0 && stopTime > 0) {
        const float seconds = static_cast<float>(Time::FrameSeconds());
        ahead -= speed * seconds;
        TurnTo(running.angle + speed * seconds);
        AnimatePointer(seconds);
        co_await NextFrame{};
    }
    const float way = slowingWay + ahead, time = stopTime > 0 && speed > 0 ? 2 * way / speed : 0;
    for (float elapsed = 0; elapsed < time;) {
        const float seconds = static_cast<float>(Time::FrameSeconds());
        elapsed += seconds;
        const float left = std::max(0.f, 1 - elapsed / time);
        running.speed = speed * left;
        TurnTo(stopAngle - way * left * left);
        AnimatePointer(seconds);
        co_await NextFrame{};
    }
}

void PrizeWheel::Finish() {
    running.speed = 0;
    running.sound.Stop(.1f);
    speedLines->SetActive(false);
    TurnTo(360 * static_cast<float>(running.stopPlace) / static_cast<float>(running.numPlaces));
    wheelLabelList[running.stopPlace]->SetWinning(true);
    if (pointerTransform) pointerTransform.get()->SetRotation(0);
    Sounds::Play(wheelStopAudio);
}

void PrizeWheel::TurnTo(float angle) {
    Calm::Disturb();
    running.angle = WrapAngle(angle);
    spinnerRectTr->SetRotation(-running.angle);
}
// To and fro, the faster and wider the faster the wheel turns.
void PrizeWheel::AnimatePointer(float seconds) {
    const float widest = std::abs(pointerRotationAmount), part = running.speed / maxDegreesPerSecond;
    running.sound.SetPitch(.4f + .6f * part);
    if (!pointerTransform) return;
    running.pointerPhase += part * pointerRotationDegreesPerSecond * seconds;
    const float phase = std::fmod(running.pointerPhase, 2 * widest);
    pointerTransform.get()->SetRotation(part * (phase < widest ? phase : 2 * widest - phase));
}
