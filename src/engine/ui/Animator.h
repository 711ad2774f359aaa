// Plays the clips of a template. What is on the screen depends only on the current clip and its time: a clip starts
// from the pose as laid out, so no state is left over. Triggers act in the animator's next step, never inside
// SetTrigger; a trigger without a clip makes the calls owed for it in that step, so no screen waits for ever.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fresh.h"
#include "engine/scene/Object.h"

struct TriggerContract;

class Animator : public Component {
    UI_COMPONENT(Animator, Component)
public:
    void SetTrigger(std::string name);
    void SetBool(const std::string& name, bool on);  // a clip waits for it with on=name or on=!name
    void Play(std::string_view clip);
    std::string_view CurrentClip() const;
    void SetSpeed(float factor) { speed = factor; }  // 0: held still

protected:
    void OnEnabled() override;
    void OnAnimate(float seconds) override;

private:
    friend class TemplateBuilder;
    struct Clips;
    void Fire(const std::string& trigger);
    void ShowPose();
    void MakeCalls(float from, float to);

    std::shared_ptr<const Clips> clips;     // shared by all copies of the template
    std::vector<Ref<Object>> targets;       // by the numbers that the clips use
    std::vector<Ref<Component>> receivers;  // of the clips' calls
    Optional<Component> owner;              // the component whose field drives it
    const std::vector<TriggerContract>* contract = nullptr;
    std::string start;
    float speed = 1;

    struct Target {
        Ref<Object> object;
        int track = 0;
        float delay = 0;
        bool wasActive = true;  // before the clip, for those it switches on and off
    };
    struct Running {
        int clip = -1;
        float time = 0, length = 0;
        std::vector<Target> targets;  // those of the current clip, with the copies that were made of them since
        std::vector<std::string> pending;
    };
    Fresh<Running> running;
};
