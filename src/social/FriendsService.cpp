#include "social/FriendsService.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/SmallStores.h"
#include "game/maps/WorldMapDialog.h"
#include "model/PlayerCache.h"
#include "net/GameRpcService.h"
#include "social/OtherPlayerProfilePopup.h"
#include "social/SocialCommands.h"
#include "ui/RootUI.h"
#include "ui/settings/LocalPlayerProfilePopup.h"

void FriendsService::ViewPlayerProfile(const std::string& playerId, const std::string& parentPopupId,
                                       Action onLocalPlayerUpdated) {
    if (playerId == globalContext.player->playerId) {
        auto* popup = globalContext.rootUI->ShowPopupAsChildImmediate<LocalPlayerProfilePopup>(
            parentPopupId, "UI/PlayerProfile/PlayerProfilePopup");
        if (popup) popup->Init(std::move(onLocalPlayerUpdated));
    } else if (const Shared<PlayerTO> known = globalContext.playerCache->GetPlayerTO(playerId)) {
        ShowProfile(known, parentPopupId);
    } else {
        globalContext.coroutineRepository->StartRoutine(FetchProfile(playerId, parentPopupId));
    }
}

Routine FriendsService::FetchProfile(std::string playerId, std::string parentPopupId) {
    constexpr double kPatienceSeconds = 10;
    const Ref<RootUI> rootUI = globalContext.rootUI;
    const auto command = std::make_shared<GetProfilesCommand>();
    command->request.playerIds.emplace_back(playerId);
    rootUI->ShowLoadingScreen();
    globalContext.gameRpcService->ExecuteCmd(command);
    const Shared<RespGetProfiles> response = co_await command->Reply(kPatienceSeconds);
    rootUI->CloseLoadingScreen();
    if (response && !response->players.empty()) {
        const Shared<PlayerTO> player = response->players.At(0);
        globalContext.playerCache->CachePlayerData(player);
        ShowProfile(player, parentPopupId);
    } else {
        rootUI->ShowTopNotification(globalContext.localisation->GetTranslation("Disconnected_Message"));
    }
}

void FriendsService::ShowProfile(const Shared<PlayerTO>& player, const std::string& parentPopupId) {
    auto* popup = globalContext.rootUI->ShowPopupAsChildImmediate<OtherPlayerProfilePopup>(
        parentPopupId, "UI/PlayerProfile/OtherPlayerProfilePopup");
    if (popup) popup->Init(player);
}

void FriendsService::VisitPlayerLand(const Shared<PlayerTO>& player) {
    WorldMapDialog::ShowMapOf(globalContext, player);
}
