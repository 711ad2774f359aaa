// Links to pages that tell friends on the web what the player would like from them:
//
//     const auto wish =
//         WebShareService::BuildCardRequestQueryParams(title, description, image, set, setName, card, name);
//     facebookService->ShareLink(WebShareService::BuildWebShareLink(context.Config(), wish));
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "schema/config_types.h"
#include "schema/forward/config.h"

namespace WebShareService {

using QueryParameters = std::vector<std::pair<std::string, std::string>>;  // in their order in the link

QueryParameters BuildCardRequestQueryParams(const std::string& title, const std::string& description,
                                            const std::string& imageFileName, const std::string& cardsetID,
                                            const std::string& cardsetName, const std::string& cardID,
                                            const std::string& cardName);
std::string BuildWebShareLink(const GameConfig& gameConfig, const QueryParameters& queryParameters);

}  // namespace WebShareService
