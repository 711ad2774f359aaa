// What the social features ask the server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"

using AttachFacebookCommand =
    GameServiceCommand<ReqAttachFacebookLogin, RespAttachFacebookLogin, GameRequestType::AttachFacebook>;
