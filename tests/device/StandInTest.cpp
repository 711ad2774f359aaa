#include "services/StandIns.h"

#include "tests/device/DeviceTest.h"

namespace {

class StandInTest : public DeviceTest {
protected:
    static void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame();  // of a hundredth of a second
    }
};

// Nothing is bought, and nobody logged in, unless a test says so; and then it shows.
TEST_F(StandInTest, NothingRealIsPretended) {
    const OutsideServices services = MakeStandIns();
    std::vector<ServiceResult> results;
    std::string appleId = "unanswered";
    services.store->Open({{"coins_1"}}, Unowned([&](const Purchase& purchase) { results.push_back(purchase.result); }),
                         {});
    services.store->Buy("coins_1");
    services.socialNetwork->LogIn({"email"}, Unowned([&](ServiceResult result) { results.push_back(result); }));
    services.adverts->Load(Advert::Rewarded, {});
    services.appleSignIn->LogIn(Unowned([&](const std::string& id) { appleId = id; }));
    EXPECT_TRUE(results.empty());  // not inside the call that asks
    Frames(2);
    EXPECT_EQ(results, (std::vector{ServiceResult::Refused, ServiceResult::Refused}));
    EXPECT_EQ(appleId, "");
    EXPECT_FALSE(services.socialNetwork->Account());
    EXPECT_FALSE(services.adverts->IsLoaded(Advert::Rewarded));

    dynamic_cast<StandIn&>(*services.socialNetwork).answer = ServiceResult::Success;
    services.socialNetwork->LogIn({}, {});
    Frames(2);
    EXPECT_TRUE(services.socialNetwork->Account()->userId.starts_with("stand-in"));
}

TEST_F(StandInTest, AnswersLateOrNever) {
    StandInSocialNetwork network;
    int answers = 0;
    const auto count =
        Callback<ServiceResult>::Unowned([&](ServiceResult result) { answers += result == ServiceResult::Cancelled; });
    network.answer = std::nullopt;
    network.LogIn({"email", "user_friends"}, count);
    network.answer = ServiceResult::Cancelled;
    network.answerAfterSeconds = 1;
    network.LogIn({}, count);
    Frames(98);
    EXPECT_EQ(answers, 0);
    Frames(4);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(network.Told(), (std::vector<std::string>{"LogIn email user_friends", "LogIn"}));
}

TEST_F(StandInTest, WhatIsNotConfirmedIsDeliveredAgain) {
    StandInStore store;
    store.answer = ServiceResult::Success;
    std::vector<Purchase> delivered;
    const auto open = [&] {
        delivered.clear();
        store.Open({{"a"}, {"b"}}, Unowned([&](const Purchase& purchase) { delivered.push_back(purchase); }), {});
        Frames(2);
        return delivered.size();
    };
    open();
    for (const char* product : {"a", "b", "b"}) store.Buy(product), Frames(2);
    ASSERT_EQ(delivered.size(), 3u);
    const Purchase earlier = delivered[1], later = delivered[2];
    store.Confirm(delivered[0]);
    store.Confirm(later);
    ASSERT_EQ(open(), 1u);  // the game was ended before it could confirm
    EXPECT_EQ(delivered[0].receipt, earlier.receipt);
    store.Confirm(earlier);
    EXPECT_EQ(open(), 0u);
}

TEST_F(StandInTest, OnlyWholeBadWordsAreMasked) {
    const OutsideServices services = MakeStandIns();
    const std::pair<const char*, const char*> cases[] = {{"Holy SHIT, Bob", "Holy ****, Bob"},
                                                         {"Scunthorpe Dickens", "Scunthorpe Dickens"},
                                                         {"shit", "****"},
                                                         {"你好shit你", "你好****你"},
                                                         {"", ""}};
    for (const auto& [text, clean] : cases) EXPECT_EQ(services.profanityFilter->Clean(text), clean);
}

}  // namespace
