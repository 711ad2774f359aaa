// Somebody has attacked the player: the server tells it once, and the client applies it to its own record. Pets and
// shields defend the land, or else a building breaks; the news tell of it, and the attacker can be paid back.
#pragma once

#include "net/NotificationRepository.h"
#include "schema/friends.h"

class GlobalContext;

class LandViewPage;

class AttackNotificationListener final : public NotificationListener {
public:
    explicit AttackNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    bool ShouldProcessNotification(const AttackNotificationTO& attack) const;
    void Suffer(const ReceivedNotification& notification);
    bool LetPetsDefend(const AttackNotificationTO& attack) const;
    void UseShield(EventInfo& news) const;
    std::string DestroyBuilding(int featureIndex) const;  // the building's id; empty: nothing breaks
    void Show(const EventInfo& news, const std::string& destroyedFeatureId) const;
    void ShowHit(LandViewPage& page, const std::string& landFeatureId) const;

    GlobalContext& globalContext;
};
