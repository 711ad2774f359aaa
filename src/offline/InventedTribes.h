// Tribes of invented players.
#pragma once

#include "schema/config.h"
#include "schema/tribe.h"

TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs);
Shared<TribeTO> CreateMockTribe(std::string_view id, const GameConfig& config, int64_t nowMs);
protobuf::Table<protobuf::Str, TribeTO> GetTribeSuggestions(const GameConfig& config, int64_t nowMs);
