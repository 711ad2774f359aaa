#include "social/base/PushNotificationService.h"

#include <nlohmann/json.hpp>

#include "app/EnvBuildConfig.h"
#include "app/GDPRHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/player_audits.h"
#include "schema/profiles.h"
#include "schema/translation.h"
#include "services/OutsideServices.h"

void PushNotificationService::Init() const {
    PushNotifications& service = *globalContext.outsideServices->pushNotifications;
    service.Init(globalContext.buildConfig->services.pushAppId, !globalContext.IsNonDebug());
    service.SetConsent(GDPRHelper::IsGDPRAllowed());
    service.SetUserId(globalContext.player->playerId.str());
    const std::string id = service.SubscriptionId();
    if (id.empty() || globalContext.player->coreInfo->oneSignalId == id) return;
    const auto change = std::make_shared<SetOneSignalIdAuditChange>();
    change->audit.oneSignalId = id;
    Enact(globalContext, change);
}

// Names the sender only if connected to Facebook: others may have just a default name.
void PushNotificationService::Send(const std::string& kind, const PlayerInfoTO& recipient) const {
    if (recipient.oneSignalId.empty()) return;
    const LocalisationRepository& texts = *globalContext.localisation;
    const std::string key = "PushNotification_" + kind, language = "_" + protobuf::NameOf(recipient.language);
    const PlayerCoreTO& sender = *globalContext.player->coreInfo;
    const bool isNamed = !sender.linkedFacebookId.empty() && !sender.playerName.empty();
    const std::string message = isNamed
                                    ? texts.GetFormattedTranslation(key + "MessageFormat" + language, sender.playerName)
                                    : texts.GetTranslation(key + "Message" + language);
    const nlohmann::json post = {{"headings", {{"en", texts.GetTranslation(key + "Title" + language)}}},
                                 {"contents", {{"en", message}}},
                                 {"include_player_ids", {recipient.oneSignalId}}};
    const auto onFailure = [this](const std::string& answer) {
        globalContext.LogOnLoggly("OneSignal", "Notification failed to post:\n" + answer);
    };
    globalContext.outsideServices->pushNotifications->Post(
        post.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace), {&globalContext, onFailure});
}
