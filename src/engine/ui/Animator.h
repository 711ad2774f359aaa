// Moves an element and what is in it by clips that the template describes (docs/templates.md):
//
//     animator: animator start=Open
//       clip Open
//         panel scale=0:.5,.2:1
//       clip Close
//         panel alpha=0:1,.2:0
//
//     animator->SetTrigger("Close");  // in the code; the clip begins in the animator's next step
//
// A clip starts from the pose as laid out: what is on the screen depends only on the current clip and its time. It goes
// on while it cannot be seen.
//
// The calls that UI_TRIGGERS says are owed for a clip are made exactly once, so no screen waits for ever: by the clip,
// or in the next step when there is no such clip or another one takes its place, or, while the element is switched off,
// after the time that the clip would have taken.
//
// An element that is switched off begins with the start clip again when it comes back, unless the clip it was in still
// had calls to make or another one was started meanwhile: then it shows that one. A disabled animator stands still and
// then goes on.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fresh.h"
#include "engine/scene/Object.h"

struct Clip;
struct ClipCall;
struct TriggerContract;

class Animator : public Component {
    UI_COMPONENT(Animator, Component)
public:
    void SetTrigger(std::string name);  // waits for its clip's from= as long as it takes
    void ResetTrigger(std::string_view name);
    void SetBool(const std::string& name, bool on);  // a clip waits for it with on=name or on=!name
    void SetSpeed(float factor) { speed = factor; }  // 0: held still
    float Speed() const { return speed; }

    void Play(std::string_view clip);  // at once, from its beginning; nothing when there is no such clip
    void Play(std::string_view clip, bool loop);
    void Stop();                  // shows the pose as laid out
    void SetTime(float seconds);  // of the current clip
    std::string_view CurrentClip() const;
    bool IsOver() const { return running.clip < 0 || (running.over && !running.loop); }
    unsigned Rounds() const { return running.rounds; }  // how often a clip has come to its end
    float LengthOf(std::string_view clip) const;        // seconds at speed 1; 0 when there is no such clip

    std::vector<std::string> TriggersWithoutClip() const;  // their calls come, but nothing is seen

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnAnimate(float seconds) override;

private:
    friend class TemplateBuilder;
    struct Clips;
    struct Target {
        Ref<Object> object;
        int track = 0;
        float delay = 0;
        bool wasActive = true;  // before the clip, for those it switches on and off
    };
    void FireTriggers();
    bool Fire(const std::string& trigger);  // false: its clip waits for another one
    using Owed = std::vector<const char*>;  // names of operations of the owner
    Owed OwedFor(std::string_view trigger) const;
    void Begin(const Clip& clip, bool loop, Owed owed);
    void LeaveClip(const Owed& alsoOwedNext = {});
    void ClearPose();
    void MakeOverdueCalls();
    bool TakeCall(const ClipCall& call);  // false: it was made already
    void GoOnWhileHidden();
    Routine KeepPromises();
    void ShowPose();
    void MakeCalls(float until);
    float SpeedOf(const Clip& clip) const;
    bool HasCallsAhead() const;
    std::vector<Object*> TargetsOf(const std::vector<int>& numbers) const;

    std::shared_ptr<const Clips> clips;     // shared by all copies of the template
    std::vector<Ref<Object>> targets;       // by the numbers that the clips use
    std::vector<Ref<Component>> receivers;  // of the clips' calls
    Optional<Component> owner;              // the component whose field drives it
    const std::vector<TriggerContract>* contract = nullptr;
    std::string start;
    float speed = 1;

    struct Running {
        int clip = -1;
        unsigned plays = 0, rounds = 0;  // how often a clip was started, and came to its end
        float time = 0, length = 0, calledUntil = -1;
        bool loop = false, over = false, comesBack = false;
        std::vector<Target> targets;  // those of the current clip, with the copies that were made of them since
        std::vector<std::string> pending;
        std::map<std::string, bool, std::less<>> bools;
        // Owed by the current clip; to be made in the next step; made while hidden, so that the clip leaves them out.
        Owed owed, overdue, madeEarly;
        float hiddenTime = 0;  // since it was hidden in this clip
        RoutineHandle hidden;
    };
    Fresh<Running> running;
};
