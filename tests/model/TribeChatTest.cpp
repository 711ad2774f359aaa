#include "app/EnvBuildConfig.h"
#include "game/cards/CardCache.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/TribeHelper.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/tribe_requests.h"
#include "services/StandIns.h"
#include "tests/model/ActionsTest.h"
#include "tribes/EventRequests.h"
#include "tribes/base/ChatCache.h"
#include "tribes/base/TribeChatActions.h"

namespace {

struct TribeChatTest : ActionsTest {
    TribeChatTest()
        : ActionsTest(
              R"({"root": {"tribeConfig": {"tribeLevels": [{"level": 2, "totalXpsToLevelUp": 110}], "tribeXpAndCurrencyRewards": {
                  "tribeXpGainedOnCheckIn": 10, "currencyGainOnCheckIn": {"currencyTemplateId": "TribeCoin", "amount": 7},
                  "tribeXpGainedOnSendCard": 20, "currencyGainOnSendCard": {"currencyTemplateId": "TribeCoin", "amount": 5}}}},
                "currencies": [{"id": "Ferry", "currencyType": "Cards"}, {"id": "Petals", "currencyType": "Pumpkin"},
                  {"id": "Bouquet", "currencyType": "Pumpkin", "rarity": "Epic"}],
                "metaGames": [{"@StandardIdleMetaGameTemplate": {"id": "bloom", "requiredLand": 12, "schedule": {"startTime": "01/01/2020 00:00:00",
                  "endTime": "01/01/2200 00:00:00"}, "rewards": [{"level": 1}], "tribeHelpForMetaGameConfig": {"metaAmountPerHelp": 2,
                  "metaAmountPerRequest": 5, "maxMetaRequestPerDay": 1, "maxMetaRarityCanRequest": "Rare",
                  "metaRequestCurrencyTypes": ["Pumpkin"], "currencyGainOnHelpMeta": {"currencyTemplateId": "TribeCoin", "amount": 3}}}}]})",
              R"({"playerId": "me", "coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 12},
                "playerTribeInfo": {"tribeId": "gulls"}, "lessUsedCurrencies": [{"currencyTemplateId": "Ferry", "amount": 2}]},
                "gameData": {}, "stats": {}, "social": {}, "tribeInfos": [{"tribeId": "gulls", "tribeBasicInfo": {"xpSum": 100},
                "tribeMembers": [{"playerId": "me"}, {"playerId": "anna"}]}]})") {}

    TribeChatTO& Ask(const char* json) {
        Shared<TribeChatTO> chat = FromJson<TribeChatTO>(json);
        tribe.tribeChatList.Put(chat->tribeChatId, chat);
        return *tribe.tribeChatList.Find(chat->tribeChatId);
    }
    int64_t Coins() {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo, "TribeCoin");
    }
    TribeTO& tribe = *context.player->tribeInfos.Find("gulls");
};

}  // namespace

TEST_F(TribeChatTest, WhoeverGreetsIsPaidOnceADay) {
    EXPECT_TRUE(TribeChatActions::CanCheckIn(context));
    EXPECT_EQ(TribeChatActions::CheckIn(context).size(), 1u);
    EXPECT_EQ(Coins(), 7);
    EXPECT_EQ(tribe.tribeBasicInfo->xpSum, 110);
    ExpectNoChange("again", [&] { EXPECT_TRUE(TribeChatActions::CheckIn(context).empty()); });
    run.SkipTime(60);
    EXPECT_FALSE(TribeChatActions::CanCheckIn(context)) << "a minute later";
    run.SkipTime(static_cast<double>(EndOfDay(Now()) + 500 - Now()) / 1000);
    EXPECT_FALSE(TribeChatActions::CanCheckIn(context)) << "in the last second of the day";
    run.SkipTime(1);
    EXPECT_TRUE(TribeChatActions::CanCheckIn(context)) << "the next day";
}

TEST_F(TribeChatTest, TheLevelThatAGreetingBringsIsReported) {
    context.buildConfig->devMode = false;
    StandIn& events = dynamic_cast<StandIn&>(*context.outsideServices->eventAnalytics);
    const auto levels = [&] {
        return std::ranges::count_if(events.Told(),
                                     [](const auto& told) { return told.starts_with("Track tribe_levelup "); });
    };
    TribeChatActions::CheckIn(context);
    EXPECT_EQ(levels(), 1);
    run.SkipTime(static_cast<double>(EndOfDay(Now()) + 1000 - Now()) / 1000);
    EXPECT_FALSE(TribeChatActions::CheckIn(context).empty());
    EXPECT_EQ(levels(), 1) << "no further level";
}

TEST_F(TribeChatTest, WhoIsRemovedFromATribeThatIsNotKnownIsInNone) {
    PlayerTO& player = *context.player;
    player.tribeInfos.Clear();
    TribeHelper::Remove(player, "another");
    EXPECT_EQ(player.coreInfo->playerTribeInfo->tribeId, "gulls");
    TribeHelper::Remove(player, "gulls");
    EXPECT_EQ(player.coreInfo->playerTribeInfo->tribeId, "");
}

TEST_F(TribeChatTest, ALineIsOneThoughTheServerNotesWhenItHeardIt) {
    ChatCache& cache = *context.chatCache;
    std::set<std::string> rows;
    cache.onNewChatMessage.Add(Unowned([&](const TribeChatTO& chat) { rows.insert(cache.KeyOf(chat)); }));
    server->trouble.isSilent = true;
    const auto say = [&](const char* id) {
        cache.Say(FromJson<TribeChatTO>(R"({"text": "Ahoy!"})"));
        Shared<TribeChatTO> stored = cache.allChatNotifications().back()->Clone();
        EXPECT_FALSE(stored->tribeChatId.IsNull()) << "servers read an empty one";
        stored->tribeChatId = id;
        stored->time += 300;
        return stored;
    };
    TribeMessageNotificationTO news;
    news.tribeChatTO = say("line");
    RespTribeSendChatMessage answer;
    answer.tribeChatInfo = news.tribeChatTO;
    const auto expectOne = [&](const char* when) {
        EXPECT_EQ(rows.size(), 1u) << when;
        EXPECT_EQ(cache.allChatNotifications().size(), 1u) << when;
    };
    cache.OnNotificationReceived(news);
    expectOne("news before the answer");
    server->lastCommand->ReceivedResponseBodyPayload(protobuf::MessageWriter::ToBytes(answer));
    expectOne("the answer");
    cache.OnNotificationReceived(news);
    expectOne("news after it");

    run.SkipTime(1);
    Ask(protobuf::ToJson(*say("killed")).c_str());
    server->lastRequest.clear();
    cache.OnLogin();
    EXPECT_EQ(server->lastRequest, "") << "the record has it: it is not said again";
    EXPECT_EQ(cache.allChatNotifications().size(), 2u);
}

TEST_F(TribeChatTest, OnlySpareCardsAreGivenAway) {
    constexpr const char* kAsks[] = {
        R"({"tribeChatId": "own", "fromPlayerId": "me", "tribeChatType": "CardRequest", "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})",
        R"({"tribeChatId": "old", "fromPlayerId": "anna", "tribeChatType": "CardRequest", "expirationTime": 5, "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})",
        R"({"tribeChatId": "given", "fromPlayerId": "anna", "tribeChatType": "CardRequest", "cardDonated": true, "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})"};
    context.cardCache->LoadCardCache(*context.player->coreInfo);
    for (const char* ask : kAsks) {
        TribeChatTO& chat = Ask(ask);
        ExpectNoChange(ask, [&] { EXPECT_TRUE(TribeChatActions::Answer(context, chat).empty()); });
    }
    TribeChatTO& chat = Ask(
        R"({"tribeChatId": "c", "fromPlayerId": "anna", "tribeChatType": "CardRequest", "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})");
    EXPECT_EQ(TribeChatActions::Answer(context, chat).size(), 1u);
    EXPECT_EQ(TextOf(context.player->coreInfo->lessUsedCurrencies), "Ferry 1");
    EXPECT_EQ(Coins(), 5);
    EXPECT_TRUE(chat.cardDonated);
    chat.cardDonated = false;  // the server tells of the request once more, before it has heard of the card
    ExpectNoChange("the last copy stays", [&] { EXPECT_TRUE(TribeChatActions::Answer(context, chat).empty()); });
}

TEST_F(TribeChatTest, ASpareCardIsGivenToOneOfTwoWhoWantIt) {
    context.cardCache->LoadCardCache(*context.player->coreInfo);
    TribeChatTO& first = Ask(
        R"({"tribeChatId": "first", "fromPlayerId": "anna", "tribeChatType": "CardRequest", "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})");
    TribeChatTO& second = Ask(
        R"({"tribeChatId": "second", "fromPlayerId": "anna", "tribeChatType": "CardRequest", "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})");
    EXPECT_TRUE(TribeChatActions::CanAnswer(context, second));
    EXPECT_EQ(TribeChatActions::Answer(context, first).size(), 1u);
    EXPECT_FALSE(TribeChatActions::CanAnswer(context, second));
    ExpectNoChange("the last copy", [&] { EXPECT_TRUE(TribeChatActions::Answer(context, second).empty()); });
}

TEST_F(TribeChatTest, EachMemberHelpsOnceAndNoFurtherThanNeeded) {
    TribeChatTO& chat = Ask(
        R"({"tribeChatId": "b", "fromPlayerId": "anna", "tribeChatType": "MetaRequest", "helpMetaId": "bloom", "helpProgress": 4,
        "requestedCurrency": {"currencyTemplateId": "Petals", "amount": 5}})");
    // The event has yet to open for the player, but not for who asks.
    context.player->coreInfo->landProgress->landNumber = 11;
    EXPECT_EQ(TribeChatActions::Answer(context, chat).size(), 1u);
    EXPECT_EQ(chat.helpProgress, 5);
    EXPECT_EQ(chat.helperPlayerIds.size(), 1u);
    chat.helpProgress = 0;
    ExpectNoChange("helped already", [&] { EXPECT_TRUE(TribeChatActions::Answer(context, chat).empty()); });
    chat.helpMetaId = "gone";
    EXPECT_FALSE(TribeChatActions::IsFulfilled(context, chat)) << "nobody knows any more what it was for";
}

TEST_F(TribeChatTest, TwoWhoShareADeviceAndATribeMayBothHelp) {
    TribeChatTO& chat = Ask(
        R"({"tribeChatId": "b", "fromPlayerId": "anna", "tribeChatType": "MetaRequest", "helpMetaId": "bloom",
        "requestedCurrency": {"currencyTemplateId": "Petals", "amount": 5}})");
    EXPECT_EQ(TribeChatActions::Answer(context, chat).size(), 1u);
    Shared<PlayerTO> sister = context.player->Clone();
    sister->playerId = "sister";
    context.SetPlayerAndInitComponents(sister, {});
    const Shared<TribeChatTO> known = context.chatCache->Find("b");
    ASSERT_TRUE(known);
    EXPECT_EQ(TribeChatActions::Answer(context, *known).size(), 1u);
    EXPECT_EQ(known->helpProgress, 4);
}

TEST_F(TribeChatTest, ItemsOfARunningEventAreAskedForSoOftenADay) {
    const auto offer = [&] { return EventRequests::OnOffer(context).at(0); };
    ASSERT_EQ(offer().items.size(), 1u) << "the bouquet is too rare";
    EXPECT_EQ(offer().items[0]->id, "Petals");
    EXPECT_FALSE(offer().today.IsOver());
    TribeChatTO request;
    request.tribeChatType = TribeChatType::MetaRequest;
    request.helpMetaId = "bloom";
    request.requestedCurrency = protobuf::Make<CurrencyAmount>("Petals", 5);
    TribeChatActions::NoteAsked(context, request, "gulls");
    EXPECT_TRUE(offer().today.IsOver());
    context.player->coreInfo->playerTribeInfo->metaTribeHelpProgresses.Find("bloom")->lastResetTimeMetaRequest =
        Now() - 1;
    EXPECT_FALSE(offer().today.IsOver()) << "the next day";
    const MetaGameTemplate& bloom = *context.Config().GetMetaGameById("bloom");
    MetaGameService::GetMetaGameProgress(*context.player, bloom, context.Config(), Now()).lastClaimedLevel = 1;
    EXPECT_TRUE(EventRequests::OnOffer(context).empty()) << "more petals would bring nothing";
}

TEST_F(TribeChatTest, EachKindOfRequestIsNewUntilItWasSeen) {
    for (const auto type :
         {TribeChatType::LottoRequest, TribeChatType::ChristmasRequest, TribeChatType::JigsawRequest}) {
        const EventRequests::Offer offer{.type = type, .today = {.most = 1}};
        EXPECT_TRUE(EventRequests::IsNew(context, offer)) << protobuf::NameOf(type);
        EventRequests::MarkSeen(context, offer);
        EXPECT_FALSE(EventRequests::IsNew(context, offer)) << protobuf::NameOf(type);
    }
}
