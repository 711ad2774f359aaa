#include "engine/ui/Animator.h"

#include "engine/core/Contains.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Clips.h"

UI_TEMPLATE(Animator, targets, receivers, owner, speed)

// ---- What screens say

void Animator::SetTrigger(std::string name) {
    if (!Contains(running.pending, name)) running.pending.push_back(std::move(name));
    GoOnWhileHidden();
}

void Animator::ResetTrigger(std::string_view name) {
    std::erase(running.pending, name);
}

void Animator::SetBool(const std::string& name, bool on) {
    const auto known = running.bools.find(name);
    if (known != running.bools.end() && known->second == on) return;
    running.bools[name] = on;
    ResetTrigger(on ? "!" + name : name);
    SetTrigger(on ? name : "!" + name);
}

std::string_view Animator::CurrentClip() const {
    return running.clip < 0 ? std::string_view() : std::string_view(clips->all[static_cast<size_t>(running.clip)].name);
}

float Animator::LengthOf(std::string_view name) const {
    const Clip* clip = clips ? clips->Find(name) : nullptr;
    if (!clip) return 0;
    float length = clip->length;
    for (const ClipTrack& track : clip->tracks) {
        const size_t count = TargetsOf(track.targets).size();
        const float last = track.delay + track.stagger * static_cast<float>(count > 0 ? count - 1 : 0);
        length = std::max(length, last + track.Length());
    }
    return length;
}

std::vector<std::string> Animator::TriggersWithoutClip() const {
    std::vector<std::string> names;
    if (!contract) return names;
    for (const TriggerContract& trigger : *contract) {
        const auto starts = [&](const Clip& clip) { return clip.on == trigger.trigger; };
        if (std::string_view(trigger.trigger) == "*") continue;  // any name
        if (!clips || std::none_of(clips->all.begin(), clips->all.end(), starts)) names.push_back(trigger.trigger);
    }
    return names;
}

// ---- Clips

void Animator::OnEnabled() {
    if (running.comesBack) ClearPose();
    running.comesBack = false;
    const Clip* first = running.clip < 0 && clips ? clips->Find(start) : nullptr;
    if (first) Begin(*first, first->loop, {});  // the start clip owes no calls
}

void Animator::OnDisabled() {
    if (object->IsActiveInTree()) return;  // only the animator was disabled
    running.comesBack = !HasCallsAhead();
    if (running.comesBack) running.bools.clear();
    running.hiddenTime = 0;
    GoOnWhileHidden();
}

bool Animator::HasCallsAhead() const {
    if (running.clip < 0) return false;
    const Clip& clip = clips->all[static_cast<size_t>(running.clip)];
    return !running.loop && !running.over &&
           std::any_of(clip.calls.begin(), clip.calls.end(), [&](const ClipCall& call) {
               return call.run && (call.at < 0 ? running.length : call.at) > running.calledUntil;
           });
}

void Animator::Stop() {
    LeaveClip();
    ClearPose();
    GoOnWhileHidden();
}

void Animator::ClearPose() {
    const std::vector<Target> left = std::exchange(running.targets, {});  // switching one off may play something here
    const int clip = std::exchange(running.clip, -1);
    for (const Target& target : left) {
        if (!target.object) continue;
        clips->all[static_cast<size_t>(clip)].tracks[static_cast<size_t>(target.track)].Clear(*target.object,
                                                                                              target.wasActive);
    }
}

// Includes the rows that a list has copied since, which it finds by the name of the template's row.
std::vector<Object*> Animator::TargetsOf(const std::vector<int>& numbers) const {
    std::vector<Object*> objects;
    for (const int number : numbers) {
        if (Object* object = targets[static_cast<size_t>(number)].get()) objects.push_back(object);
    }
    if (objects.empty() || !objects.back()->Parent() || objects.back()->name.empty()) return objects;
    const std::string& shared = objects.back()->name;
    for (const auto& sibling : objects.back()->Parent()->Children()) {
        const bool known = Contains(objects, sibling.get());
        if (sibling->name == shared && !known) objects.push_back(sibling.get());
    }
    return objects;
}

void Animator::Play(std::string_view name) {
    const Clip* clip = clips ? clips->Find(name) : nullptr;
    if (clip) Play(name, clip->loop);
}

void Animator::Play(std::string_view name, bool loop) {
    const Clip* clip = clips ? clips->Find(name) : nullptr;
    if (!clip) return;
    Owed owed = OwedFor(clip->on);
    LeaveClip(owed);
    Begin(*clip, loop, std::move(owed));
    GoOnWhileHidden();
}

void Animator::Begin(const Clip& clip, bool loop, Owed owed) {
    ClearPose();
    running.owed = std::move(owed);
    running.madeEarly.clear();
    running.hiddenTime = 0;
    running.comesBack = false;  // also when it is hidden now: this is what it shows next
    running.clip = static_cast<int>(&clip - clips->all.data());
    running.time = 0;
    running.calledUntil = -1;
    ++running.plays;
    running.length = clip.length;
    running.loop = loop;
    running.over = false;
    const bool off = clip.on.starts_with('!');
    running.bools[clip.on.substr(off ? 1 : 0)] = !off;  // whoever has started it, this state is now shown
    for (size_t track = 0; track < clip.tracks.size(); ++track) {
        const ClipTrack& moved = clip.tracks[track];
        float delay = moved.delay;
        for (Object* object : TargetsOf(moved.targets)) {
            running.targets.push_back({object, static_cast<int>(track), delay, object->IsActive()});
            running.length = std::max(running.length, delay + moved.Length());
            delay += moved.stagger;
        }
    }
    ShowPose();
}

void Animator::SetTime(float seconds) {
    if (running.clip < 0) return;
    running.time = seconds;
    running.calledUntil = seconds > 0 ? seconds : -1;
    running.over = false;
    ShowPose();
}

void Animator::ShowPose() {
    const auto keep = clips;
    const Clip& clip = keep->all[static_cast<size_t>(running.clip)];
    const unsigned play = running.plays;
    // Switching an element on may play something here.
    for (size_t i = 0; i < running.targets.size() && running.plays == play; ++i) {
        const Target target = running.targets[i];
        if (!target.object) continue;
        clip.tracks[static_cast<size_t>(target.track)].Show(*target.object, running.time - target.delay);
    }
}

// ---- Owed calls

Animator::Owed Animator::OwedFor(std::string_view trigger) const {
    if (!contract) return {};
    const auto isIt = [&](const TriggerContract& known) { return trigger == known.trigger; };
    const auto found = std::find_if(contract->begin(), contract->end(), isIt);
    return found == contract->end() ? Owed() : found->owedCalls;
}

// Calls that the next clip makes as well are left to it, so that they come only once.
void Animator::LeaveClip(const Owed& alsoOwedNext) {
    for (const char* call : std::exchange(running.owed, {})) {
        const bool comes = Contains(alsoOwedNext, call);
        if (!comes) running.overdue.push_back(call);
    }
}

void Animator::MakeOverdueCalls() {
    const Ref<Animator> self = this;
    for (const char* call : std::exchange(running.overdue, {})) {
        if (!self || !owner) return;
        Component& receiver = *owner.get();
        if (const Operation operation = Operations::Find(receiver, call)) {
            RunGuarded(call, &receiver, [&] { operation(receiver); });
        }
    }
}

bool Animator::TakeCall(const ClipCall& call) {
    const auto isIt = [&](const char* owed) { return owner && Operations::Find(*owner.get(), owed) == call.run; };
    std::erase_if(running.owed, isIt);
    return std::erase_if(running.madeEarly, isIt) == 0;
}

void Animator::GoOnWhileHidden() {
    const bool hasWork = !running.pending.empty() || !running.owed.empty() || !running.overdue.empty();
    if (!hasWork || AcceptsRoutines() || running.hidden.Running()) return;
    running.hidden = StartLastingRoutine(KeepPromises());
}

Routine Animator::KeepPromises() {
    while (true) {
        co_await NextFrame{};
        if (AcceptsRoutines()) break;  // it is seen again
        if (!IsEnabled()) continue;
        FireTriggers();
        if (running.clip >= 0) {
            const Clip& clip = clips->all[static_cast<size_t>(running.clip)];
            running.hiddenTime += static_cast<float>(Time::FrameSeconds()) * SpeedOf(clip);
        }
        if (running.time + running.hiddenTime >= running.length) {
            running.madeEarly.insert(running.madeEarly.end(), running.owed.begin(), running.owed.end());
            LeaveClip();
        }
        MakeOverdueCalls();
        if (running.owed.empty() && running.overdue.empty()) break;
    }
}

// ---- Steps

bool Animator::Fire(const std::string& trigger) {
    bool waits = false;
    if (clips) {
        for (const Clip& clip : clips->all) {
            if (clip.on != trigger) continue;
            if (clip.from.empty() || Contains(clip.from, CurrentClip())) {
                Owed owed = OwedFor(trigger);
                LeaveClip(owed);
                MakeOverdueCalls();  // first: whoever hears them may play something, but this clip comes later
                if (!IsDestroyed()) Begin(clip, clip.loop, std::move(owed));
                return true;
            }
            waits = true;
        }
    }
    if (waits) return false;
    for (const char* call : OwedFor(trigger)) running.overdue.push_back(call);  // there is no clip that makes them
    MakeOverdueCalls();
    return true;
}

void Animator::FireTriggers() {
    std::vector<std::string> waiting;
    for (const std::string& trigger : std::exchange(running.pending, {})) {
        if (!Fire(trigger)) waiting.push_back(trigger);
        if (IsDestroyed()) return;
    }
    running.pending.insert(running.pending.begin(), waiting.begin(), waiting.end());
}

float Animator::SpeedOf(const Clip& clip) const {
    return std::max(0.f, speed * clip.speed);
}

void Animator::OnAnimate(float seconds) {
    FireTriggers();
    MakeOverdueCalls();
    if (IsDestroyed() || running.clip < 0) return;  // a call may destroy this screen

    const Clip& clip = clips->all[static_cast<size_t>(running.clip)];
    const bool mayRest = running.loop && !clip.always && running.owed.empty();
    const float time = running.time + seconds * SpeedOf(clip) * (mayRest ? Calm::Pace() : 1);
    const bool stays = running.over && !running.loop;
    const bool hasBegun = running.calledUntil < 0;  // then the calls at time 0 are still to be made
    if (stays || (time == running.time && !hasBegun)) return;
    if (!clip.loop) Calm::Disturb();
    running.time = running.loop && running.length > 0 ? std::fmod(time, running.length) : time;
    ShowPose();
    MakeCalls(time);
}

void Animator::MakeCalls(float until) {
    const auto keep = clips;
    const Clip& clip = keep->all[static_cast<size_t>(running.clip)];
    const unsigned play = running.plays;
    const float length = running.length, from = std::exchange(running.calledUntil, until);
    for (const ClipCall& call : clip.calls) {
        const float at = call.at < 0 ? length : call.at;
        if (at <= from || at > until) continue;
        if (call.sound) {
            Sounds::Play(call.sound);
        } else if (const Ref<Component>& receiver = receivers[static_cast<size_t>(call.receiver)];
                   receiver && TakeCall(call)) {
            RunGuarded(clip.name.c_str(), receiver.get(), [&] { call.run(*receiver, call.argument); });
        }
        if (IsDestroyed() || running.plays != play) return;  // it has started another clip, or this one anew
    }
    if (until < length) return;
    running.over = true;
    ++running.rounds;
    const bool goesRound = running.loop && length > 0;
    const Clip* next = goesRound ? nullptr : keep->Find(clip.then);
    if (next) return Begin(*next, next->loop, std::exchange(running.owed, {}));  // the next clip may make those calls
    LeaveClip();
    if (!goesRound) return;
    running.calledUntil = -1;
    MakeCalls(std::fmod(until, length));  // of the next round
}
