// A scene stepped by hand, and templates from text.
#pragma once

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/device/Resources.h"
#include "engine/device/Threads.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"

class MotionRun : public testing::Test {
protected:
    MotionRun() {
        Resources::SetFolder(ASSETS_FOLDER);
        Sprites::LoadIndex("sheets");
        Random::Seed(7);
        scene.BeginFrame(0);  // nothing is left of the last test's frame
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level == Log::Error) errors.emplace_back(text);
        });
    }
    ~MotionRun() override {
        Log::RemoveListener(listener);
        EXPECT_EQ(errors, std::vector<std::string>());
    }
    void TearDown() override {  // while the test that listens is still there
        scene.Root().DestroyChildren();
        scene.EndFrame();
        for (const auto& work : MainThread::TakePosted()) work();
    }

    Object* Show(const std::string& text) {
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", text, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        return built ? Instantiate(*built, &scene.Root()) : nullptr;
    }
    void Step(double seconds) {
        scene.BeginFrame(seconds);
        for (const auto& work : MainThread::TakePosted()) work();
        scene.Step(seconds);
        scene.EndFrame();
    }
    void Steps(int count, double seconds = 0.125) {  // of exact binary fractions, so that times add up
        for (int i = 0; i < count; ++i) Step(seconds);
    }

    Scene scene;
    std::vector<std::string> errors;

private:
    int listener;
};
