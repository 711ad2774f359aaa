#include "social/base/WebShareService.h"

#include "engine/net/Http.h"
#include "schema/config.h"
#include "schema/social.h"

namespace {

// Used when the configuration names no others.
constexpr const char *defaultWebShareHostRootUrl = "https://share.tallowbay.example/",
                     *defaultFbGroupName = "tallowbay", *defaultGameName = "tallowbay", *defaultAskCardHtml = "cardAsk";

}  // namespace

WebShareService::QueryParameters WebShareService::BuildCardRequestQueryParams(
    const std::string& title, const std::string& description, const std::string& imageFileName,
    const std::string& cardsetID, const std::string& cardsetName, const std::string& cardID,
    const std::string& cardName) {
    return {{"title", title},          {"description", description},  {"image_file_name", imageFileName},
            {"cardset_id", cardsetID}, {"cardset_name", cardsetName}, {"card_id", cardID},
            {"card_name", cardName}};
}

std::string WebShareService::BuildWebShareLink(const GameConfig& gameConfig, const QueryParameters& queryParameters) {
    const WebShareConfig none;
    const WebShareConfig& config = gameConfig.root->webShareConfig ? *gameConfig.root->webShareConfig : none;
    const auto setting = [](const protobuf::Str& configured, const char* otherwise) {
        return configured.empty() ? std::string(otherwise) : configured;
    };
    std::string link = setting(config.webShareHostRootUrl, defaultWebShareHostRootUrl) +
                       "?game=" + setting(config.gameName, defaultGameName) +
                       "&html=" + setting(config.askCardHtml, defaultAskCardHtml) +
                       "&fb=" + setting(config.fbGroupName, defaultFbGroupName);
    if (config.debugFlag) link += "&debug=true";
    return queryParameters.empty() ? link : link + "&" + Http::Query(queryParameters);
}
