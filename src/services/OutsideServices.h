// Services of other companies that the game talks to. Every answer comes on the main thread, in a later frame.
// A build for a phone brings the real ones; where there are none, StandIns.h has something in their place.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "services/EventProperties.h"

enum class ServiceResult : uint8_t { Success, Refused, Cancelled, Failed };

// ---- Accounts

struct SocialAccount {
    std::string userId, token;  // the token is a secret: neither logged nor shown
};
struct DeferredLink {  // that the player followed before installing the game
    std::string url, targetUrl, referrer;
};

struct SentInvites {
    ServiceResult result = ServiceResult::Failed;
    std::string json;  // {"to": "id,id"} or {"to": ["id", "id"]}; what went wrong when it failed
};

class SocialNetwork {
public:
    virtual ~SocialNetwork() = default;
    virtual void Init(Action whenReady) = 0;
    virtual bool IsInitialized() const = 0;
    virtual void ActivateApp() = 0;
    virtual void LogIn(const std::vector<std::string>& permissions, Callback<ServiceResult> done) = 0;
    virtual void LogOut() = 0;
    virtual std::optional<SocialAccount> Account() const = 0;         // none: logged out
    virtual void FetchDeferredLink(Callback<DeferredLink> done) = 0;  // empty when there is none
    virtual void Query(const std::string& path, Callback<std::optional<std::string>> json) = 0;  // none: it failed
    virtual void Share(const std::string& text, const std::string& link) = 0;         // the player may still cancel
    virtual void Invite(const std::string& message, Callback<SentInvites> done) = 0;  // the player chooses whom
};

enum class AppleCredentialState : uint8_t { Revoked, Authorized, NotFound };

class AppleSignIn {
public:
    virtual ~AppleSignIn() = default;
    virtual void GetCredentialState(const std::string& userId, Callback<AppleCredentialState> done) = 0;
    virtual void LogIn(Callback<std::string> userId) = 0;  // empty: no login
};

// ---- Store

struct StoreProduct {
    std::string id;
    bool isConsumable = true;
};
struct StorePrice {
    std::string text;  // as the store writes it for this player; empty: the list price holds
    double value = 0;
    std::string currency;
};
struct Purchase {
    ServiceResult result = ServiceResult::Failed;
    std::string productId;
    std::string receipt;  // JSON with Store, TransactionID and Payload; the game server checks it
};

class Store {
public:
    virtual ~Store() = default;
    // Purchases that were not confirmed come again after every opening.
    virtual void Open(std::vector<StoreProduct> products, Callback<Purchase> onPurchase, Callback<bool> opened) = 0;
    virtual std::optional<StorePrice> PriceOf(const std::string& productId) const = 0;  // none: not on sale
    virtual void Buy(const std::string& productId) = 0;                                 // the answer goes to onPurchase
    virtual void Confirm(const Purchase& purchase) = 0;  // the player has what was bought; other purchases stay open
};

// ---- Advertisements

enum class Advert : uint8_t { Rewarded, Interstitial };

class Adverts {
public:
    struct Units {  // ids of the places that are sold to advertisers
        std::string rewarded, interstitial;
    };
    virtual ~Adverts() = default;
    virtual void Init(const Units& units, bool mayTrack) = 0;
    virtual void Load(Advert kind, Callback<bool> loaded) = 0;
    virtual bool IsLoaded(Advert kind) const = 0;
    // Success: seen to its end, so that a reward is due.
    virtual void Show(Advert kind, Callback<ServiceResult> closed) = 0;
};

// ---- Notifications

class PushNotifications {
public:
    virtual ~PushNotifications() = default;
    virtual void Init(const std::string& appId, bool isVerbose) = 0;
    virtual void SetConsent(bool isGiven) = 0;
    virtual void SetUserId(const std::string& playerId) = 0;
    virtual std::string SubscriptionId() const = 0;                                // empty: not subscribed
    virtual void Post(const std::string& json, Callback<std::string> failed) = 0;  // to other players, by those ids
};

struct LocalNotification {
    std::string title, text;
    int64_t fireTimeMs = 0;     // by the device's clock
    int64_t repeatSeconds = 0;  // 0: once
};

class LocalNotifications {
public:
    virtual ~LocalNotifications() = default;
    virtual void RegisterChannel(const std::string& id, const std::string& name, const std::string& description) = 0;
    virtual std::optional<int> Schedule(const LocalNotification& notification) = 0;  // its id; none: refused
    virtual void CancelAll() = 0;
};

// ---- Measuring

class EventAnalytics {
public:
    virtual ~EventAnalytics() = default;
    virtual void Start(const std::string& appId, const std::string& endpoint) = 0;
    virtual void Track(const std::string& name, const EventProperties& properties) = 0;
    virtual void TrackOnce(const std::string& name, const EventProperties& properties) = 0;  // on this device, ever
    virtual void StartTiming(const std::string& name) = 0;  // the next event of that name tells how long it took
    virtual void SetUserProperties(const EventProperties& properties) = 0;
    virtual void LogIn(const std::string& accountId) = 0;
    virtual void LogOut() = 0;
    virtual std::string DistinctId() const = 0;
};

class GameAnalytics {  // revenue
public:
    struct Purchase {
        std::string currency;
        int64_t cents = 0;
        std::string itemType, itemId, cartType;
    };
    virtual ~GameAnalytics() = default;
    virtual void Start(const std::string& appId) = 0;
    virtual void ReportPurchase(const Purchase& purchase) = 0;
};

class UserProfiles {  // what is known of each player
public:
    virtual ~UserProfiles() = default;
    virtual void Set(const EventProperties& properties) = 0;
};

class Attribution {  // where players come from
public:
    virtual ~Attribution() = default;
    virtual void Start(const std::string& appId, const std::string& developerKey,
                       Callback<std::string> conversionJson) = 0;
    virtual void SetAdditionalData(const std::map<std::string, std::string>& values) = 0;  // for all that follows
    virtual void Report(const std::string& event, const std::map<std::string, std::string>& values) = 0;
    virtual std::string DeviceId() const = 0;
    // A game that is installed through the link brings these parameters along. An empty link: none could be made.
    virtual void CreateInviteLink(const std::string& templateId, const std::map<std::string, std::string>& parameters,
                                  Callback<std::string> link) = 0;
};

// ---- Other programs of the device

class ShareSheet {
public:
    virtual ~ShareSheet() = default;
    // The player chooses where to. False: this device has no sheet, and the text is in its clipboard.
    virtual void Share(const std::string& subject, const std::string& text, Callback<bool> done) = 0;
};

// ---- Words

class ProfanityFilter {
public:
    virtual ~ProfanityFilter() = default;
    virtual std::string Clean(const std::string& text) const = 0;  // every letter of a bad word becomes a star
};

struct OutsideServices {
    std::unique_ptr<SocialNetwork> socialNetwork;
    std::unique_ptr<AppleSignIn> appleSignIn;
    std::unique_ptr<Store> store;
    std::unique_ptr<Adverts> adverts;
    std::unique_ptr<PushNotifications> pushNotifications;
    std::unique_ptr<LocalNotifications> localNotifications;
    std::unique_ptr<EventAnalytics> eventAnalytics;
    std::unique_ptr<GameAnalytics> gameAnalytics;
    std::unique_ptr<UserProfiles> userProfiles;
    std::unique_ptr<Attribution> attribution;
    std::unique_ptr<ShareSheet> shareSheet;
    std::unique_ptr<ProfanityFilter> profanityFilter;
};
