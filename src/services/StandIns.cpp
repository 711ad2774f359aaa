#include "services/StandIns.h"

#include <nlohmann/json.hpp>

#include "engine/device/System.h"

namespace {

constexpr size_t kRemembered = 1000;
constexpr const char* kBadWords[] = {"arse",     "arsehole",     "asshole", "bastard", "bitch", "bollocks",
                                     "bullshit", "cock",         "cunt",    "dick",    "fuck",  "fucker",
                                     "fucking",  "motherfucker", "nigger",  "piss",    "prick", "pussy",
                                     "shit",     "slut",         "twat",    "wanker",  "whore"};

std::string Text(const EventProperties& properties) {
    std::string text;
    for (const auto& [name, value] : properties) text += " " + name + "=" + TextOf(value);
    return text;
}
std::string Text(const std::map<std::string, std::string>& values) {
    std::string text;
    for (const auto& [name, value] : values) text += " " + name + "=" + value;
    return text;
}

const char* NameOf(Advert kind) {
    return kind == Advert::Rewarded ? "Rewarded" : "Interstitial";
}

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

void StandInSocialNetwork::FetchDeferredLink(Callback<DeferredLink> done) {
    Tell("FetchDeferredLink");
    Answer(std::move(done), deferredLink);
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

void StandInAppleSignIn::GetCredentialState(const std::string& userId, Callback<AppleCredentialState> done) {
    Tell("GetCredentialState");
    const bool isKnown = Succeeds() && !userId.empty();
    Answer(std::move(done), isKnown ? AppleCredentialState::Authorized : AppleCredentialState::NotFound);
}
void StandInAppleSignIn::LogIn(Callback<std::string> userId) {
    Tell("LogIn");
    Answer(std::move(userId), std::string(Succeeds() ? "stand-in-user" : ""));
}

// ---- Store

void StandInStore::Open(std::vector<StoreProduct> list, Callback<Purchase> whenBought, Callback<bool> opened) {
    Tell("Open " + std::to_string(list.size()));
    products = std::move(list);
    onPurchase = std::move(whenBought);
    Answer(std::move(opened), answer != ServiceResult::Failed);
    for (const std::string& productId : unconfirmed) Deliver(productId, ServiceResult::Success);
}

std::optional<StorePrice> StandInStore::PriceOf(const std::string& productId) const {
    const bool isKnown = std::any_of(products.begin(), products.end(), [&](auto& one) { return one.id == productId; });
    return isKnown ? std::optional(StorePrice{"$0.00", 0, "USD"}) : std::nullopt;
}

void StandInStore::Buy(const std::string& productId) {
    Tell("Buy " + productId);
    if (!answer) return;
    const ServiceResult result = PriceOf(productId) ? *answer : ServiceResult::Failed;
    if (result == ServiceResult::Success) unconfirmed.push_back(productId);
    Deliver(productId, result);
}

void StandInStore::Deliver(const std::string& productId, ServiceResult result) {
    Purchase purchase{result, productId, {}};
    if (result == ServiceResult::Success) {
        purchase.receipt =
            nlohmann::json{{"Store", "StandIn"}, {"TransactionID", "none"}, {"Payload", "nothing was paid"}}.dump();
    }
    Answer(onPurchase, std::move(purchase));
}

void StandInStore::Confirm(const std::string& productId) {
    Tell("Confirm " + productId);
    const auto found = std::find(unconfirmed.begin(), unconfirmed.end(), productId);
    if (found != unconfirmed.end()) unconfirmed.erase(found);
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

void StandInPushNotifications::Init(const std::string& appId, bool isVerbose) {
    Tell("Init " + appId + (isVerbose ? " verbose" : ""));
}

void StandInPushNotifications::Post(const std::string& json, Callback<std::string> failed) {
    Tell("Post " + json);
    if (!Succeeds()) Answer(std::move(failed), std::string("nobody is reached from here"));
}

void StandInLocalNotifications::RegisterChannel(const std::string& id, const std::string& name,
                                                const std::string& description) {
    Tell("RegisterChannel " + id + ", " + name + ", " + description);
}
std::optional<int> StandInLocalNotifications::Schedule(const LocalNotification& notification) {
    if (answer == ServiceResult::Failed) return {};
    Tell("Schedule " + notification.title);
    scheduled[++lastId] = notification;
    return lastId;
}
void StandInLocalNotifications::CancelAll() {
    Tell("CancelAll");
    scheduled.clear();
}

// ---- Measuring

void StandInEventAnalytics::Start(const std::string& appId, const std::string& endpoint) {
    Tell("Start " + appId + " " + endpoint);
}
void StandInEventAnalytics::Track(const std::string& name, const EventProperties& properties) {
    Tell("Track " + name + Text(properties));
}
void StandInEventAnalytics::TrackOnce(const std::string& name, const EventProperties& properties) {
    Tell("TrackOnce " + name + Text(properties));
}
void StandInEventAnalytics::SetUserProperties(const EventProperties& properties) {
    Tell("SetUserProperties" + Text(properties));
}
std::string StandInEventAnalytics::DistinctId() const {
    return "stand-in-" + System::DeviceId();
}

void StandInGameAnalytics::ReportPurchase(const Purchase& purchase) {
    Tell("ReportPurchase " + purchase.currency + " " + std::to_string(purchase.cents) + " " + purchase.itemType + " " +
         purchase.itemId + " " + purchase.cartType);
}
void StandInUserProfiles::Set(const EventProperties& properties) {
    Tell("Set" + Text(properties));
}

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

// ---- Other programs

void StandInShareSheet::Share(const std::string& subject, const std::string& text, Callback<bool> done) {
    Tell("Share " + subject + ": " + text);
    System::SetClipboard(text);
    Answer(std::move(done), false);
}

// ---- Words

WordListFilter::WordListFilter(std::vector<std::string> words) : badWords(std::move(words)) {
    std::sort(badWords.begin(), badWords.end());
}

std::string WordListFilter::Clean(const std::string& text) const {
    const auto isLetter = [](char letter) { return (letter | 32) >= 'a' && (letter | 32) <= 'z'; };
    std::string clean = text;
    for (auto start = clean.begin(); start != clean.end();) {
        start = std::find_if(start, clean.end(), isLetter);
        const auto end = std::find_if_not(start, clean.end(), isLetter);
        std::string word(start, end);
        for (char& letter : word) letter |= 32;
        if (std::binary_search(badWords.begin(), badWords.end(), word)) std::fill(start, end, '*');
        start = end;
    }
    return clean;
}

OutsideServices MakeStandIns() {
    OutsideServices services;
    services.socialNetwork = std::make_unique<StandInSocialNetwork>();
    services.appleSignIn = std::make_unique<StandInAppleSignIn>();
    services.store = std::make_unique<StandInStore>();
    services.adverts = std::make_unique<StandInAdverts>();
    services.pushNotifications = std::make_unique<StandInPushNotifications>();
    services.localNotifications = std::make_unique<StandInLocalNotifications>();
    services.eventAnalytics = std::make_unique<StandInEventAnalytics>();
    services.gameAnalytics = std::make_unique<StandInGameAnalytics>();
    services.userProfiles = std::make_unique<StandInUserProfiles>();
    services.attribution = std::make_unique<StandInAttribution>();
    services.shareSheet = std::make_unique<StandInShareSheet>();
    services.profanityFilter =
        std::make_unique<WordListFilter>(std::vector<std::string>(std::begin(kBadWords), std::end(kBadWords)));
    return services;
}
