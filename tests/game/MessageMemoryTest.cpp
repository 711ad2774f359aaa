// Messages read on one thread and dropped on another, as all answers of the server are: their memory comes round again.
#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "codec/Codec.h"
#include "schema/currency.h"
#include "schema/player.h"

using namespace protobuf;

TEST(MessageMemory, ComesBackFromOtherThreads) {
    constexpr int kElements = 5000, kMessages = 50;
    PlayerCoreTO core;
    for (int i = 0; i < kElements; ++i) {
        Shared<CurrencyAmount> amount = Make<CurrencyAmount>();
        amount->currencyTemplateId = std::to_string(i);
        core.currencies.Put(amount->currencyTemplateId, amount);
    }
    const std::string bytes = MessageWriter::ToBytes(core);
    std::set<const void*> places;
    for (int i = 0; i < kMessages; ++i) {
        Shared<PlayerCoreTO> read;
        std::thread([&] { read = MessageReader::Read<PlayerCoreTO>(bytes); }).join();
        for (const CurrencyAmount& amount : read->currencies) places.insert(&amount);
        if (i % 2) std::thread([&] { read = {}; }).join();  // the others are dropped here
    }
    EXPECT_LT(places.size(), size_t{5 * kElements});
}
