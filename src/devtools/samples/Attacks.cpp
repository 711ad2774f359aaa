#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/combat/AttackDialog.h"
#include "game/combat/AttackFriendsPopup.h"
#include "game/combat/AttackLoadingDialog.h"
#include "game/combat/WarrantPopup.h"
#include "game/pets/PetView.h"
#include "schema/friends.h"

namespace {
void ShowLoading(GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<AttackLoadingDialog>(path, 1, Action());
}
void ShowPlayers(GlobalContext& context, const std::string& path) {
    const std::string target = context.player->social->targetPlayer->playerInfo->playerId.str();
    context.playerCache->CachePlayerData(context.player->social->targetPlayer);
    context.rootUI->OpenFrom<AttackFriendsPopup>(path, "Revenge", std::vector<std::string>{target, target}, target,
                                                 Callback<const std::string&>());
}
template <class View>
void ShowPet(GlobalContext& context, const std::string& path) {
    Instantiate<View>(*Templates::Find(path), &context.rootUI->DialogLayer())->Show();
}
}  // namespace

LOOK_SAMPLE(AttackDialog, "UI/AttackingPlayers/AttackDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<AttackDialog>(3, 2, Action()); })
LOOK_SAMPLE(AttackLoadingSingle, "UI/AttackingPlayers/AttackLoadingDialogSingle", ShowLoading)
LOOK_SAMPLE(AttackLoadingMultiple, "UI/AttackingPlayers/AttackLoadingDialogMultiple", ShowLoading)
LOOK_SAMPLE(RaidLoading, "UI/AttackingPlayers/RaidLoadingDialog", ShowLoading)
LOOK_SAMPLE(AttackFriendsPopup, AttackFriendsPopup::kTemplate, ShowPlayers)
LOOK_SAMPLE(AttackRevengePopup, AttackFriendsPopup::kRevengeTemplate, ShowPlayers)
LOOK_SAMPLE(AttackPet, "PetPrefabs/puffin", ShowPet<AttackPetView>)
LOOK_SAMPLE(BlockAttackPet, "PetPrefabs/turtle", ShowPet<BlockAttackPetView>)
LOOK_SAMPLE(Warrant, "UI/AttackingPlayers/WarrantPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<WarrantPopup>(EventInfo(), Action());
})
