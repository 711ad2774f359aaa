// The pets' screen: who works, who eats, and what the server knows of it.
#include "app/LocalPlayerDataStore.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Random.h"
#include "engine/ui/Button.h"
#include "game/pets/ActivePetElement.h"
#include "game/pets/InactivePetElement.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetSelectionDialog.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "game/pets/PetService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/game/OfflineGame.h"

namespace {

class PetScreen : public OfflineGameTest {
protected:
    // Opens the screen on land 15, where the player has four pets. So many of them are at work.
    void OpenWith(size_t working) {
        LogIn();
        Player().coreInfo->landProgress->landNumber = 15;
        const PetService& pets = *run.Context().petService;
        for (const PetTemplate* known : pets.GetUnlockedPets(*Player().coreInfo)) {
            Player().gameData->inactivePets.Put(known->petId, pets.CreatePetTO(known->petId));
            if (Player().coreInfo->activePets.size() < working) pets.AddActivePet(Player(), known->petId);
        }
        dialog = PetSelectionDialog::Open(run.Context());
        run.Advance(0.5);
    }
    void Tap(const std::string& field) {
        ASSERT_EQ(run.Tap(field), "") << field;
        run.Advance(0.7);
    }
    std::string Places() {
        std::string ids;
        std::vector<ActivePetElement*> places;
        dialog->object->CollectInChildren(places);
        for (const auto* place : places) ids += (place->PetId().empty() ? "-" : place->PetId()) + " ";
        return ids;
    }
    // All that the pets' screen changes.
    static std::string Pets(const PlayerTO& player) {
        std::string text;
        for (const CurrencyAmount& balance : player.coreInfo->currencies) {
            if (balance.amount != 0) text += balance.ToString() + " ";
        }
        for (const auto* pets : {&player.coreInfo->activePets, &player.gameData->inactivePets}) {
            text += "; ";
            for (const PetTO& pet : *pets) text += protobuf::ToJson(pet);
        }
        return text;
    }
    static std::string PetsOnServer() {
        const auto saved = DeviceFiles::Read(MockGameRpcService::PlayerFile());
        return Pets(*protobuf::MessageReader::Read<PlayerTO>(saved.value_or("")));
    }

    PetSelectionDialog* dialog = nullptr;
};

TEST_F(PetScreen, APlaceIsFilledByPressingItAndThenAPet) {
    OpenWith(1);
    EXPECT_EQ(Places(), "squirrel - - ");
    Tap("ActivePetElement#3");
    Tap("InactivePetElement#2");
    EXPECT_EQ(Places(), "squirrel - puffin ");
    Tap("ActivePetElement#2");
    Tap("InactivePetElement#1");  // it works already
    EXPECT_EQ(Places(), "squirrel - puffin ");
    Tap("InactivePetElement#1");  // that was the end of choosing
    EXPECT_TRUE(run.Find("PetProfilePopup"));
}

TEST_F(PetScreen, TheServerKnowsWhatPetsHaveEatenAndWhoWorks) {
    OpenWith(3);
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::XPPotionSmall, 3);
    PetService::GetPlayerPet("beaver", Player())->mana = 10;
    Server().SaveSoon();
    run.Advance(0.1);
    Tap("InactivePetElement#4");
    for (const char* treat : {"m_ManaPotionButton", "m_XPPotionButton", "m_SmallXPPotionButton"}) {
        Tap(treat);
        run.Advance(4);
    }
    Tap("addPetButton");
    Tap("ActivePetElement#1");
    EXPECT_EQ(Places(), "beaver puffin bat ");
    const Shared<PetTO> beaver = PetService::GetActivePet("beaver", Player());
    EXPECT_EQ(beaver->mana, 60);
    EXPECT_EQ(beaver->level, 2);
    EXPECT_EQ(beaver->xp, 60);
    run.Advance(3);
    const std::string played = Pets(Player());
    EXPECT_EQ(PetsOnServer(), played);
    run.Restart();
    LogIn();
    EXPECT_EQ(Pets(Player()), played);
}

TEST_F(PetScreen, FoodIsCountedAlsoAfterTheServerHasSentItsOwnRecord) {
    OpenWith(3);
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::XPPotion, 1);
    Tap("InactivePetElement#4");
    Player().gameData->inactivePets.Put("beaver", PetService::GetPlayerPet("beaver", Player())->Clone());
    Tap("m_XPPotionButton");
    run.Advance(4);
    EXPECT_EQ(run.TextOf(*run.Find("PetProfilePopup/petLevelText")), "2");
}

TEST_F(PetScreen, AVideoBringsManaOnceADay) {
    OpenWith(1);
    auto& adverts = dynamic_cast<StandInAdverts&>(*run.Context().outsideServices->adverts);
    const auto mana = [&] { return PetService::GetPlayerPet("puffin", Player())->mana; };
    PetService::GetPlayerPet("puffin", Player())->mana = 5;
    Tap("InactivePetElement#2");
    adverts.answer = ServiceResult::Cancelled;
    Tap("m_FreeManaButton");
    run.Advance(3);
    EXPECT_EQ(mana(), 5);

    adverts.answer = ServiceResult::Success;
    Tap("m_FreeManaButton");
    run.Find("PetProfilePopup")->Get<PetProfilePopup>()->Close();  // who has watched gets it all the same
    run.Advance(3);
    EXPECT_EQ(mana(), 55);
    Tap("InactivePetElement#2");
    EXPECT_FALSE(run.Find("m_FreeManaButton")->Get<CustomButton>()->IsInteractable());
    EXPECT_EQ(run.TextOf(*run.Find("m_FreeManaButton")), "19h 59m");
}

// Also while popups come and go, bottles fly and levels are counted.
TEST_F(PetScreen, AnyTapsInAnyOrderKeepThePetsTogether) {
    OpenWith(2);
    for (const CurrencyType type : {CurrencyType::ManaPotion, CurrencyType::XPPotion, CurrencyType::XPPotionSmall}) {
        PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, type, 40);
    }
    const std::vector<std::string> fields = {"ActivePetElement#1",
                                             "ActivePetElement#2",
                                             "ActivePetElement#3",
                                             "InactivePetElement#1",
                                             "InactivePetElement#2",
                                             "InactivePetElement#3",
                                             "InactivePetElement#4",
                                             "InactivePetElement#6",
                                             "m_ReplacePetButton",
                                             "addPetButton",
                                             "m_FreeManaButton",
                                             "m_ManaPotionButton",
                                             "m_XPPotionButton",
                                             "m_SmallXPPotionButton",
                                             "petButton",
                                             "PopUpDialog/closeButton",
                                             "replacementModeBg@0.5,0.1"};
    std::map<std::string, int> done;
    for (int i = 0; i < 1500; ++i) {
        const std::string& field = fields[static_cast<size_t>(Random::Below(static_cast<int>(fields.size())))];
        if (run.Tap(field).empty()) ++done[field];
        run.Advance(Random::Float() * 0.5);
        if (!run.Find("PetSelectionDialog")) PetSelectionDialog::Open(run.Context());
        ASSERT_LE(Player().coreInfo->activePets.size(), 3u);
        ASSERT_EQ(Player().coreInfo->activePets.size() + Player().gameData->inactivePets.size(), 4u) << field;
    }
    for (const std::string& field : fields) EXPECT_GT(done[field], 0) << field;
    run.Advance(5);
    EXPECT_EQ(PetsOnServer(), Pets(Player()));
}

TEST_F(PetScreen, TheButtonCountsWhatThereIsToDo) {
    OpenWith(2);
    const auto count = [&] { return PetSelectionDialogOpener::GetNumNotifications(run.Context()); };
    EXPECT_EQ(count(), 1) << "a free place";
    run.Context().localPlayerDataStore->AddNewPets({"bat", "beaver"});
    EXPECT_EQ(count(), 3);
    PetService::GetPlayerPet("puffin", Player())->mana = 0;
    EXPECT_EQ(count(), 4) << "it could have free mana";
    Player().gameData->lastFreeManaPotionUsage = run.Context().serverTime->NowMs();
    EXPECT_EQ(count(), 3);
    Tap("InactivePetElement#3");
    EXPECT_EQ(count(), 2) << "it is known now";
    run.Context().localPlayerDataStore->AddNewPets({"squirrel"});
    Tap("PopUpDialog/closeButton");
    EXPECT_TRUE(run.Find("InactivePetElement#1/newBanner"));
    Tap("ActivePetElement#1/m_profileButton");
    Tap("PopUpDialog/closeButton");
    EXPECT_FALSE(run.Find("InactivePetElement#1/newBanner")) << "however its page was opened";
    EXPECT_EQ(count(), 2);
    Player().coreInfo->landProgress->landNumber = 5;
    EXPECT_EQ(count(), 0);
}

}  // namespace
