#pragma once

#include <functional>
#include <map>
#include <string>

#include "Synth.h"

using SoundList = std::map<std::string, std::function<void(const std::string& file)>>;
void MakeEffects(SoundList& sounds);
void MakeMusic(SoundList& sounds);
