// A figure that screens animate by name: one animation now, others after it. Its template draws the figure of parts, or
// of pictures that follow each other, and has a clip for each animation:
//
//     catFace: Character 400x500
//       animator: animator start=Idle
//         clip Idle loop
//           tail rotate=0:-8,.6:8,1.2:-8
//         clip Wave
//           arm rotate=0:0,.2:60,.4:20,.6:60,.8:0
//       tail: image ...
//
//     catFace->SetAnimation("Wave", false);
//     catFace->AddAnimation("Idle", true);
#pragma once

#include "engine/core/Fresh.h"
#include "engine/scene/Object.h"

class Animator;

class Character : public Component {
    UI_COMPONENT(Character, Component)
public:
    void SetAnimation(std::string_view name, bool loop);  // at once, and forgets those that were to follow
    void AddAnimation(std::string_view name, bool loop);  // when the one before has come to its end
    void Clear();                                         // stands still, as laid out

    bool HasAnimation(std::string_view name) const { return Duration(name) > 0; }
    float Duration(std::string_view name) const;  // seconds at speed 1; 0 when there is none of that name
    std::string_view CurrentAnimation() const;
    void SetSpeed(float factor);
    void SetTime(float seconds);  // of the current animation
    Vec2 FigureSize() const { return object->Size(); }

protected:
    void OnAnimate(float seconds) override;

private:
    Ref<Animator> animator;

    struct Next {
        std::string name;
        bool loop = false;
    };
    struct Running {
        std::vector<Next> queue;
        unsigned rounds = 0;  // of the animator, in the last step
    };
    Fresh<Running> running;
};
