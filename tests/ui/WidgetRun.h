// Widgets built from a text with the theme's parts, stepped and tapped by hand.
#pragma once

#include <gtest/gtest.h>

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/App.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/template/Templates.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"
#include "start/Services.h"

class WidgetRun : public testing::Test {
protected:
    WidgetRun() : app({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir(), .seed = 1}) {
        Time::SetDeviceClock([this] { return clockMs; });
        context.serverTime.Create();
        context.localisation.Create(Language::English);
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
    }
    ~WidgetRun() override {
        Log::RemoveListener(listener);
        Time::SetDeviceClock({});
    }

    template <class C>
    C* Show(const std::string& text) {
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", text, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        Object* shown = Instantiate(*built, &app.GetScene().Root());
        app.Step(0);
        return shown->GetInChildren<C>(true);
    }
    void Steps(int count, double seconds = 0.125) {  // of exact binary fractions, so that times add up
        for (int i = 0; i < count; ++i) {
            clockMs += static_cast<int64_t>(seconds * 1000);
            app.Step(seconds);
        }
    }
    void Press(const Object& object) { app.Pointer().Down(1, object.WorldRect().Center()); }
    void Release(const Object& object) { app.Pointer().Up(1, object.WorldRect().Center()); }
    void Tap(const Object& object) {
        Aim::Forget();  // it was a while ago
        Press(object);
        Release(object);
    }

    App app;
    int64_t clockMs = 1'000'000'000'000;
    Services context;  // with the clock and the texts alone

private:
    int listener;
};
