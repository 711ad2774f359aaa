// What others rely on when dialogs and popups open and close: who hears of it, and how often.
#include <gtest/gtest.h>

#include "app/GlobalContext.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "devtools/gallery/Popups.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"
#include "schema/currency_types.h"
#include "schema/shop.h"
#include "shop/MultiPurchasePopup.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogOpener.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/SimpleDialog.h"

namespace {

constexpr const char *kPopup = GalleryPopup::kTemplate, *kMessage = "Samples/Gallery/Message";

class PopupTest : public testing::Test {
protected:
    PopupTest() {
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level == Log::Error) errors.emplace_back(text);
        });
        run.WaitFor("btnMockLogin");
    }
    ~PopupTest() override {
        Log::RemoveListener(listener);
        EXPECT_EQ(errors, std::vector<std::string>());
    }
    RootUI& Root() { return *run.Context().rootUI; }
    GalleryPopup* Open(const std::string& title = {}) { return Root().Open<GalleryPopup>(title); }
    PopUpDialog* Frame() { return Root().GetDialog<PopUpDialog>(PopUpDialog::PopupDialogID); }
    std::string Title() { return Frame() ? Frame()->currentPopup()->GetTitleText() : ""; }

    const GameFolder folder{"popup"};
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 5}};
    std::vector<std::string> errors;
    int listener;
};

TEST_F(PopupTest, EachCloseActionRunsOnceHoweverItCloses) {
    struct Way {
        const char* name;
        std::function<void(GalleryPopup&)> close;
        int actions;  // the popup's own are not run when something takes it away
    };
    const auto tap = [this](const char* field) { EXPECT_EQ(run.Tap(field), ""); };
    const std::vector<Way> ways = {
        {"its button", [&](auto&) { tap("doneButton"); }, 1},
        {"the frame's button", [&](auto&) { tap("PopUpDialog/closeButton"); }, 1},
        {"a tap beside it", [&](auto&) { tap("btnBehindPopup@0.5,0.01"); }, 1},
        {"code", [](GalleryPopup& popup) { popup.Close(); }, 1},
        {"code, twice", [](GalleryPopup& popup) { popup.Close(), popup.Close(); }, 1},
        {"two taps", [&](auto&) { tap("doneButton"), run.Tap("PopUpDialog/closeButton"); }, 1},
        {"two fingers",
         [this](auto&) {
             const char* const fields[] = {"doneButton", "PopUpDialog/closeButton"};
             Vec2 places[2];
             for (int i : {0, 1}) places[i] = run.Find(fields[i])->WorldRect().Center();
             for (int i : {0, 1}) run.GetApp().Pointer().Down(i + 1, places[i]);
             for (int i : {0, 1}) run.GetApp().Pointer().Up(i + 1, places[i]);
         },
         1},
        {"a popup above it that closes first",
         [&](GalleryPopup&) {
             Root().OpenAbove<GalleryPopup>();
             run.Advance(0.4);
             tap("doneButton"), run.Advance(0.4), tap("doneButton");
         },
         1},
        {"its frame", [this](auto&) { Frame()->Close(); }, 0},
        {"its frame's id", [this](auto&) { Root().CloseDialog(PopUpDialog::PopupDialogID); }, 0},
        {"another popup", [this](auto&) { Open(), run.Advance(0.4), Frame()->currentPopup()->Close(); }, 0},
        {"the end of all dialogs", [this](auto&) { Root().CloseAll(); }, 0},
    };
    for (const Way& way : ways) {
        int actions = 0, promises = 0;
        GalleryPopup* popup = Open();
        popup->AddCloseAction(Unowned([&] { ++actions; }));
        popup->AddCloseAction(Assured(Unowned([&] { ++promises; })));
        run.Advance(0.5);
        way.close(*popup);
        run.Advance(0.5);
        EXPECT_EQ(actions, way.actions) << "closed by " << way.name;
        EXPECT_EQ(promises, 1) << "closed by " << way.name;
        EXPECT_EQ(run.Find("PopUpDialog"), nullptr) << "closed by " << way.name;
    }
}

// A popup that opens above others leaves them as they were; one in their place ends them without their close actions.
TEST_F(PopupTest, WhatIsOpenStaysOrGoesAsItsOpenerSays) {
    std::string closed;
    const auto tell = [&](GalleryPopup* popup) {
        popup->AddCloseAction(Unowned([&, title = popup->GetTitleText()] { closed += title + " "; }));
    };
    tell(Open("form"));
    run.Advance(0.4);
    ASSERT_EQ(run.Tap("questionButton"), "");
    run.Advance(0.4);
    ASSERT_EQ(run.Tap("btnConfirm"), "");
    run.Advance(0.4);
    const std::string filledIn = run.TextOf(*run.Find("answer"));
    tell(Root().OpenAbove<GalleryPopup>("offer"));
    tell(Root().OpenAbove<GalleryPopup>("details"));
    run.Advance(0.4);
    for (const char* told : {"details ", "details offer "}) {
        ASSERT_EQ(run.Tap("doneButton"), "");
        run.Advance(0.4);
        EXPECT_EQ(closed, told);
    }
    EXPECT_EQ(run.TextOf(*run.Find("answer")), filledIn);
    EXPECT_EQ(Title(), "form");

    Root().OpenAbove<GalleryPopup>("above it");
    Open("in place of both");
    run.Advance(0.4);
    EXPECT_EQ(Title(), "in place of both");
    ASSERT_EQ(run.Tap("doneButton"), "");
    run.Advance(0.4);
    EXPECT_FALSE(Root().IsPopupOpen());
    EXPECT_EQ(closed, "details offer ");
}

// As when a question is asked about a card, which is shown large above its set.
TEST_F(PopupTest, APopupOpensAboveTheDialogThatCoversAnother) {
    Open("below");
    Root().OpenFrom<SimpleDialog>(kMessage, "between", "between");
    run.Advance(1);
    bool isRead = false;
    Root().Say("above", Unowned([&] { isRead = true; }));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("btnConfirm"), "");
    run.Advance(0.5);
    EXPECT_TRUE(isRead);
    EXPECT_EQ(run.Tap("SimpleDialog/closeButton"), "");
    run.Advance(1);
    EXPECT_EQ(run.Tap("doneButton"), "") << "it is still there";
    run.Advance(0.5);
    EXPECT_FALSE(Root().IsPopupOpen());
}

// A popup may close during its Init, and whoever opens it can add a close action only after that.
TEST_F(PopupTest, APopupThatHasClosedAlreadyTellsSoAtOnce) {
    bool isTold = false;
    auto* popup = Root().Open<MultiPurchasePopup>(InGameProduct(), 0, Callback<int>());  // there is nothing to buy
    popup->AddCloseAction(Unowned([&] { isTold = true; }));
    EXPECT_TRUE(isTold);
    run.Advance(0.5);
    EXPECT_FALSE(Root().IsPopupOpen());
}

// Each queued popup ends in another way; nothing that is open is replaced by the next one.
TEST_F(PopupTest, TheQueueGoesOnWhateverBecomesOfItsPopups) {
    MultiPageDialogQueue& queue = *run.Context().dialogQueue;
    const auto popup = [this](const char* title) {
        return OpenPopupAction::Unowned([this, title](Action whenClosed) { Open(title)->AddCloseAction(whenClosed); });
    };
    queue.AddPopupToQueueForPage(popup("on the shop's page"), MainDialogPageType::Shop);
    queue.AddPopupToQueueForPage(popup("on the land's page"), MainDialogPageType::Land);
    queue.AddPopupToQueue(popup("closed"));
    queue.AddPopupToQueue(popup("replaced"));
    queue.AddPopupToQueue(Unowned([](Action) { throw std::runtime_error("no such offer"); }));
    queue.AddPopupToQueue(Unowned([](Action) {}));             // opens nothing
    queue.AddPopupToQueue(Unowned([this](Action whenClosed) {  // replaced in the same frame
        Open("slower")->AddCloseAction(whenClosed);
        Open("quicker");
    }));
    queue.AddPopupToQueue(popup("destroyed"));
    run.Advance(0.5);
    EXPECT_EQ(Frame(), nullptr) << "the queue is not enabled";

    Open("the player's own");
    queue.SetQueueEnabled(true);
    run.Advance(0.5);
    EXPECT_EQ(Title(), "the player's own");
    run.Tap("doneButton");
    run.Advance(1.1);
    EXPECT_EQ(Title(), "closed");

    Frame()->currentPopup()->Close();
    Open("what follows from it");
    run.Advance(0.5);
    EXPECT_EQ(Title(), "what follows from it");
    run.Tap("doneButton");
    run.Advance(1.1);
    EXPECT_EQ(Title(), "replaced");
    Open("its successor");
    run.Advance(0.5);
    EXPECT_EQ(Title(), "its successor");
    run.Tap("doneButton");
    run.Advance(1.1);
    EXPECT_EQ(Title(), "quicker");
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("no such offer"), std::string::npos);
    errors.clear();

    run.Tap("doneButton");
    run.Advance(1.1);
    EXPECT_EQ(Title(), "destroyed");
    EXPECT_FALSE(queue.hasQueuedPopups());
    Frame()->object->Destroy();
    run.Advance(0.5);
    EXPECT_EQ(Frame(), nullptr) << "popups of a page wait for it";
    queue.SetPage(MainDialogPageType::Land);
    EXPECT_EQ(Title(), "on the land's page");
    run.Tap("doneButton");
    run.Advance(1.1);

    auto* message = Root().OpenFrom<SimpleDialog>(kMessage, "New", "Something has opened.");
    queue.AddPopupToQueue(popup("after the announcement"));
    run.Advance(0.5);
    EXPECT_EQ(Frame(), nullptr);
    message->Close();
    run.Advance(1);
    EXPECT_EQ(Title(), "after the announcement");
}

// What is shown need not be a popup, so the queue waits until it is told of the end. Here the second entry is added
// just when the first one may open.
TEST_F(PopupTest, TheNextInTheQueueWaitsForTheEndOfWhatIsShown) {
    MultiPageDialogQueue& queue = *run.Context().dialogQueue;
    queue.SetQueueEnabled(true);
    int shown = 0;
    Action whenOver;
    const auto show = OpenPopupAction::Unowned([&](const Action& whenClosed) { ++shown, whenOver = whenClosed; });
    Open("the player's own");
    run.Advance(0.5);
    queue.AddPopupToQueue(show);
    run.Tap("doneButton");
    while (Root().IsPopupOpen()) run.Advance(1 / 60.);
    queue.AddPopupToQueue(show);
    run.Advance(1);
    EXPECT_EQ(shown, 1);
    whenOver();
    run.Advance(1);
    EXPECT_EQ(shown, 2);
}

TEST_F(PopupTest, OfAllInvitationsOneOpensAndLastAndEachKindHasItsTurn) {
    const auto popup = [this](const char* title) {
        return OpenPopupAction::Unowned([this, title](Action whenClosed) { Open(title)->AddCloseAction(whenClosed); });
    };
    for (const char* invited : {"event", "offer", "account", "event"}) {
        MultiPageDialogQueue queue(run.Context());  // of another login
        queue.SetPage(MainDialogPageType::Merge);
        queue.Invite(Invitation::Account, popup("account"));
        queue.Invite(Invitation::Offer, popup("offer"));
        queue.Invite(Invitation::Event, popup("event"));
        queue.AddPopupToQueueForPage(popup("gift"), MainDialogPageType::Merge);
        queue.SetQueueEnabled(true);
        for (const char* title : {"gift", invited, ""}) {
            run.Advance(1.1);
            EXPECT_EQ(Title(), title);
            run.Tap("doneButton");
        }
    }
    MultiPageDialogQueue queue(run.Context());
    queue.SetPage(MainDialogPageType::Merge);
    queue.SetQueueEnabled(true);
    queue.Invite(Invitation::Event, popup("an event that begins"));
    run.Advance(0.5);
    EXPECT_EQ(Title(), "an event that begins") << "nobody else wants a turn";
    run.Tap("doneButton");
    run.Advance(1.1);
    Open("the player's own");
    queue.Invite(Invitation::Offer, popup("an offer of this login"));
    run.Advance(1);
    queue.Clear();
    run.Tap("doneButton");
    run.Advance(1.1);
    EXPECT_EQ(Title(), "") << "the next login has its own";
}

TEST_F(PopupTest, OneAnswerCounts) {
    std::string answers;
    Root().Open<ConfirmationPopup>("?", Action::Unowned([&] { answers += "yes "; }),
                                   Action::Unowned([&] { answers += "no "; }));
    run.Advance(0.5);
    const Vec2 yes = run.Find("btnConfirm")->WorldRect().Center(), no = run.Find("btnCancel")->WorldRect().Center();
    PointerInput& pointer = run.GetApp().Pointer();
    pointer.Down(1, no), pointer.Down(2, yes);
    pointer.Up(1, no), pointer.Up(2, yes);
    run.Advance(0.5);
    EXPECT_EQ(answers, "no ");
}

TEST_F(PopupTest, WhatIsClosingTakesNoTaps) {
    int taps = 0;
    const auto closeUnderFinger = [&](const char* field, auto& screen) {
        run.Advance(1);
        Object& button = *run.Find(field);
        button.Get<CustomButton>()->SetAction(Action::Unowned([&] { ++taps; }));
        PointerInput& pointer = run.GetApp().Pointer();
        pointer.Down(1, button.WorldRect().Center());
        screen.Close();
        pointer.Up(1, button.WorldRect().Center());
        run.Advance(1);
    };
    closeUnderFinger("doneButton", *Open());
    closeUnderFinger("SimpleDialog/closeButton", *Root().OpenFrom<SimpleDialog>(kMessage, "", ""));
    EXPECT_EQ(taps, 0);
}

TEST_F(PopupTest, EscapeClosesTheUppermostThatThePlayerMayClose) {
    const auto escape = [this] {
        Keyboard::Press(Key::Escape);
        Keyboard::Release(Key::Escape);
        run.Advance(0.5);
    };
    std::string answers;
    Open("below");
    Root().OpenAbove<GalleryPopup>("above");
    Root().OpenAbove<ConfirmationPopup>("?", Action::Unowned([&] { answers += "yes "; }),
                                        Action::Unowned([&] { answers += "no "; }));
    run.Advance(0.5);
    const auto loading = Root().ShowLoadingScreen();
    run.Advance(0.5);
    escape();
    EXPECT_EQ(answers, "") << "nobody could have pressed anything";
    loading->Close();
    escape();
    EXPECT_EQ(answers, "no ");
    const auto titles = [this] {
        std::vector<GalleryPopup*> open;
        run.GetApp().GetScene().Root().CollectInChildren(open);
        std::string all;
        for (const GalleryPopup* popup : open) all += popup->GetTitleText() + " ";
        return all;
    };
    EXPECT_EQ(titles(), "below above ");
    escape();
    EXPECT_EQ(titles(), "below ");
    Frame()->DisableUserClose();
    escape();
    EXPECT_EQ(titles(), "below ") << "a lesson keeps the player there";
    Frame()->RestoreUserClose();
    escape();
    EXPECT_EQ(titles(), "");
}

TEST_F(PopupTest, TheScreenIsCoveredWhileAnybodyWaits) {
    const auto first = Root().ShowLoadingScreen(), second = Root().ShowLoadingScreen();
    for (const char* answer : {"in time", "late"}) {
        first->Close();
        run.Advance(0.1);
        EXPECT_TRUE(run.Find("LoadingDialog")) << answer;
    }
    second->Close();
    run.Advance(0.1);
    EXPECT_FALSE(run.Find("LoadingDialog"));
}

// However many popups are open, and also while one takes another's place.
TEST_F(PopupTest, TheScreenIsDarkenedOnce) {
    const auto darkness = [this] {
        std::vector<PopUpDialog*> frames;
        run.GetApp().GetScene().Root().CollectInChildren(frames);
        float sum = 0;
        for (const PopUpDialog* frame : frames) sum += frame->Darkness();
        return sum;
    };
    Open();
    run.Advance(0.4);
    EXPECT_EQ(darkness(), 1);
    Root().Say("?");
    auto* lasting = Root().OpenLasting<ConfirmationPopup>("Back soon.");
    run.Advance(0.4);
    EXPECT_EQ(darkness(), 1);
    Open();
    run.Advance(0.02);
    EXPECT_EQ(darkness(), 1) << "below what lasts";
    auto* question = Root().OpenAbove<ConfirmationPopup>("?", Action(), Action());
    run.Advance(0.4);
    lasting->Close();
    question->Close();
    run.Advance(0.4);
    EXPECT_EQ(darkness(), 1);
    Open();
    run.Advance(0.02);
    EXPECT_EQ(darkness(), 1);
}

TEST_F(PopupTest, FramesFitTheirPopupAndTheScreen) {
    Open();
    const Placement& frame = run.Find("popupFrame")->GetPlacement();
    EXPECT_NEAR(frame.anchorMin.x, 0.1f, 1e-4f);
    EXPECT_NEAR(frame.anchorMin.y, 0.156f, 1e-4f);
    EXPECT_NEAR(frame.anchorMax.x, 0.9f, 1e-4f);
    EXPECT_NEAR(frame.anchorMax.y, 0.766f, 1e-4f);
    const float height = run.Find("popupFrame")->Size().y;
    run.GetApp().GetScene().SetScreen({1080, 2400});
    EXPECT_NEAR(run.Find("popupFrame")->Size().y, height, 1) << "a hole on long phones";

    Root().CloseAll();
    Root().OpenFrom<GalleryPopup>("Samples/Gallery/LargePopup");
    System::SetScreenEdges({.top = 130});  // a notch
    for (const Vec2 pixels : {Vec2{1080, 1920}, Vec2{1080, 2400}, Vec2{1440, 1920}}) {
        run.GetApp().GetScene().SetScreen(pixels);
        run.Advance(0.5);
        for (const char* part : {"PopUpDialog/closeButton", "popupBackground", "titleText"}) {
            const Rect rect = run.Find(part)->WorldRect();
            EXPECT_GE(rect.min.x, 0) << part << " at " << pixels.x;
            EXPECT_LE(rect.max.x, pixels.x) << part << " at " << pixels.x;
            EXPECT_LE(rect.max.y, pixels.y - 130) << part << " at " << pixels.y;
        }
    }
    System::SetScreenEdges({});
}

// The player taps it in passing: nothing may look or sound as if that had pressed something.
TEST_F(PopupTest, ItsGroundIsNoButtonToEyeAndEar) {
    Open();
    run.Advance(0.5);
    for (const char* ground : {"popupBackground", "btnBehindPopup"}) {
        const auto& button = *run.Find(ground)->Get<CustomButton>();
        EXPECT_FALSE(button.clickSound) << ground;
        const Rect before = button.object->WorldRect();
        EXPECT_EQ(run.Press(std::string(ground) + "@0.02,0.5"), "");
        run.Advance(0.2);
        EXPECT_EQ(button.State(), ButtonState::Pressed) << ground;
        EXPECT_EQ(button.object->WorldRect(), before) << ground;
        run.Release();
    }
}

TEST_F(PopupTest, WhatLastsOutlivesAllDialogs) {
    auto* message = Root().OpenLasting<ConfirmationPopup>("We are back in ten minutes.");
    Open();
    Root().CloseAll();
    Open("opened while the others close");
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("questionText")), "We are back in ten minutes.");
    EXPECT_EQ(Title(), "opened while the others close");
    message->Close();
    run.Advance(0.5);
    EXPECT_EQ(run.Find("questionText"), nullptr);
}

class Purse : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(Purse, UIPopup)
public:
    void PlayerCurrencyChanged(CurrencyType) override { ++changes; }
    static inline int changes = 0;
};
UI_TEMPLATE(Purse)

TEST_F(PopupTest, PopupsAboveOthersHearOfBalancesToo) {
    std::vector<std::string> mistakes;
    const auto purse = Templates::Build("purse", "Purse", mistakes);
    Open();
    Frame()->OpenPopupImmediate(*purse);
    auto* above = Root().OpenAbove<GalleryPopup>();
    above->object->GetInParents<PopUpDialog>()->OpenPopupImmediate(*purse);
    Root().NotifyDialogsOfCurrencyChange(CurrencyType::Standard);
    EXPECT_EQ(Purse::changes, 2);
}

class TestOpener : public DialogOpener {
    UI_COMPONENT(TestOpener, DialogOpener)
public:
    void Refresh() override {}

protected:
    void InitDialogOpener() override { DialogOpener::InitDialogOpener(Action::To<&TestOpener::Open>(this)); }

private:
    void Open() { globalContext->rootUI->Open<GalleryPopup>(); }
};
UI_TEMPLATE(TestOpener)

TEST_F(PopupTest, OpenersWaitUntilThePageIsReady) {
    run.Tap("btnMockLogin");
    ASSERT_TRUE(run.WaitFor("MainDialog"));
    run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::SlotMachine);
    run.Advance(1);
    std::vector<std::string> mistakes;
    const auto built = Templates::Build("opener", "TestOpener\n  button: greenButton at=top", mistakes);
    Instantiate<TestOpener>(*built, &run.GetApp().GetScene().Root())->InitDependencies(run.Context());
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Tap("TestOpener/button");
    EXPECT_EQ(Frame(), nullptr) << "the reels are turning";
    run.Advance(10);
    run.Tap("TestOpener/button");
    EXPECT_NE(Frame(), nullptr);
}

// A popup of the wrong class is a mistake in the code; the player keeps what is open.
TEST_F(PopupTest, AMistakeOpensNothing) {
    Open("still here");
    EXPECT_EQ(Root().OpenFrom<ConfirmationPopup>(kPopup, "?"), nullptr);
    EXPECT_EQ(Root().OpenFrom<GalleryPopup>("UI/Nowhere"), nullptr);
    EXPECT_EQ(Title(), "still here");
    EXPECT_EQ(errors.size(), 2u);
    errors.clear();
}

// Whoever opens a dialog while the last one of its kind still closes gets one that stays.
TEST_F(PopupTest, AClosingDialogIsNotShownAgain) {
    const auto say = [this](const char* text) { Root().OpenFrom<SimpleDialog>(kMessage, text, text); };
    say("first");
    run.Advance(1);
    EXPECT_EQ(run.Tap("SimpleDialog/closeButton"), "");
    say("second");
    run.Advance(1);
    ASSERT_NE(run.Find("dialogText"), nullptr);
    EXPECT_EQ(run.TextOf(*run.Find("dialogText")), "second");

    std::string passed;
    Root().ShowScreenTransition()->Init(Unowned([&] { passed += "one "; }), {});
    while (passed.empty()) run.Advance(0.02);
    Root().ShowScreenTransition()->Init(Unowned([&] { passed += "two "; }), {});
    EXPECT_TRUE(run.WaitUntilGone("ScreenTransitionDialog", 3));
    EXPECT_EQ(passed, "one two ");
}

TEST_F(PopupTest, PopupsThatCloseAtOnceOrOpenOthersAsTheyGo) {
    Open()->Close();
    EXPECT_TRUE(run.WaitUntilGone("PopUpDialog", 1)) << "closed in the frame in which it opened";

    Open()->AddCloseAction(Unowned([&] { Open("what follows"); }));
    run.Advance(0.5);
    Frame()->OpenPopupImmediate(*Templates::Find(kPopup));
    run.Advance(0.5);
    EXPECT_EQ(Title(), "what follows");

    Frame()->currentPopup()->Close();
    run.Advance(0.5);
    Root().Open<ConfirmationPopup>("?", Action(), Action());
    run.Advance(0.5);
    run.Tap("btnBehindPopup@0.5,0.01");
    run.Advance(0.5);
    EXPECT_NE(Frame(), nullptr) << "a question wants an answer";
}

TEST_F(PopupTest, ATransitionUncoversWhatOpensBehindIt) {
    ScreenTransitionDialog* wave = Root().ShowScreenTransition();
    const SimpleDialog* opened = nullptr;
    wave->Init(Unowned([&] { opened = Root().OpenFrom<SimpleDialog>(kMessage, "", ""); }), {});
    while (!opened) run.Advance(0.02);
    EXPECT_EQ(&*wave->object->Parent()->Children().back(), &*wave->object) << "drawn above it";
}

TEST_F(PopupTest, ATransitionEndsThoughWhatItCallsFails) {
    const auto fail = [](const char* why) { return Action::Unowned([why] { throw std::runtime_error(why); }); };
    Root().ShowScreenTransition()->Init(fail("behind the wave"), fail("after it"));
    run.Advance(0.3);
    EXPECT_TRUE(errors.empty()) << "the screen is not covered yet";
    EXPECT_TRUE(run.WaitUntilGone("ScreenTransitionDialog", 2));
    const std::vector<std::string> told{"ScreenTransitionException: behind the wave",
                                        "ScreenTransitionException: after it"};
    EXPECT_EQ(std::exchange(errors, {}), told);
}

TEST_F(PopupTest, AFailingCloseActionIsToldAndTheOthersRun) {
    bool isTold = false;
    GalleryPopup* popup = Open();
    popup->AddCloseAction(Unowned([] { throw std::runtime_error("no such offer"); }));
    popup->AddCloseAction(Unowned([&] { isTold = true; }));
    popup->Close();
    EXPECT_TRUE(isTold);
    EXPECT_EQ(std::exchange(errors, {}),
              std::vector<std::string>{"Could not execute close action on popup : GalleryPopup: no such offer"});
}

}  // namespace
