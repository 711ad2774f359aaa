// The offline server's answers over a small configuration and a record of the test's own. Events run only for a record
// with a `timeStartMetaGames`.
#pragma once

#include <gtest/gtest.h>

#include "engine/device/Random.h"
#include "offline/Answers.h"
#include "schema/config.h"
#include "schema/forward/model_types.h"
#include "schema/player.h"
#include "tests/model/Records.h"

class OfflineAnswers : public testing::Test {
protected:
    static constexpr int64_t kNowMs = 1'700'000'000'000;

    OfflineAnswers(const char* config, const char* player)
        : config(FromJson<GameConfig>(config)), player(FromJson<PlayerTO>(player)) {
        Random::Seed(1);
    }

    // Returns the answer. What it gives is in the record by then.
    template <class Resp, class Req>
    Shared<Resp> Ask(GameRequestType type, const Req& request) {
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        const auto bytes = AnswerRequest(type, protobuf::MessageWriter::ToBytes(request), game);
        EXPECT_TRUE(bytes) << "nobody answers " << protobuf::NameOf(type);
        for (const RecordChange& change : game.owed) change(*player);
        return protobuf::MessageReader::Read<Resp>(bytes.value_or(""));
    }
    template <class Resp, class Req>
    Shared<Resp> Ask(GameRequestType type, std::string_view requestJson) {
        return Ask<Resp>(type, *FromJson<Req>(requestJson));
    }
    int Count(StatType type) const {
        const StatCount* counter = std::as_const(*player).coreInfo->stats.Find(protobuf::NameOf(type));
        return counter ? counter->count : 0;
    }
    std::string Balances() const { return TextOf(player->coreInfo->currencies); }
    std::string Cards() const { return TextOf(player->coreInfo->lessUsedCurrencies); }

    Shared<GameConfig> config;
    Shared<PlayerTO> player;
    OfflineMemory memory;
    bool isClientsRecord = true;
};
