// The picture that a player has in the social network, in place of the face chosen here. It is fetched when need be and
// then shown; until it comes, and when there is none, the image keeps what it shows.
//
//     showing = StartLastingRoutine(ShowProfilePicture(globalContext, facebookPlayer, profileImage));
#pragma once

#include <memory>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class GlobalContext;
class Image;
struct FacebookPlayerTO;

Routine ShowProfilePicture(Ref<GlobalContext> context, std::shared_ptr<FacebookPlayerTO> player, Ref<Image> image);
// The player of this device, as the network knows them. Empty: not connected.
std::shared_ptr<FacebookPlayerTO> OwnFacebookPlayer(const GlobalContext& context);
