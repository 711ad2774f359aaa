#include <gtest/gtest.h>

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/SecureStorage.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "engine/device/Log.h"
#include "engine/template/Templates.h"
#include "model/PlayerCurrencyService.h"
#include "offline/AccountAnswers.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "services/StandIns.h"
#include "social/base/FacebookService.h"
#include "start/MockGameRpcService.h"
#include "ui/RootUI.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"

namespace {

class FacebookTest : public testing::Test {
protected:
    FacebookTest() {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            const bool isOfPicture = text.ends_with(": http://p");  // nobody has it
            if (level == Log::Error && !isOfPicture) ADD_FAILURE() << text;
        });
        EXPECT_TRUE(run.WaitFor("btnMockLogin"));
        run.Advance(0.5);
        EXPECT_EQ(run.Tap("btnMockLogin"), "");
        EXPECT_TRUE(run.WaitUntilGone("LoginDialog"));
    }
    ~FacebookTest() override { Log::RemoveListener(listener); }

    GlobalContext& Context() { return run.Context(); }
    StandInSocialNetwork& Network() {
        return dynamic_cast<StandInSocialNetwork&>(*Context().outsideServices->socialNetwork);
    }
    std::set<std::string>& OfOthers() {
        return dynamic_cast<MockGameRpcService&>(*Context().gameRpcService)
            .memory.Of<FacebookAccounts>()
            .ofOtherPlayers;
    }
    std::string Linked() { return Context().player->coreInfo->linkedFacebookId.str(); }
    int64_t Gems() {
        return Context().playerCurrencyService->GetTotalAvailableCurrencyAmount(*Context().player->coreInfo,
                                                                                CurrencyType::Premium);
    }
    // Connects by the invitation, and waits until the loading screen has gone again.
    void Connect(double seconds = 10) {
        successes = withoutLogin = 0;
        Context().facebookService->OpenFacebookLoginDialog(Unowned([this] { ++successes; }), false,
                                                           Unowned([this] { ++withoutLogin; }));
        run.Advance(0.5);
        ASSERT_EQ(run.Tap("facebookConnectButton"), "");
        EXPECT_TRUE(run.WaitUntilGone("LoadingDialog", seconds));
        run.Advance(0.5);
    }
    // Closes the message on the screen, and returns its text.
    std::string ReadMessage() {
        if (!run.Find("ConfirmationPopup")) return "";
        const std::string text = run.TextOf(*run.Find("questionText"));
        EXPECT_EQ(run.Tap("btnConfirm"), "");
        run.Advance(0.5);
        return text;
    }

    const GameFolder folder{"facebook"};
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 5}};
    int successes = 0, withoutLogin = 0, listener = 0;
};

// Wherever it ends, the player is back in the game and knows why, and the network is not left logged in.
TEST_F(FacebookTest, EachWayToFailIsTold) {
    const struct {
        std::optional<ServiceResult> answer;
        const char* text;
    } rows[] = {{ServiceResult::Cancelled, ""},
                {ServiceResult::Refused, "Facebook_FailedToLink"},
                {ServiceResult::Failed, "Facebook_FailedToLink"},
                {std::nullopt, "Facebook_FailedToLink"}};  // it never answers
    for (const auto& row : rows) {
        Network().answer = row.answer;
        Connect(200);
        EXPECT_EQ(ReadMessage(), *row.text ? Templates::Translate(row.text) : "");
        EXPECT_EQ(successes, 0);
        EXPECT_EQ(withoutLogin, 1) << "what was kept for who does not connect";
    }
    Network().answer = ServiceResult::Success;
    auto& server = dynamic_cast<MockGameRpcService&>(*Context().gameRpcService);
    server.trouble.isSilent = true;
    Connect(60);
    EXPECT_EQ(ReadMessage(), Templates::Translate("Facebook_FailedToLink"));
    server.trouble.isSilent = false;
    Context().player->coreInfo->linkedFacebookId = "somebody";  // this game belongs to another account
    Connect();
    EXPECT_EQ(ReadMessage(), Templates::Translate("Facebook_FailedToLink"));
    EXPECT_FALSE(Network().Account());
    EXPECT_EQ(Linked(), "somebody");
}

TEST_F(FacebookTest, ConnectingPaysOnceAndBringsTheNameOfTheAccount) {
    Network().answer = ServiceResult::Success;
    Network().answers["/me?fields=first_name,id,email,picture.height(64).width(64),friends{id}"] =
        R"({"id": "1", "first_name": "Ada", "email": "a@b", "picture": {"data": {"is_silhouette": false, "url": "http://p"}},
            "friends": {"data": [{"id": "f1"}, {"id": "f2"}]}})";
    Context().player->coreInfo->playerName = "";
    EXPECT_EQ(run.Tap("openMenuButton"), "");
    run.Advance(1);
    EXPECT_TRUE(run.Find("MainMenu/facebookLogin"));
    const int64_t before = Gems();
    Connect();
    EXPECT_EQ(Gems(), before + 25);
    EXPECT_EQ(successes, 0) << "the gift comes first";
    EXPECT_EQ(Context().playerCache->facebookFriendPlayerIDs, (std::vector<std::string>{"friend-f1", "friend-f2"}));
    EXPECT_EQ(run.Tap("collectButton"), "");
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(withoutLogin, 0);
    EXPECT_FALSE(run.Find("MainMenu/facebookLogin")) << "though the menu was open all the time";
    EXPECT_EQ(Linked(), "stand-in-user");
    EXPECT_EQ(Context().secureStorage->GetFacebookId(), "stand-in-user");
    EXPECT_EQ(Context().player->coreInfo->playerName, "Ada");
    run.Advance(2);
    EXPECT_EQ(Gems(), before + 25);
    Network().LogOut();  // the game was started anew
    Connect();
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(Gems(), before + 25) << "the gift is for the first time";

    // Everybody sees the network's picture now: there is no face to choose.
    Context().rootUI->Open<ChangePlayerNameIconPopup>(false);
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("nameInput")), "Ada");
    EXPECT_FALSE(run.Find("nextIconButton"));
}

TEST_F(FacebookTest, AnAccountWithAnotherGameAsksWhichToKeep) {
    Network().answer = ServiceResult::Success;
    OfOthers().insert("stand-in-user");
    Connect();
    EXPECT_EQ(run.TextOf(*run.Find("questionText")), Templates::Translate("Facebook_FacebookAccountAlreadyLinked"));
    EXPECT_EQ(run.Tap("btnCancel"), "");
    run.Advance(0.5);
    EXPECT_EQ(Linked(), "");
    EXPECT_FALSE(Network().Account());
    EXPECT_EQ(successes, 0);
}

// The network's own window may stay open while the game begins anew.
TEST_F(FacebookTest, WhoeverPlaysNextIsNotConnectedByIt) {
    Network().answer = std::nullopt;
    Context().facebookService->OpenFacebookLoginDialog({});
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("facebookConnectButton"), "");
    run.Advance(5);
    Context().gameReloader->EraseGame();
    EXPECT_TRUE(run.WaitFor("btnMockLogin"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("btnMockLogin"), "");
    EXPECT_TRUE(run.WaitUntilGone("LoginDialog"));
    Network().answer = ServiceResult::Success;
    Network().LogIn({}, {});
    run.Advance(200);
    EXPECT_EQ(Linked(), "");
    EXPECT_EQ(ReadMessage(), "");
}

// Whoever wants to close the invitation is asked once more; leaving must stay possible.
TEST_F(FacebookTest, TheInvitationCanBeDeclined) {
    int closed = 0;
    Context().facebookService->OpenFacebookLoginDialog({}, true, Unowned([&] { ++closed; }));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("closeButton"), "");
    run.Advance(0.5);
    EXPECT_EQ(closed, 0);
    EXPECT_EQ(run.Tap("cancelButton"), "");
    run.Advance(0.5);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(run.Find("PopUpDialog"));
}

}  // namespace
