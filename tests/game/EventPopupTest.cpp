#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/PlayerCache.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameProgressUpdater.h"
#include "events/tournament/TournamentRewardDialog.h"
#include "game/news/NewsPopup.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/social.h"
#include "tests/game/OfflineGame.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/SliderController.h"

struct EventPopupTest : OfflineGameTest {};

// The numbers count from the first reward that is shown. A tournament's points stay, so there each reward has its own.
TEST_F(EventPopupTest, TheBarShowsThePlayerAmongTheNextRewards) {
    LogIn();
    const struct {
        const char *event, *currency;
        int32_t lastClaimed;
        int64_t balance;
        std::vector<std::string> requirements;
        const char* own;
        int filled;  // of 1000
    } cases[] = {
        {"Candy", "Candy", 0, 2, {"3", "8"}, "2", 250},
        {"Candy", "Candy", 4, 6, {"26", "38", "53"}, "32", 432},
        {"Candy", "Candy", 4, 99, {"98", "128", "168"}, "125", 547},  // it pays for four more, while the popup is open
        {"Candy", "Candy", 18, 30, {"588", "678", "773", "873"}, "803", 810},
        {"Candy", "Candy", 19, 0, {"588", "678", "773", "873"}, "873", 1000},
        {"Frog", "Frogs", 1, 8, {"5", "11", "19"}, "8", 421},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.event) + " after level " + std::to_string(row.lastClaimed));
        const GameConfig& config = run.Context().Config();
        const MetaGameTemplate& event = *config.GetMetaGameById(row.event);
        MetaGameService::GetMetaGameProgress(Player(), event, config, run.Context().serverTime->NowMs())
            .lastClaimedLevel = row.lastClaimed;
        Player().coreInfo->currencies.Put(row.currency, protobuf::Make<CurrencyAmount>(row.currency, row.balance));
        MetaGameUI::Of(event)->ShowMetaGameDialog(run.Context(), {.openingOnLaunch = true});
        run.Advance(0.1);

        std::vector<std::string> requirements;
        while (Object* text =
                   run.Find("metaGameMarkerProgressBar/requirementText#" + std::to_string(requirements.size() + 1))) {
            requirements.push_back(run.TextOf(*text));
        }
        EXPECT_EQ(requirements, row.requirements);
        EXPECT_EQ(run.TextOf(*run.Find("metaGameMarkerProgressBar/playerCurrencyText")), row.own);
        EXPECT_EQ(run.Find("metaGameMarkerProgressBar/progressSlider")->Get<SliderController>()->RawValue(),
                  row.filled);
    }
}

// The next level is shown once the present of the last one has been collected.
TEST_F(EventPopupTest, LevelsThatPointsPayForComeAsPresents) {
    LogIn();
    auto* updater = run.Find("metaGameProgressUpdater")->Get<MetaGameProgressUpdater>();
    ClaimedLevels levels(2);
    levels[1].bonuses = ListOf(CurrencyType::Premium, 2);
    for (ClaimedLevel& level : levels) {
        level.level = 1;
        level.hasTakenPoints = true;
        level.rewards = ListOf(CurrencyType::Premium, 7);
        run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, level.rewards);
        level.heldBack = HeldBack(*run.Context().playerCurrencyService, level.rewards);
    }
    updater->ShowClaims({{"Candy", std::move(levels)}});
    for (int level = 1; level <= 2; ++level) {
        ASSERT_TRUE(run.WaitFor("GenericMetaGameRewardDialog")) << level;
        ASSERT_TRUE(run.WaitFor("confirmButton")) << level;
        run.Advance(5);  // a bonus keeps the button off until it has been seen
        EXPECT_TRUE(updater->HasMore());
        EXPECT_EQ(run.Tap("confirmButton"), "");
        run.Advance(2);
    }
    run.Advance(5);
    EXPECT_FALSE(updater->HasMore());
}

// Who asks for a game's board sees it with the pictures of all.
TEST_F(EventPopupTest, WhatOpensByItselfWaitsForNoPictures) {
    LogIn();
    GlobalContext& context = run.Context();
    const MetaGameTemplate& event = *context.Config().GetMetaGameById("PickOrBank");
    context.playerCurrencyService->TopUpCurrency(*Player().coreInfo, "PickOrBankTournamentToken", 5);
    auto friendly = protobuf::Make<PlayerInfoTO>();
    friendly->playerId = "ann";
    friendly->facebookPicUrl = "https://127.0.0.1:9/ann";
    context.playerCache->GetPlayerData(friendly, true);
    context.playerCache->UpdateProfileImages();
    OpenEvent(context, event, {.openingOnLaunch = true});
    EXPECT_FALSE(run.Find("LoadingDialog"));
    EXPECT_TRUE(run.Find("StandardTournamentMetaGamePopup/leaderBoard"));
}

TEST_F(EventPopupTest, AGameHasItsOwnMusicUntilItCloses) {
    LogIn();
    const MusicPlayer& music = *run.Context().musicPlayer;
    const MetaGameTemplate& event = *run.Context().Config().GetMetaGameById("EasterBunny");
    MetaGameUI::Of(event)->ShowMetaGameDialog(run.Context(), {.openingOnLaunch = true});
    run.Advance(1);
    ASSERT_EQ(run.Tap("StandardTournamentMetaGamePopup/playButton"), "");  // what announces it leads there
    ASSERT_TRUE(run.WaitFor("EasterBunnyMetaGameDialog"));
    EXPECT_TRUE(music.IsPlaying(Sounds::Find("music/game_calm")));
    run.Advance(2);
    ASSERT_EQ(run.Tap("EasterBunnyMetaGameDialog/closeButton"), "");
    run.Advance(2);
    EXPECT_TRUE(music.IsPlaying(Sounds::Find("music/land")));
}

// Events leave the configuration soon after their end: their results then have no name, but are not the tribe's.
TEST_F(EventPopupTest, OnlyTheTribesTournamentIsCalledSo) {
    LogIn();
    RootUI& rootUI = *run.Context().rootUI;
    const std::string name = run.Context().localisation->GetTranslation("Tribe_Leaderboard_TournamentTab");
    for (const auto& [id, isOfTribes] :
         {std::pair("TribeTournament", true), std::pair("LeftTheConfiguration", false)}) {
        SCOPED_TRACE(id);
        auto news = protobuf::Make<EventInfo>();
        news->eventType = EventType::LeaderboardAdvancement;
        news->currencyId = id;
        Player().social->recentEvents.clear();
        Player().social->recentEvents.Add(news);
        rootUI.Open<NewsPopup>(NewsPopup::Options{});
        run.Advance(0.5);
        EXPECT_EQ(run.TextOf(*run.Find("eventMessageText")).starts_with(name), isOfTribes);
        rootUI.GetPopup<NewsPopup>()->Close();

        const TournamentRewardDialog::Result result{.metaGameId = id, .areCredited = true};
        rootUI.OpenFrom<TournamentRewardDialog>("UI/MetaGame/TournamentRewardsDialog", result, Action());
        run.Advance(1);
        EXPECT_EQ(run.TextOf(*run.Find("TournamentRewardDialog/titleText")) == name, isOfTribes);
        ASSERT_EQ(run.Tap("TournamentRewardDialog/confirmButton"), "");
        run.Advance(2);
    }
}
