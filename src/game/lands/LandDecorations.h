// Components that bring the templates of lands to life.
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

// Stands there once the land is complete: a balloon, a firework.
class CompleteLandItemView final : public Component {
    UI_COMPONENT(CompleteLandItemView, Component)
public:
    void SetRotation(float degrees);  // about the vertical axis: 180 looks the other way
    void SetScale(float scale);

private:
    Ref<Object> rotationTransform, scaleTransform;
};

// Turns by the game's clock: all of them keep step, also those that a building's next level brings anew.
class LandAnimationGroupTag final : public Component {
    UI_COMPONENT(LandAnimationGroupTag, Component)
protected:
    void OnStart() override;

private:
    Ref<SimpleAnimation> animator;
};

// Drifts across its parent, again and again.
class CloudAnimator final : public Component {
    UI_COMPONENT(CloudAnimator, Component)
public:
    enum class Direction { LeftToRight, RightToLeft } direction = Direction::LeftToRight;
    float totalMoveTime = 10;      // seconds for the parent's width
    bool backToInitalPos = false;  // begins a little before where it was laid out, not at the other side

protected:
    void OnFrame(float seconds) override;

private:
    struct Running {
        float way = 0;  // canvas units since it was laid out there
    };
    Fresh<Running> running;
};
bool ParseValue(CloudAnimator::Direction& value, std::string_view text);

// A far background passes more slowly than the land, and without an end. The background is one width of a picture that
// repeats itself, and holds a copy on each side:
//
//     BackgroundParallax parallaxAmount=.6
//       cameraTransform: scroll horizontal vertical=no
//         box 5000x300
//           background: box 900x300
class BackgroundParallax final : public Component {
    UI_COMPONENT(BackgroundParallax, Component)
public:
    float parallaxAmount = 0;  // 0: it lies with all else, 1: it goes along with whoever looks

protected:
    void OnStart() override { running.seenFrom = Camera(); }
    void OnLateFrame(float seconds) override;

private:
    float Camera() const;  // in canvas units of where the background lies

    Ref<Object> cameraTransform, background;
    struct Running {
        float seenFrom = 0, startPos = 0;
    };
    Fresh<Running> running;
};

// A tread that runs: its picture scrolls along it.
class TankTreadSpeedController final : public Component {
    UI_COMPONENT(TankTreadSpeedController, Component)
public:
    void SetTreadSpeed(float value) { speed = value; }

    float speed = 0;  // lengths of the picture in a second

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Image> treadMaterial;
};

// Walks along its points and rests at each; to and fro, or from the start again.
class CatWalkingAnimator final : public Component {
    UI_COMPONENT(CatWalkingAnimator, Component)
public:
    float walkSpeed = 1;                       // tenths of the screen's height in a second
    float pointWaitTime = 0, endWaitTime = 0;  // seconds
    bool pingPong = false;

protected:
    void OnEnabled() override;

private:
    Routine LoopThroughPoints();
    Routine MoveToPoint(size_t number);

    Ref<Object> catTransform, catRotation;  // the first is moved, the second is mirrored
    Ref<Animator> catAnimator;
    std::vector<Ref<Object>> points;
};
