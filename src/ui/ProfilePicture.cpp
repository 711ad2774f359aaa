#include "ui/ProfilePicture.h"

#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "engine/ui/Widgets.h"

// Several displays may wait for one picture.
Routine ShowProfilePicture(Ref<GlobalContext> context, std::shared_ptr<FacebookPlayerTO> player, Ref<Image> image) {
    constexpr double kCheckSeconds = 0.2;
    context->coroutineRepository->StartRoutine(context->playerCache->FetchProfilePic(player));
    while (player->isFetching) co_await Wait{kCheckSeconds};
    if (!player->profilePicture || !image) co_return;
    image->SetSprite(player->profilePicture);
    image->object->SetActive(true);
}

std::shared_ptr<FacebookPlayerTO> OwnFacebookPlayer(const GlobalContext& context) {
    return context.playerCache->GetOwnData(*context.player)->facebookPlayer;
}
