// A long session as players have it. Whenever nothing is on its way, the server's record is the client's.
#include "engine/device/DeviceFiles.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/slot.h"
#include "tests/game/Fights.h"
#include "tests/game/OfflineGame.h"
#include "tests/model/Records.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class LongPlay : public OfflineGameTest {
protected:
    std::string OnServer() {
        const auto saved = DeviceFiles::Read(MockGameRpcService::PlayerFile());
        return TextOf(protobuf::MessageReader::Read<PlayerTO>(saved.value_or(""))->coreInfo->currencies);
    }
    std::string OnClient() { return TextOf(Player().coreInfo->currencies); }
    std::string Safe() {  // from those who attack and raid the player meanwhile
        CurrencyList safe;
        for (const CurrencyAmount& one : std::as_const(*Player().coreInfo).currencies) {
            if (one.currencyTemplateId != "Standard" && one.currencyTemplateId != "Shields") safe.Add(one.Clone());
        }
        return TextOf(safe);
    }
    SlotMachineMiniGameDialog& Slot() {
        return *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    }
    void OpenSlot() {
        run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::SlotMachine);
        run.Advance(1);
    }
    bool CollectLevel() {  // of an event
        return run.Find("MetaGameRewardDialog") && run.Tap("MetaGameRewardDialog/confirmButton").empty();
    }
    // Until the reels stand, fights are over and everything won is credited.
    void Settle() {
        for (int i = 0; i < 300 && Slot().IsSpinning(); ++i) run.Advance(0.1);
        for (int quiet = 0, i = 0; quiet < 30 && i < 1000; ++i) {
            quiet = PlayFight(run) ? 0 : quiet + 1;
            run.Advance(0.1);
        }
        EXPECT_EQ(OnServer(), OnClient());
    }
};

TEST_F(LongPlay, TwoHundredSpinsAndWhatGoesWithThem) {
    LogIn();
    OpenSlot();
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::Spins, 1'000);
    const auto spun = [&] {
        const StatCount* counted = Player().coreInfo->stats.Find("SpinSlot");
        return counted ? counted->count : 0;
    };
    for (int i = 0; i < 100; ++i) {
        if (i % 10 == 0) run.Tap("changeBetButton");
        ASSERT_EQ(run.Tap("playButton"), "") << "spin " << i;
        Settle();
    }
    EXPECT_EQ(spun(), 100);
    bool spinsByItself = false;
    while (spun() < 200) {  // fights end it
        if (!Slot().IsAutoSpinActive()) {
            Settle();
            ASSERT_EQ(run.Hold("playButton", 2), "") << "after " << spun();
        }
        spinsByItself |= Slot().IsAutoSpinActive();
        for (int i = 0; i < 100 && Slot().IsAutoSpinActive() && spun() < 200; ++i) run.Advance(1);
    }
    EXPECT_TRUE(spinsByItself);
    run.Advance(5);
    while (CollectLevel()) run.Advance(3);
    if (Slot().IsAutoSpinActive()) run.Tap("playButton");
    Settle();
    EXPECT_FALSE(Slot().IsAutoSpinActive());

    // A wheel turns, a purchase, another name
    const auto tap = [&](const char* field, double seconds) {
        ASSERT_EQ(run.Tap(field), "") << field;
        run.Advance(seconds);
    };
    tap("openMenuButton", 0.6);
    tap("miniGamesButton/button", 1.2);
    tap("prizeWheelMiniGame/openButton", 0.8);
    tap("spinButton", 1);
    ASSERT_TRUE(run.WaitFor("collectButton", 20));
    tap("collectButton", 3);
    tap("backButton", 2);
    EXPECT_EQ(OnServer(), OnClient());
    tap("miniShopButton", 0.6);
    tap("MiniGameShop/buyButton#2", 1);
    tap("RewardDialog/confirmButton", 4);
    EXPECT_EQ(OnServer(), OnClient());
    tap("openMenuButton", 0.6);
    tap("editNameButton", 0.5);
    ASSERT_EQ(run.Type("Moe"), "");
    tap("saveButton", 1);
    EXPECT_EQ(Player().coreInfo->playerName, "CaptainMoe");

    const std::string before = Safe();
    tap("settingsButton/button", 1);
    tap("languageDropdown", 0.5);
    tap("DropdownOption#2", 0.1);  // the game starts anew
    ASSERT_TRUE(run.WaitUntilGone("SettingsPopup"));
    ASSERT_TRUE(run.WaitFor("MainDialog"));
    run.Advance(1.5);
    EXPECT_EQ(Safe(), before);
    run.Restart();
    LogIn();
    EXPECT_EQ(Safe(), before);
    EXPECT_EQ(Player().coreInfo->playerName, "CaptainMoe");
}

}  // namespace
