// A folder of its own, frames stepped by hand, and a log whose errors fail the test unless it takes them.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/core/Routine.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Threads.h"

class DeviceTest : public testing::Test {
protected:
    DeviceTest() : folder(testing::TempDir() + "device" + std::to_string(getpid())) {
        std::filesystem::remove_all(folder);
        DeviceFiles::SetFolder(folder);
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level == Log::Error) errors.emplace_back(text);
        });
    }
    ~DeviceTest() override {
        Log::RemoveListener(listener);
        Background::Finish();
        MainThread::TakePosted();
        std::filesystem::remove_all(folder);
        for (const std::string& error : errors) ADD_FAILURE() << error;
    }

    static void Frame() {
        Routines::BeginFrame(0.01);
        for (const auto& work : MainThread::TakePosted()) work();
        Routines::RunFrame();
    }
    // Frames until the test holds, or for that long.
    template <class Test>
    static bool StepUntil(Test holds, double seconds = 10) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!holds() && std::chrono::steady_clock::now() < end) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return holds();
    }

    std::string folder;
    std::vector<std::string> errors;
    int listener = 0;
};
