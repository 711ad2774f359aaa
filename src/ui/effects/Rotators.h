// Small effects that run for ever: rays and spinners that turn, wheels that tick, rows of lamps, pictures that scroll,
// and a figure that fits its place. The scene is flat, so all turns are about the viewer's axis.
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/template/Fields.h"

class Character;

class RotatorConstant final : public Component {
    UI_COMPONENT(RotatorConstant, Component)
public:
    void RandomizeRotation();

    float degreesPerSecond = 0;     // above 0: counter-clockwise
    bool randomizeOnEnable = true;  // or it begins as laid out
    bool initRotationOnDisable = false;
    float smoothing = 0;  // seconds; evens out frames of different length

protected:
    void OnCreated() override { running.initialRotation = object->GetPlacement().rotation; }
    void OnEnabled() override;
    void OnFrame(float seconds) override;
    void OnDisabled() override;

private:
    struct Running {
        SmoothedFloat smoothedRotation{0};
        float initialRotation = 0;
    };
    Fresh<Running> running;
};

// Turns clockwise, a step at a time.
class RotatorConstantInterval final : public Component {
    UI_COMPONENT(RotatorConstantInterval, Component)
public:
    int GetNumRotationSteps() const;  // in a whole turn
    void SetRotation(int rotationIntervalNumber);
    void RandomizeRotation();

    float timeBetweenRotation = 1;  // seconds
    float rotationIntervalDegrees = 45;
    bool randomizeOnEnable = true;

protected:
    void OnEnabled() override;
    void OnFrame(float seconds) override;

private:
    struct Running {
        float timer = 0;
        int rotationIntervalNumber = 0;  // the next step
    };
    Fresh<Running> running;
};

class LightSequenceAnimator final : public Component {
    UI_COMPONENT(LightSequenceAnimator, Component)
public:
    void AllOff() { Light(0); }
    void AllOn() { Light(1); }
    void PlayPingPong();  // one lamp after the other, to and fro, until it is stopped; also after its page was hidden
    void FlashOnOff(int cycles, Action whenOver = {});
    void Stop();  // all are off; a callback that is due never comes

    float moveDuration = 0.1f;     // seconds from one lamp to the next
    float flashOnOffDuration = 1;  // seconds that they are off, and on

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Light(float alpha);
    void Run(float seconds);
    Routine PingPong();
    Routine Flash(int cycles);

    std::vector<Ref<Group>> lights;

    struct Running {
        float currentLightValue = 0;
        int lastLight = 0, direction = 1;
        RoutineHandle animation;
        bool runsToAndFro = false, flashes = false;
        Promise whenOver;
    };
    Fresh<Running> running;
};

// Scrolls a repeating picture through the image on its element.
class RawImageOffsetter final : public Component {
    UI_COMPONENT(RawImageOffsetter, Component)
public:
    Vec2 offsetPerSecond;  // in widths and heights of the picture

protected:
    void OnFrame(float seconds) override;
};

// Scales its element so that the figure below it fits into its rectangle.
class SkeletonGraphicSizer final : public Component {
    UI_COMPONENT(SkeletonGraphicSizer, Component)
public:
    void UpdateScale();

    float scaleMultiplier = 1;
    bool allowEnlargement = false;

protected:
    void OnStart() override { UpdateScale(); }
    void OnRectChanged() override { UpdateScale(); }
    void OnFrame(float) override { UpdateScale(); }

private:
    Optional<Character> skeletonGraphic;
};
