// The game's own pets and events over simulated days.
#include <set>

#include "events/base/EventClaims.h"
#include "game/pets/PetService.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "tests/model/Session.h"

namespace {

class PetStoryTest : public SessionTest {
protected:
    PetStoryTest() { context.player->coreInfo->landProgress->landNumber = 30; }
    const GameConfig& config = context.Config();
    PlayerTO& player = *context.player;
};

}  // namespace

TEST_F(PetStoryTest, APetIsRaisedToItsHighestLevel) {
    PetService& pets = *context.petService;
    const std::string id(config.GetSortedPets()[0]->petId);
    player.gameData->inactivePets.Put(id, pets.CreatePetTO(id));
    ASSERT_TRUE(pets.AddActivePet(player, id));
    const Shared<PetTO> pet = PetService::GetActivePet(id, player);
    server->audits.clear();

    int days = 0;
    for (; config.GetPetLevelMatrix(id, pet->level + 1); ++days) {
        ASSERT_LT(days, 365) << "nobody would get there";
        context.serverTime->AddDebugMinutes(24 * 60);
        while (pets.DoesPetHaveEnoughManaAfterRefresh(id, player)) {
            PetService::UpdatePetStatsAfterAction(*PetService::GetActivePet(id, player), config);
            pets.TryLevelUpPet(id);
        }
    }
    EXPECT_GT(days, 3) << "and not at once";
    const int64_t rises = pet->level - 1;
    EXPECT_EQ(Balance(CurrencyType::Stars), rises * config.root->starRewards->amountOfStarsGainedOnPetLevelUp);
    EXPECT_EQ(static_cast<int64_t>(Heard().size()), rises);
}

TEST_F(PetStoryTest, EveryEventComesAndPays) {
    player.coreInfo->timeStartMetaGames = Now() - 60 * int64_t{86'400'000};
    std::set<std::string> missing, unpaid;
    for (const MetaGameTemplate& event : config.metaGames) {
        missing.insert(event.id.str());
        const MetaGame::Levels levels = MetaGame::Of(event)->GetAllRewards();
        const MetaGameReward* first = levels.Find(1);
        if (first && !first->cost.empty()) unpaid.insert(event.id.str());
    }
    for (int hour = 0; hour < 24 * 366; hour += 12) {  // each season has a pass of its own
        context.serverTime->AddDebugMinutes(12 * 60);
        for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, config, Now())) {
            missing.erase(event->id.str());
            if (!unpaid.contains(event->id.str())) continue;
            const auto kind = MetaGame::Of(*event);
            context.playerCurrencyService->TopUpCurrency(*player.coreInfo, kind->GetAssociatedCurrencyID(), 1'000'000);
            const size_t levels = kind->GetAllRewards().size();
            server->audits.clear();
            EXPECT_EQ(ClaimMetaGameLevels(context, *event).size(), levels) << event->id.str();
            EXPECT_EQ(Heard().size(), 1u);
            unpaid.erase(event->id.str());
        }
    }
    EXPECT_EQ(missing, std::set<std::string>());
    EXPECT_EQ(unpaid, std::set<std::string>());
}
