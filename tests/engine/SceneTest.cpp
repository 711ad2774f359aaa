#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"

namespace {

std::vector<std::string> calls;

class Recorder : public Component {
    UI_COMPONENT(Recorder, Component)
public:
    std::string id;
    bool failing = false;
    Action inFrame;
    Ref<Object> part;
    std::vector<Ref<Object>> found;  // set by code, not by the template
    Event<> onPressed;

    Routine Blink() {
        while (true) {
            Note("routine");
            co_await NextFrame{};
        }
    }

protected:
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStart() override { Note("start"); }
    void OnFrame(float) override {
        Note("frame");
        inFrame();
        if (failing) throw std::runtime_error("broken");
    }
    void OnAnimate(float) override { Note("animate"); }
    void OnLateFrame(float) override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }

private:
    void Note(const char* what) { calls.push_back(id + what); }
};
UI_TEMPLATE(Recorder, id, part)

class SceneTest : public testing::Test {
protected:
    SceneTest() { calls.clear(); }
    Recorder* Add(const std::string& id, Object* parent = nullptr) {
        auto object = std::make_unique<Object>(id);
        object->Add<Recorder>()->id = id;
        return (parent ? parent : &scene.Root())->AddChild(std::move(object))->Get<Recorder>();
    }
    void Frame() {
        scene.BeginFrame(0.1);
        scene.Step(0.1);
        scene.EndFrame();
    }
    std::vector<std::string> Taken() { return std::exchange(calls, {}); }

    Scene scene;
};
using Calls = std::vector<std::string>;

TEST_F(SceneTest, HooksComeInTheStatedOrder) {
    Recorder* one = Add("");
    EXPECT_EQ(Taken(), (Calls{"created", "enabled"}));
    one->StartRoutine(one->Blink());
    Frame();
    EXPECT_EQ(Taken(), (Calls{"routine", "start", "frame", "routine", "animate", "late"}));
    one->object->SetActive(false);
    EXPECT_EQ(Taken(), Calls{"disabled"});
    Frame();
    EXPECT_EQ(Taken(), Calls{});
    one->object->SetActive(true);  // routines ended with the deactivation; OnStart does not come again
    Frame();
    EXPECT_EQ(Taken(), (Calls{"enabled", "frame", "animate", "late"}));
    one->object->Destroy();
    EXPECT_EQ(Taken(), Calls{});
    Frame();  // it no longer takes part in this one
    EXPECT_EQ(Taken(), (Calls{"disabled", "destroyed"}));
}

TEST_F(SceneTest, WhatComesDuringAFrameHasItsFirstOneBeforeItIsDrawn) {
    Recorder* one = Add("");
    one->inFrame = Unowned([this] {
        if (scene.Root().Children().size() == 1) Add("new ");
    });
    Frame();
    EXPECT_EQ(Taken(), (Calls{"created", "enabled", "start", "frame", "new created", "new enabled", "animate", "late",
                              "new start", "new frame", "new animate", "new late"}));
}

TEST_F(SceneTest, OnlyALastingRoutineRunsOnSomethingHidden) {
    std::string error;
    const int listener = Log::AddListener([&](Log::Level, std::string_view text) { error = text; });
    Recorder* one = Add("");
    one->object->SetActive(false);
    Taken();
    EXPECT_FALSE(one->StartRoutine(one->Blink()).Running());
    Log::RemoveListener(listener);
    EXPECT_NE(error.find("routine Blink ended: it was started on something hidden"), error.npos) << error;

    const RoutineHandle lasting = one->StartLastingRoutine(one->Blink());
    Frame();
    one->object->SetActive(true);
    one->object->SetActive(false);
    Taken();
    Frame();
    EXPECT_EQ(Taken(), Calls{"routine"});
    one->object->Destroy();
    EXPECT_FALSE(lasting.Running());
}

TEST_F(SceneTest, SomethingHiddenCanBePlacedToo) {
    Object* object = scene.Root().AddChild("");
    object->SetAnchors({1, 0.5f}, {1, 0.5f});
    object->SetActive(false);
    for (int i = 0; i < 2; ++i) {
        object->SetWorldPosition({300, 400});
        EXPECT_EQ(object->WorldPosition(), (Vec2{300, 400}));
    }
    object->SetActive(true);
    EXPECT_EQ(object->WorldPosition(), (Vec2{300, 400}));
}

TEST_F(SceneTest, ADestroyedObjectIsReadableUntilTheEndOfTheFrame) {
    Recorder* one = Add("a");
    const Ref<Recorder> ref = one;
    one->inFrame = Unowned([one] {
        one->object->Destroy();
        one->object->Destroy();
    });
    scene.BeginFrame(0.1);
    scene.Step(0.1);
    EXPECT_FALSE(ref);
    EXPECT_EQ(ref->TypeName(), Recorder::kTypeName);
    EXPECT_TRUE(scene.Root().Children().empty());
    scene.EndFrame();
    EXPECT_THROW(ref->TypeName(), std::logic_error);
}

TEST_F(SceneTest, AnExceptionEndsOnlyItsHook) {
    Add("a")->failing = true;
    Add("b");
    std::string error;
    const int listener = Log::AddListener([&](Log::Level, std::string_view text) { error = text; });
    Frame();
    Frame();
    Log::RemoveListener(listener);
    EXPECT_EQ(error, "Recorder.OnFrame failed: broken");
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "bframe"), 2);
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "alate"), 2);
}

TEST_F(SceneTest, ACallbackIsSkippedOnceItsOwnerIsGone) {
    Recorder* one = Add("a");
    int raised = 0;
    Event<int> event;
    event.Add({one, [&](int by) { raised += by; }});
    event.Add(Unowned([&](int by) {  // destroyed while the event is raised
        raised += 10 * by;
        one->object->Destroy();
        scene.EndFrame();
    }));
    event.Add({one, [&](int) { ADD_FAILURE(); }});
    event(1);
    EXPECT_EQ(raised, 11);
}

TEST_F(SceneTest, ACopyPointsIntoItselfAndHasNoListeners) {
    Object& root = scene.Root();
    auto prototype = std::make_unique<Object>("row");
    prototype->AddChild(std::make_unique<Object>("fill"));
    prototype->Add<Recorder>()->part = prototype->Find("fill");

    auto* first = Instantiate<Recorder>(*prototype, &root);
    first->onPressed.Add(Unowned([] { ADD_FAILURE(); }));
    first->found = {first->object, first->part, &root};
    auto* second = Instantiate<Recorder>(*first->object, &root);  // a copy of one that is in the scene
    EXPECT_EQ(first->part->Parent(), first->object);
    EXPECT_EQ(second->part->Parent(), second->object);
    EXPECT_EQ(second->found, (std::vector<Ref<Object>>{nullptr, nullptr, &root})) << "only what lies outside";
    second->onPressed();
}

// After any change, laying out only what changed must give the same as laying out everything.
TEST_F(SceneTest, LayoutAfterAChangeEqualsAFullLayout) {
    Random::Seed(7);
    std::vector<Object*> all;
    const auto build = [&](auto&& self, Object& parent, int depth) -> void {
        for (int i = 0; i < 4; ++i) {
            Object* child = parent.AddChild("");
            child->SetSize({Length::Mode(Random::Below(3)), Random::Float(10, 90)},
                           {Length::Mode(Random::Below(3)), Random::Float(10, 90)});
            if (depth > 0) {
                child->Add<LayoutGroup>()->kind = LayoutGroup::Kind(Random::Below(3));
                self(self, *child, depth - 1);
            }
            all.push_back(child);
        }
    };
    build(build, scene.Root(), 3);
    const auto rects = [&] {
        std::vector<Rect> found;
        for (Object* object : all) found.push_back(object->IsActiveInTree() ? object->WorldRect() : Rect{});
        return found;
    };
    for (int change = 0; change < 300; ++change) {
        Object& object = *all[static_cast<size_t>(Random::Below(static_cast<int>(all.size())))];
        switch (Random::Below(4)) {
            case 0:
                object.SetActive(!object.IsActive());
                break;
            case 1:
                object.SetSize(Vec2{Random::Float(5, 99), Random::Float(5, 99)});
                break;
            case 2:
                object.SetIgnoreLayout(!object.IgnoresLayout());
                break;
            default:
                if (auto* layout = object.Get<LayoutGroup>()) layout->SetGap(Random::Float(0, 9));
        }
        const std::vector<Rect> quick = rects();
        scene.SetScreen({1081, 1920});  // everything anew
        scene.SetScreen({1080, 1920});
        for (Object* o : all) o->ContentChanged();
        for (Object* o : all) {
            if (auto* layout = o->Get<LayoutGroup>()) {
                const float gap = layout->Gap();
                layout->SetGap(gap + 1);
                layout->SetGap(gap);
            }
        }
        const std::vector<Rect> full = rects();
        for (size_t i = 0; i < all.size(); ++i) {
            ASSERT_NEAR(quick[i].min.x, full[i].min.x, 0.01) << "change " << change << " element " << i;
            ASSERT_NEAR(quick[i].max.y, full[i].max.y, 0.01) << "change " << change << " element " << i;
        }
    }
}

}  // namespace
