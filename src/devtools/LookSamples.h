// Screens that their opener fills: how to open them on sample data, for ./dev look and the robot. Each feature has a
// file in src/devtools/samples, in which a screen is a few lines:
//
//     LOOK_SAMPLE(Warrant, "UI/AttackingPlayers/WarrantPopup", [](GlobalContext& context, const std::string&) {
//         context.rootUI->Open<WarrantPopup>(SampleNews(), Action());
//     })
#pragma once

#include <stdexcept>
#include <string>

#include "app/GlobalContext.h"
#include "ui/RootUI.h"

// An entry of the configuration that a sample shows.
template <class Entry>
const Entry& Known(const Entry* entry) {
    if (!entry) throw std::logic_error("the configuration lacks what this sample shows");
    return *entry;
}

using LookSample = void (*)(GlobalContext& context, const std::string& path);

bool RegisterLookSample(const std::string& path, LookSample open);

#define LOOK_SAMPLE(Name, Path, ...) \
    [[maybe_unused]] static const bool sample##Name = RegisterLookSample(Path, __VA_ARGS__);
