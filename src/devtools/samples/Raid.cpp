#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/combat/RaidChestDialog.h"
#include "game/combat/RaidDialog.h"
#include "game/pets/PetView.h"

LOOK_SAMPLE(RaidDialog, "UI/AttackingPlayers/RaidDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<RaidDialog>(1, nullptr, Action()); })
LOOK_SAMPLE(RaidChest, "UI/AttackingPlayers/RaidChestDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<RaidChestDialog>(Action()); })
LOOK_SAMPLE(RaidPet, "PetPrefabs/bat", [](GlobalContext& context, const std::string& path) {
    Instantiate<RaidPetView>(*Templates::Find(path), &context.rootUI->DialogLayer())->Show();
})
