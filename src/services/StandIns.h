// In the place of services that a desktop does not have. They remember what they were told, and refuse whatever would
// be a real login, purchase or reward, until somebody tells them how to answer:
//
//     auto& store = dynamic_cast<StandInStore&>(*services.store);
//     store.answer = ServiceResult::Cancelled;  // to everything from now on; empty: it never answers
//     store.answerAfterSeconds = 30;
//     EXPECT_EQ(store.Told().back(), "Buy coins_1");
//
// Ids, tokens and receipts that come from a stand-in say so, and no server takes them for real.
#pragma once

#include "engine/core/After.h"
#include "services/OutsideServices.h"

class StandIn : public RoutineOwner {
public:
    std::optional<ServiceResult> answer = ServiceResult::Refused;
    double answerAfterSeconds = 0;  // of game time; the next frame at the earliest

    const std::vector<std::string>& Told() const { return told; }  // the latest thousand
    void Forget() { told.clear(); }

protected:
    void Tell(std::string what) const;
    template <class T>
    void Answer(Callback<T> done, T value) {
        if (answer) StartRoutine(After(Wait{answerAfterSeconds}, std::move(done), std::move(value)));
    }
    bool Succeeds() const { return answer == ServiceResult::Success; }

private:
    mutable std::vector<std::string> told;
};

class StandInSocialNetwork final : public SocialNetwork, public StandIn {
public:
    std::map<std::string, std::string> answers;  // JSON by the path that is asked for
    std::string invited = R"({"to": ""})";       // whom the player chooses

    void Init(Action whenReady) override;
    bool IsInitialized() const override { return isInitialized; }
    void ActivateApp() override { Tell("ActivateApp"); }
    void LogIn(const std::vector<std::string>& permissions, Callback<ServiceResult> done) override;
    void LogOut() override;
    std::optional<SocialAccount> Account() const override { return account; }
    void FetchDeferredLink(Callback<DeferredLink> done) override { Answer(std::move(done), DeferredLink()); }
    void Query(const std::string& path, Callback<std::optional<std::string>> json) override;
    void Share(const std::string& text, const std::string& link) override { Tell("Share " + text + " " + link); }
    void Invite(const std::string& message, Callback<SentInvites> done) override;

private:
    bool isInitialized = false;
    std::optional<SocialAccount> account;
};

class StandInStore final : public Store, public StandIn {
public:
    StorePrice price;  // of everything

    void Open(std::vector<StoreProduct> products, Callback<Purchase> onPurchase, Callback<bool> opened) override;
    std::optional<StorePrice> PriceOf(const std::string& productId) const override;
    void Buy(const std::string& productId) override;
    void Confirm(const Purchase& purchase) override;

private:
    void Deliver(const std::string& productId, ServiceResult result, const std::string& transaction);
    void Remember() const;

    std::vector<StoreProduct> products;
    std::vector<std::pair<std::string, std::string>> unconfirmed;  // products and their transactions
    Callback<Purchase> onPurchase;
};

class StandInAdverts final : public Adverts, public StandIn {
public:
    void Init(const Units& units, bool mayTrack) override;
    void Load(Advert kind, Callback<bool> loaded) override;
    bool IsLoaded(Advert kind) const override { return isLoaded[static_cast<int>(kind)]; }
    void Show(Advert kind, Callback<ServiceResult> closed) override;

private:
    bool isLoaded[2] = {};
};

class StandInPushNotifications final : public PushNotifications, public StandIn {
public:
    std::string subscriptionId;

    void Init(const std::string& appId, bool) override { Tell("Init " + appId); }
    void SetConsent(bool isGiven) override { Tell(isGiven ? "SetConsent yes" : "SetConsent no"); }
    void SetUserId(const std::string& playerId) override { Tell("SetUserId " + playerId); }
    std::string SubscriptionId() const override { return subscriptionId; }
    void Post(const std::string& json, Callback<std::string> failed) override;
};

class StandInAttribution final : public Attribution, public StandIn {
public:
    std::string conversionJson = "{}";

    void Start(const std::string& appId, const std::string& developerKey, Callback<std::string> conversion) override;
    void SetAdditionalData(const std::map<std::string, std::string>& values) override;
    void Report(const std::string& event, const std::map<std::string, std::string>& values) override;
    std::string DeviceId() const override;
    void CreateInviteLink(const std::string& templateId, const std::map<std::string, std::string>& parameters,
                          Callback<std::string> link) override;
};

OutsideServices MakeStandIns();
