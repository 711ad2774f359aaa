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

#include "engine/core/Routine.h"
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
        if (answer) StartRoutine(AnswerLater(answerAfterSeconds, std::move(done), std::move(value)));
    }
    bool Succeeds() const { return answer == ServiceResult::Success; }

private:
    template <class T>
    static Routine AnswerLater(double seconds, Callback<T> done, T value) {
        co_await Wait{seconds};
        done(std::move(value));
    }
    mutable std::vector<std::string> told;
};

class StandInSocialNetwork final : public SocialNetwork, public StandIn {
public:
    std::map<std::string, std::string> answers;  // JSON by the path that is asked for
    DeferredLink deferredLink;

    void Init(Action whenReady) override;
    bool IsInitialized() const override { return isInitialized; }
    void ActivateApp() override { Tell("ActivateApp"); }
    void LogIn(const std::vector<std::string>& permissions, Callback<ServiceResult> done) override;
    void LogOut() override;
    std::optional<SocialAccount> Account() const override { return account; }
    void FetchDeferredLink(Callback<DeferredLink> done) override;
    void Query(const std::string& path, Callback<std::optional<std::string>> json) override;
    void Share(const std::string& text, const std::string& link) override { Tell("Share " + text + " " + link); }
    void Invite(const std::string& message, Callback<SentInvites> done) override;
    std::string invited = R"({"to": ""})";  // whom the player chooses

private:
    bool isInitialized = false;
    std::optional<SocialAccount> account;
};

class StandInAppleSignIn final : public AppleSignIn, public StandIn {
public:
    void GetCredentialState(const std::string& userId, Callback<AppleCredentialState> done) override;
    void LogIn(Callback<std::string> userId) override;
};

class StandInStore final : public Store, public StandIn {
public:
    void Open(std::vector<StoreProduct> products, Callback<Purchase> onPurchase, Callback<bool> opened) override;
    std::optional<StorePrice> PriceOf(const std::string& productId) const override;
    void Buy(const std::string& productId) override;
    void Confirm(const std::string& productId) override;

private:
    void Deliver(const std::string& productId, ServiceResult result);

    std::vector<StoreProduct> products;
    std::vector<std::string> unconfirmed;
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

    void Init(const std::string& appId, bool isVerbose) override;
    void SetConsent(bool isGiven) override { Tell(isGiven ? "SetConsent yes" : "SetConsent no"); }
    void SetUserId(const std::string& playerId) override { Tell("SetUserId " + playerId); }
    std::string SubscriptionId() const override { return subscriptionId; }
    void Post(const std::string& json, Callback<std::string> failed) override;
};

class StandInLocalNotifications final : public LocalNotifications, public StandIn {
public:
    std::map<int, LocalNotification> scheduled;

    void RegisterChannel(const std::string& id, const std::string& name, const std::string& description) override;
    std::optional<int> Schedule(const LocalNotification& notification) override;
    void CancelAll() override;

private:
    int lastId = 0;
};

class StandInEventAnalytics final : public EventAnalytics, public StandIn {
public:
    void Start(const std::string& appId, const std::string& endpoint) override;
    void Track(const std::string& name, const EventProperties& properties) override;
    void TrackOnce(const std::string& name, const EventProperties& properties) override;
    void StartTiming(const std::string& name) override { Tell("StartTiming " + name); }
    void SetUserProperties(const EventProperties& properties) override;
    void LogIn(const std::string& accountId) override { Tell("LogIn " + accountId); }
    void LogOut() override { Tell("LogOut"); }
    std::string DistinctId() const override;
};

class StandInGameAnalytics final : public GameAnalytics, public StandIn {
public:
    void Start(const std::string& appId) override { Tell("Start " + appId); }
    void ReportPurchase(const Purchase& purchase) override;
};

class StandInUserProfiles final : public UserProfiles, public StandIn {
public:
    void Set(const EventProperties& properties) override;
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

class StandInShareSheet final : public ShareSheet, public StandIn {
public:
    void Share(const std::string& subject, const std::string& text, Callback<bool> done) override;
};

// Works on its own: whole words, capital letters or not.
class WordListFilter final : public ProfanityFilter {
public:
    explicit WordListFilter(std::vector<std::string> badWords);  // in small letters
    std::string Clean(const std::string& text) const override;

private:
    std::vector<std::string> badWords;  // sorted
};

OutsideServices MakeStandIns();
