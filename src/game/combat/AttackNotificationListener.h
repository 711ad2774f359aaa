// Somebody has attacked the player: the server tells it once, and the client applies it to its own record. Pets and
// shields defend the land, or else a building breaks; the news tell of it, and the attacker can be paid back.
#pragma once

#include "model/Fights.h"
#include "net/NotificationRepository.h"

class GlobalContext;

class LandViewPage;

class AttackNotificationListener final : public NotificationListener {
public:
    explicit AttackNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    void Report(const AttackNotificationTO& attack, const Fights::Suffered& suffered) const;
    void Show(const EventInfo& news, const std::string& destroyedFeatureId) const;
    void ShowHit(LandViewPage& page, const std::string& landFeatureId) const;

    GlobalContext& globalContext;
};
