#include "social/base/FacebookService.h"

#include <nlohmann/json.hpp>

#include <sstream>

#include "analytics/AnalyticsHelper.h"
#include "app/EnvBuildConfig.h"
#include "app/GameLogger.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/SecureStorage.h"
#include "engine/core/After.h"
#include "engine/core/Contains.h"
#include "engine/device/Time.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuthTicketService.h"
#include "net/Enact.h"
#include "net/Fetch.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/login_requests.h"
#include "schema/player_audits.h"
#include "schema/social_requests.h"
#include "social/base/FacebookComponent.h"
#include "social/base/FacebookPopups.h"
#include "social/base/FriendsService.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/currency/HeldBack.h"

namespace {
constexpr double kLoginSeconds = 180;  // the player types a password there
constexpr double kAnswerSeconds = 30;
constexpr double kUpdateSeconds = 7, kCheckSeconds = 0.2;  // who connects waits that long for their friends

// Empty: it is none. The log does not get the answer itself, which may hold an address.
nlohmann::json ReadObject(const GlobalContext& context, const std::string& json) {
    try {
        return nlohmann::json::parse(json).get<nlohmann::json::object_t>();
    } catch (const nlohmann::json::exception& mistake) {
        context.LogOnLoggly("Facebook", "FB.API mistake " + std::to_string(mistake.id) + " in a result of " +
                                            std::to_string(json.size()) + " bytes");
        return nlohmann::json::object();
    }
}
}  // namespace

SocialNetwork& FacebookService::Network() const {
    return *globalContext.outsideServices->socialNetwork;
}

const CurrencyAmount* FacebookService::LoginReward(const GameConfig& config) {
    const InitPlayerConfig* start = config.root->newPlayerConfig.get();
    return start && !start->rewardForFacebookLogin.empty() ? &start->rewardForFacebookLogin[0] : nullptr;
}

const CurrencyAmount* FacebookService::LoginReward(const GlobalContext& context) {
    return IsFacebookLinked(*context.player->coreInfo) ? nullptr : LoginReward(context.Config());
}

const CurrencyAmount* FacebookService::FirstLoginReward(const GlobalContext& context) {
    return context.secureStorage->GetFacebookId().empty() ? LoginReward(context.Config()) : nullptr;
}

// ---- The invitation

bool FacebookService::MayInvite() const {
    return globalContext.ticketService->Authorised() && !IsFacebookLinked(*globalContext.player->coreInfo);
}
void FacebookService::OpenFacebookLoginDialog(Action onLoginSuccess, bool showConfirmationPopupOnClose,
                                              Action onCloseWithoutLogin) {
    globalContext.rootUI->OpenAbove<FacebookLoginPopup>(std::move(onLoginSuccess), showConfirmationPopupOnClose,
                                                        std::move(onCloseWithoutLogin));
}

// ---- Telling others

void FacebookService::Post(const std::string& text, const std::string& link) {
    const std::string& page = globalContext.buildConfig->services.storePage;
    const Action share(this, [this, text, link, page] {
        if (!link.empty()) GameLogger::Info("Final WebShare Url: " + link);
        Network().Share(text, link.empty() ? page : link);
    });
    const bool isConnected = IsFacebookLinked(*globalContext.player->coreInfo) && Network().Account();
    if (isConnected) {
        share();
    } else {
        OpenFacebookLoginDialog(share);
    }
}

void FacebookService::SendInvite(const std::string& message) {
    const Action invite(this, [this, message] {
        Network().Invite(message, Callback<SentInvites>::To<&FacebookService::OnInvited>(this));
    });
    if (Network().Account()) return invite();
    GameLogger::Debug("NotLoggedIn");
    globalContext.rootUI->StartRoutine(LinkWithFacebookAndWaitForFriends(invite));
}

// A login that has gone stale is one of the reasons for a refusal: the next invitation begins with a new one.
void FacebookService::OnInvited(const SentInvites& answer) {
    if (answer.result == ServiceResult::Cancelled) return;
    if (answer.result != ServiceResult::Success || answer.json.empty()) {
        Network().LogOut();
        if (answer.result == ServiceResult::Refused) return;
        const bool hasFailed = answer.result == ServiceResult::Failed;
        return GameLogger::Debug(!hasFailed            ? "Empty Response\n"
                                 : answer.json.empty() ? "Null Response\n"
                                                       : "Error Response:\n" + answer.json);
    }
    std::vector<std::string> ids;
    const auto add = [&ids](const std::string& id) {
        if (!id.empty()) ids.push_back(id);
    };
    const nlohmann::json data = ReadObject(globalContext, answer.json);
    if (!data.contains("to")) return GameLogger::Error(-1, "Failed to process facebook invites: nobody is named");
    const nlohmann::json& to = data["to"];
    if (to.is_string()) {
        std::istringstream list(to.get<std::string>());
        for (std::string id; std::getline(list, id, ',');) add(id);
    } else if (to.is_array()) {
        for (const nlohmann::json& id : to) add(id.is_string() ? id.get<std::string>() : id.dump());
    }
    if (!ids.empty()) globalContext.friendsService->SendPlayerInvite(ids, {});
}

// ---- Linking

Routine FacebookService::Login() {
    Answer<ServiceResult> answer;
    globalContext.facebookComponent->FBLogin(answer);
    globalContext.coroutineRepository->StartRoutine(After(Wait{kLoginSeconds}, answer, ServiceResult::Failed));
    loginResult = co_await answer;
}

Routine FacebookService::LinkWithFacebookAndWaitForFriends(Action onSuccess, AttachConflictResolveMethod method) {
    if (Network().Account() && IsFacebookLinked(*globalContext.player->coreInfo)) co_return;
    const auto loading = globalContext.rootUI->ShowLoadingScreen();
    co_await Login();
    if (Network().Account()) {
        co_await AttachAccountAndGetFriends(std::move(onSuccess), method);
    } else if (loginResult != ServiceResult::Cancelled) {
        OnRefused(nullptr, {}, method);
    }
}

Routine FacebookService::AttachAccountAndGetFriends(Action onSuccess, AttachConflictResolveMethod method) {
    const SocialAccount account = *Network().Account();
    const auto command = std::make_shared<AttachFacebookCommand>();
    command->request.facebookId = account.userId;
    command->request.facebookToken = account.token;
    command->request.attachConflictResolveMethod = method;
    const auto heldBack = std::make_shared<HeldBack>();
    const bool staysHere = method != AttachConflictResolveMethod::UseExistingAttachedAccount;
    const auto credit = [&context = globalContext, heldBack, staysHere,
                         id = account.userId](const RespAttachFacebookLogin& response) {
        // Noted however late the answer comes: otherwise the same gift would be promised again.
        const bool isAttached = response.attachStatus == AttachFacebookStatus::Attached;
        protobuf::Str& linked = context.player->coreInfo->linkedFacebookId;
        if (isAttached && staysHere && linked.empty()) linked = id;
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.reward);
        *heldBack = HeldBack(*context.playerCurrencyService, response.reward);
        // Only the first connection is paid.
        if (!response.reward.empty()) context.player->stats.Ensure().fbClaimed = true;
    };
    AskServer(globalContext, command, {&globalContext, credit}, {});
    const Shared<RespAttachFacebookLogin> response = co_await command->Reply(kAnswerSeconds);
    const bool isAttached = response && response->attachStatus == AttachFacebookStatus::Attached;
    if (isAttached) globalContext.secureStorage->SetFacebookId(account.userId);
    if (isAttached && method == AttachConflictResolveMethod::UseExistingAttachedAccount) {
        globalContext.secureStorage->DeleteValue(SecureStorage::GuestKeychainId);
        globalContext.gameReloader->TriggerReloadGameAndFbLogin();
        co_return;
    }
    if (isAttached) {
        onConnected();
        globalContext.analyticsHelper->LogLinkedAccount();
        globalContext.friendsService->CheckLinkInviteProgress(*globalContext.player);
        StoreFacebookData();
        const auto isUpdated = [this] { return !updating.Running(); };
        co_await Until(std::ref(isUpdated), kCheckSeconds, kUpdateSeconds);
    } else {
        OnRefused(response.get(), onSuccess, method);
    }
    if (response && !response->reward.empty()) {
        globalContext.analyticsHelper->LogRewardReceived("FB_login", "", response->reward);
        const Action collected = isAttached ? onSuccess : Action();
        heldBack->LetGo();
        globalContext.rootUI->OpenAbove<FacebookLoginRewardPopup>(response->reward, collected);
        co_return;
    }
    if (isAttached) onSuccess();
}

// The social network must not stay logged in to an account that this game does not belong to.
void FacebookService::OnRefused(const RespAttachFacebookLogin* answer, Action onSuccess,
                                AttachConflictResolveMethod method) {
    Network().LogOut();
    const LocalisationRepository& texts = *globalContext.localisation;
    const auto status = answer ? answer->attachStatus : AttachFacebookStatus{-1};
    const char* text = status == AttachFacebookStatus::FacebookAccountAlreadyUsed
                           ? "Facebook_FacebookAccountAlreadyLinked"
                       : status == AttachFacebookStatus::GameAccountAlreadyUsed ? "Facebook_GameAccountAlreadyLinked"
                                                                                : "Facebook_FailedToLink";
    const bool canChoose =
        status == AttachFacebookStatus::FacebookAccountAlreadyUsed && method == AttachConflictResolveMethod::DoNothing;
    if (!canChoose) return globalContext.rootUI->Say(texts.GetTranslation(text));
    const Action useThatGame(this, [this, onSuccess = std::move(onSuccess)] {
        globalContext.rootUI->StartRoutine(
            LinkWithFacebookAndWaitForFriends(onSuccess, AttachConflictResolveMethod::UseExistingAttachedAccount));
    });
    globalContext.rootUI->OpenAbove<ConfirmationPopup>(texts.GetTranslation(text), useThatGame, Action());
}

// ---- The player's data there

void FacebookService::StoreFacebookData() {
    if (!IsFacebookLinked(*globalContext.player->coreInfo) || updating.Running()) return;
    updateStart = Time::Seconds();
    updating = globalContext.rootUI->StartRoutine(UpdateFacebookData());
}
bool FacebookService::IsWaitingForUpdate() const {
    constexpr double kPatienceSeconds = 7;
    return updating.Running() && Time::Seconds() - updateStart <= kPatienceSeconds;
}

Routine FacebookService::UpdateFacebookData() {
    Answer<std::optional<std::string>> answer;
    Network().Query("/me?fields=first_name,id,email,picture.height(64).width(64),friends{id}", answer);
    globalContext.coroutineRepository->StartRoutine(After(Wait{kAnswerSeconds}, answer, std::optional<std::string>()));
    const std::optional<std::string> json = co_await answer;
    if (!json) co_return;
    const std::vector<std::string> friends = TakePlayersData(*json);
    if (friends.empty()) co_return;
    const auto command = std::make_shared<GetFriendsInfoCommand>();
    for (const std::string& id : friends) command->request.facebookFriendIds.emplace_back(id);
    const Shared<RespGetFriendsInfo> response = co_await Fetch(globalContext, command, kAnswerSeconds);
    if (!response) co_return;
    PlayerCache& cache = *globalContext.playerCache;
    const auto& players = std::as_const(response->leaderboard)->players;
    for (size_t i = 0; i < players.size(); ++i) {
        if (Contains(friends, players[i].linkedFacebookId.str())) cache.AddFacebookFriend(players.At(i));
    }
    cache.UpdateProfileImages();
}

std::vector<std::string> FacebookService::TakePlayersData(const std::string& json) {
    const nlohmann::json data = ReadObject(globalContext, json);
    const auto at = [](const nlohmann::json& object, const char* path) {
        const nlohmann::json::json_pointer pointer(path);
        return object.contains(pointer) ? object.at(pointer) : nlohmann::json();
    };
    const auto textAt = [at](const nlohmann::json& object, const char* path) {
        const nlohmann::json text = at(object, path);
        return text.is_string() ? text.get<std::string>() : "";
    };
    const auto complainOf = [](const nlohmann::json& player) {
        std::string keys;  // they tell what it is instead, such as an "error"
        for (const auto& field : player.items()) keys += field.key() + "; ";
        GameLogger::Error(GameLogger::GeneralError,
                          "Could not parse received Facebook Player Data. Received the following keys:\n" + keys);
    };
    if (textAt(data, "/id").empty()) {
        complainOf(data);
        return {};
    }
    const PlayerCoreTO& core = *globalContext.player->coreInfo;
    const std::string defaultName = GetDefaultPlayerName(*globalContext.localisation, globalContext.player->playerId);
    const bool hasChosenName = !core.playerName.empty() && core.playerName != defaultName;
    const std::string name = hasChosenName ? core.playerName.str() : textAt(data, "/first_name");
    const bool hasPicture = at(data, "/picture/data/is_silhouette") != true;
    const std::string picture = hasPicture ? textAt(data, "/picture/data/url") : "", email = textAt(data, "/email");
    if (core.playerName != name || core.facebookPicUrl != picture || core.email != email) {
        const auto change = std::make_shared<SavePlayerBasicInfoAuditChange>();
        change->audit.name = name;
        change->audit.facebookPicUrl = picture;
        change->audit.email = email;
        Enact(globalContext, change);
    }
    std::vector<std::string> friends;
    const nlohmann::json::json_pointer list("/friends/data");
    if (!data.contains(list) || !data.at(list).is_array()) return friends;
    for (const nlohmann::json& one : data.at(list)) {
        const std::string id = textAt(one, "/id");
        if (id.empty()) {
            complainOf(one);
        } else {
            friends.push_back(id);
        }
    }
    return friends;
}
