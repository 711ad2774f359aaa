#include "engine/ui/Animator.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Clips.h"

UI_TEMPLATE(Animator, targets, receivers, owner, speed)

void Animator::SetTrigger(std::string name) {
    running.pending.push_back(std::move(name));
}
void Animator::SetBool(const std::string& name, bool on) {
    SetTrigger(on ? name : "!" + name);
}

std::string_view Animator::CurrentClip() const {
    return running.clip < 0 ? std::string_view() : std::string_view(clips->all[static_cast<size_t>(running.clip)].name);
}

void Animator::OnEnabled() {
    if (running.clip < 0 && !start.empty()) Play(start);
}

void Animator::Play(std::string_view name) {
    if (!clips) return;
    const auto found =
        std::find_if(clips->all.begin(), clips->all.end(), [name](const Clip& c) { return c.name == name; });
    if (found == clips->all.end()) return;
    for (const Target& target : running.targets) {  // back to the pose as laid out
        if (!target.object) continue;
        target.object->pose = {};
        if (!target.wasActive) target.object->SetActive(false);
    }
    running.targets.clear();
    running.clip = static_cast<int>(found - clips->all.begin());
    running.time = 0;
    running.length = found->length;

    for (size_t track = 0; track < found->tracks.size(); ++track) {
        const ClipTrack& moved = found->tracks[track];
        std::vector<Object*> objects;
        for (const int number : moved.targets) {
            if (Object* object = targets[static_cast<size_t>(number)].get()) objects.push_back(object);
        }
        if (!objects.empty() && objects.back()->Parent() && !objects.back()->name.empty()) {
            const std::string& shared = objects.back()->name;  // rows that a list has copied since belong to it too
            for (const auto& sibling : objects.back()->Parent()->Children()) {
                const bool known = std::find(objects.begin(), objects.end(), sibling.get()) != objects.end();
                if (sibling->name == shared && !known) objects.push_back(sibling.get());
            }
        }
        for (size_t i = 0; i < objects.size(); ++i) {
            const float delay = moved.delay + moved.stagger * static_cast<float>(i);
            running.targets.push_back({objects[i], static_cast<int>(track), delay, objects[i]->IsActive()});
            running.length = std::max(running.length, delay + moved.curve.Length());
        }
    }
    ShowPose();
}

void Animator::ShowPose() {
    const Clip& clip = clips->all[static_cast<size_t>(running.clip)];
    const std::vector<Target> shown = running.targets;  // switching an object on may play something here
    for (const Target& target : shown) {
        if (!target.object) continue;
        const ClipTrack& track = clip.tracks[static_cast<size_t>(target.track)];
        const float value = track.curve.At(running.time - target.delay, track.ease);
        Pose& pose = target.object->pose;
        switch (track.property) {
            case ClipProperty::X:
                pose.move.x = value;
                break;
            case ClipProperty::Y:
                pose.move.y = value;
                break;
            case ClipProperty::Scale:
                pose.scale = value;
                break;
            case ClipProperty::ScaleX:
                pose.scaleX = value;
                break;
            case ClipProperty::Rotate:
                pose.rotation = value;
                break;
            case ClipProperty::Alpha:
                pose.alpha = value;
                break;
            case ClipProperty::Active:
                target.object->SetActive(value > 0.5f);
                break;
        }
    }
}

// Without a clip for a trigger its owed calls come now, so whoever waits for them goes on.
void Animator::Fire(const std::string& trigger) {
    if (clips) {
        for (const Clip& clip : clips->all) {
            if (clip.on == trigger) return Play(clip.name);
        }
    }
    if (!contract) return;
    for (const TriggerContract& known : *contract) {
        if (trigger != known.trigger) continue;
        for (const char* call : known.owedCalls) {
            Component* receiver = owner.get();
            if (!receiver) return;
            RunGuarded(call, receiver, [&] { Operations::Find(*receiver, call)(*receiver); });
        }
    }
}

void Animator::OnAnimate(float seconds) {
    const Ref<Animator> self = this;  // a call may destroy this screen
    const std::vector<std::string> triggers = std::move(running.pending);
    running.pending.clear();
    for (const std::string& trigger : triggers) {
        Fire(trigger);
        if (!self) return;
    }
    if (running.clip < 0 || speed == 0) return;
    const float before = running.time;
    running.time += seconds * speed;
    ShowPose();
    MakeCalls(before, running.time);
}

void Animator::MakeCalls(float from, float to) {
    const Ref<Animator> self = this;
    const auto keep = clips;
    const int playing = running.clip;
    const Clip& clip = keep->all[static_cast<size_t>(playing)];
    const float length = running.length;
    for (const ClipCall& call : clip.calls) {
        const float at = call.at < 0 ? length : call.at;
        if (at < from || at >= to) continue;
        if (call.sound) {
            Sounds::Play(call.sound);
        } else if (Component* receiver = receivers[static_cast<size_t>(call.receiver)].get()) {
            RunGuarded(clip.name.c_str(), receiver, [&] { call.run(*receiver); });
        }
        if (!self || running.clip != playing) return;
    }
    if (to < length) return;
    if (clip.loop && length > 0) {
        running.time = std::fmod(to, length);
    } else if (!clip.then.empty()) {
        Play(clip.then);
    }
}
