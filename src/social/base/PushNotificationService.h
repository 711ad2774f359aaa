// Messages to players whose game is closed. Whoever attacks or robs somebody tells them, in their language.
//
//     if (response.sendPushNotification) {
//         globalContext->pushNotificationService->SendAttackNotification(*target.playerInfo);
//     }
#pragma once

#include <string>

#include "schema/forward/profiles.h"

class GlobalContext;

class PushNotificationService {
public:
    explicit PushNotificationService(GlobalContext& context) : globalContext(context) {}

    void Init() const;  // once a player has logged in: the server learns where to reach them
    void SendAttackNotification(const PlayerInfoTO& recipient) const { Send("Attack", recipient); }
    void SendStealNotification(const PlayerInfoTO& recipient) const { Send("Steal", recipient); }

private:
    void Send(const std::string& kind, const PlayerInfoTO& recipient) const;

    GlobalContext& globalContext;
};
