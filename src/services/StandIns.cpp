#include "services/StandIns.h"

#include <nlohmann/json.hpp>

#include "engine/device/Preferences.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"

namespace {

constexpr size_t kRemembered = 1000;
constexpr std::string_view kBadWords[] = {"arse",     "arsehole",     "asshole", "bastard", "bitch", "bollocks",
                                          "bullshit", "cock",         "cunt",    "dick",    "fuck",  "fucker",
                                          "fucking",  "motherfucker", "nigger",  "piss",    "prick", "pussy",
                                          "shit",     "slut",         "twat",    "wanker",  "whore"};

template <class Values>
std::string Text(const Values& values) {
    std::string text;
    for (const auto& [name, value] : values) text += " " + name + "=" + TextOf(value);
    return text;
}

const char* NameOf(Advert kind) {
    return kind == Advert::Rewarded ? "Rewarded" : "Interstitial";
}

// ---- Stand-ins that only the game speaks to, no test

class StandInAppleSignIn final : public AppleSignIn, public StandIn {
public:
    void GetCredentialState(const std::string& userId, Callback<AppleCredentialState> done) override {
        const bool isKnown = Succeeds() && !userId.empty();
        Answer(std::move(done), isKnown ? AppleCredentialState::Authorized : AppleCredentialState::NotFound);
    }
    void LogIn(Callback<std::string> userId) override {
        Answer(std::move(userId), std::string(Succeeds() ? "stand-in-user" : ""));
    }
};

class StandInLocalNotifications final : public LocalNotifications, public StandIn {
public:
    void RegisterChannel(const std::string&, const std::string&, const std::string&) override {}
    std::optional<int> Schedule(const LocalNotification&) override { return ++latestId; }
    void CancelAll() override {}

private:
    int latestId = 0;
};

class StandInEventAnalytics final : public EventAnalytics, public StandIn {
public:
    void Start(const std::string& appId, const std::string& endpoint) override {
        Tell("Start " + appId + " " + endpoint);
    }
    void Track(const std::string& name, const EventProperties& properties) override {
        Tell("Track " + name + Text(properties));
    }
    void TrackOnce(const std::string& name, const EventProperties& properties) override {
        Tell("TrackOnce " + name + Text(properties));
    }
    void StartTiming(const std::string& name) override { Tell("StartTiming " + name); }
    void SetUserProperties(const EventProperties& properties) override { Tell("SetUserProperties" + Text(properties)); }
    void LogIn(const std::string& accountId) override { Tell("LogIn " + accountId); }
    void LogOut() override { Tell("LogOut"); }
    std::string DistinctId() const override { return "stand-in-" + System::DeviceId(); }
};

class StandInGameAnalytics final : public GameAnalytics, public StandIn {
public:
    void Start(const std::string& appId) override { Tell("Start " + appId); }
    void ReportPurchase(const Purchase& purchase) override {
        Tell("ReportPurchase " + purchase.currency + " " + std::to_string(purchase.cents) + " " + purchase.itemType +
             " " + purchase.itemId + " " + purchase.cartType);
    }
};

class StandInUserProfiles final : public UserProfiles, public StandIn {
public:
    void Set(const EventProperties& properties) override { Tell("Set" + Text(properties)); }
};

class StandInShareSheet final : public ShareSheet, public StandIn {
public:
    void Share(const std::string&, const std::string& text, Callback<bool> done) override {
        System::SetClipboard(text);
        Answer(std::move(done), false);
    }
};

// Not just a stand-in: it finds whole words, in capital letters or not.
class WordListFilter final : public ProfanityFilter {
public:
    std::string Clean(const std::string& text) const override {
        const auto isLetter = [](char letter) { return (letter | 32) >= 'a' && (letter | 32) <= 'z'; };
        std::string clean = text;
        for (auto start = clean.begin(); start != clean.end();) {
            start = std::find_if(start, clean.end(), isLetter);
            const auto end = std::find_if_not(start, clean.end(), isLetter);
            std::string word(start, end);
            for (char& letter : word) letter |= 32;
            if (std::ranges::binary_search(kBadWords, word)) std::fill(start, end, '*');
            start = end;
        }
        return clean;
    }
};

}  // namespace

void StandIn::Tell(std::string what) const {
    if (told.size() == kRemembered) told.erase(told.begin());
    told.push_back(std::move(what));
}

// ---- Accounts

void StandInSocialNetwork::Init(Action whenReady) {
    Tell("Init");
    isInitialized = true;
    Answer<bool>(Unowned([whenReady = std::move(whenReady)](bool) { whenReady(); }), true);
}

void StandInSocialNetwork::LogIn(const std::vector<std::string>& permissions, Callback<ServiceResult> done) {
    std::string what = "LogIn";
    for (const std::string& permission : permissions) what += " " + permission;
    Tell(std::move(what));
    if (!answer) return;
    Answer<ServiceResult>(Unowned([this, done = std::move(done)](ServiceResult result) {
                              if (result == ServiceResult::Success)
                                  account = SocialAccount{"stand-in-user", "stand-in-token"};
                              done(result);
                          }),
                          *answer);
}

void StandInSocialNetwork::LogOut() {
    Tell("LogOut");
    account.reset();
}

void StandInSocialNetwork::Query(const std::string& path, Callback<std::optional<std::string>> json) {
    Tell("Query " + path);
    const auto known = answers.find(path);
    const bool isKnown = account && Succeeds() && known != answers.end();
    Answer(std::move(json), isKnown ? std::optional(known->second) : std::nullopt);
}

void StandInSocialNetwork::Invite(const std::string& message, Callback<SentInvites> done) {
    Tell("Invite " + message);
    if (answer) Answer(std::move(done), SentInvites{*answer, Succeeds() ? invited : ""});
}

// ---- Store

static constexpr const char* kUnconfirmed = "unconfirmedPurchases";  // stored, as the game may be killed

void StandInStore::Remember() const {
    Preferences::SetString(kUnconfirmed, nlohmann::json(unconfirmed).dump());
}

void StandInStore::Open(std::vector<StoreProduct> list, Callback<Purchase> whenBought, Callback<bool> opened) {
    Tell("Open " + std::to_string(list.size()));
    products = std::move(list);
    onPurchase = std::move(whenBought);
    unconfirmed = nlohmann::json::parse(Preferences::GetString(kUnconfirmed, "[]"));
    Answer(std::move(opened), answer != ServiceResult::Failed);
    for (const auto& [productId, transaction] : unconfirmed) Deliver(productId, ServiceResult::Success, transaction);
}

std::optional<StorePrice> StandInStore::PriceOf(const std::string& productId) const {
    const bool isKnown = std::any_of(products.begin(), products.end(), [&](auto& one) { return one.id == productId; });
    return isKnown ? std::optional(price) : std::nullopt;
}

void StandInStore::Buy(const std::string& productId) {
    Tell("Buy " + productId);
    if (!answer) return;
    const ServiceResult result = PriceOf(productId) ? *answer : ServiceResult::Failed;
    const std::string transaction = std::to_string(Time::DeviceUtcMs()) + "-" + std::to_string(unconfirmed.size());
    if (result == ServiceResult::Success) unconfirmed.emplace_back(productId, transaction);
    Remember();
    Deliver(productId, result, transaction);
}

static std::string ReceiptOf(const std::string& transaction) {
    return nlohmann::json{{"Store", "StandIn"}, {"TransactionID", transaction}, {"Payload", "nothing was paid"}}.dump();
}
void StandInStore::Deliver(const std::string& productId, ServiceResult result, const std::string& transaction) {
    const std::string receipt = result == ServiceResult::Success ? ReceiptOf(transaction) : "";
    Answer(onPurchase, Purchase{result, productId, receipt});
}

void StandInStore::Confirm(const Purchase& purchase) {
    Tell("Confirm " + purchase.productId);
    std::erase_if(unconfirmed, [&](const auto& one) {
        return one.first == purchase.productId && ReceiptOf(one.second) == purchase.receipt;
    });
    Remember();
}

// ---- Advertisements

void StandInAdverts::Init(const Units& units, bool mayTrack) {
    Tell("Init " + units.rewarded + " " + units.interstitial + (mayTrack ? " tracking" : ""));
}
void StandInAdverts::Load(Advert kind, Callback<bool> loaded) {
    Tell(std::string("Load ") + NameOf(kind));
    const bool willBeThere = answer && *answer != ServiceResult::Refused && *answer != ServiceResult::Failed;
    Answer<bool>(Unowned([this, kind, loaded = std::move(loaded)](bool isThere) {
                     isLoaded[static_cast<int>(kind)] = isThere;
                     loaded(isThere);
                 }),
                 willBeThere);
}

void StandInAdverts::Show(Advert kind, Callback<ServiceResult> closed) {
    Tell(std::string("Show ") + NameOf(kind));
    const bool wasLoaded = std::exchange(isLoaded[static_cast<int>(kind)], false);
    Answer(std::move(closed), wasLoaded && answer ? *answer : ServiceResult::Failed);
}

// ---- Notifications

void StandInPushNotifications::Post(const std::string& json, Callback<std::string> failed) {
    Tell("Post " + json);
    if (!Succeeds()) Answer(std::move(failed), std::string("nobody is reached from here"));
}

// ---- Measuring

void StandInAttribution::Start(const std::string& appId, const std::string& /*a secret*/,
                               Callback<std::string> conversion) {
    Tell("Start " + appId);
    Answer(std::move(conversion), conversionJson);
}
void StandInAttribution::SetAdditionalData(const std::map<std::string, std::string>& values) {
    Tell("SetAdditionalData" + Text(values));
}
void StandInAttribution::Report(const std::string& event, const std::map<std::string, std::string>& values) {
    Tell("Report " + event + Text(values));
}
std::string StandInAttribution::DeviceId() const {
    return "stand-in-" + System::DeviceId();
}
void StandInAttribution::CreateInviteLink(const std::string& templateId,
                                          const std::map<std::string, std::string>& parameters,
                                          Callback<std::string> link) {
    Tell("CreateInviteLink " + templateId + Text(parameters));
    Answer(std::move(link), std::string(answer == ServiceResult::Failed ? "" : "https://stand-in.invalid/invitation"));
}

OutsideServices MakeStandIns() {
    return {std::make_unique<StandInSocialNetwork>(),
            std::make_unique<StandInAppleSignIn>(),
            std::make_unique<StandInStore>(),
            std::make_unique<StandInAdverts>(),
            std::make_unique<StandInPushNotifications>(),
            std::make_unique<StandInLocalNotifications>(),
            std::make_unique<StandInEventAnalytics>(),
            std::make_unique<StandInGameAnalytics>(),
            std::make_unique<StandInUserProfiles>(),
            std::make_unique<StandInAttribution>(),
            std::make_unique<StandInShareSheet>(),
            std::make_unique<WordListFilter>()};
}
