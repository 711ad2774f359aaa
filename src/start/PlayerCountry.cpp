#include "start/PlayerCountry.h"

#include <nlohmann/json.hpp>

#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "engine/device/System.h"
#include "engine/net/Http.h"
#include "model/Enact.h"
#include "net/AuditChange.h"
#include "schema/countries.h"
#include "schema/player_audits.h"

namespace {

// Empty: the answer names no country.
std::optional<CountryCode> ReadCountry(const std::string& answer) try {
    const nlohmann::json json = nlohmann::json::parse(answer);
    const auto country = protobuf::Parse<CountryCode>(json.at("countryCode").get<std::string>());
    const bool isFound = strcasecmp(json.at("status").get<std::string>().c_str(), "success") == 0;
    return isFound && country != CountryCode::Unknown ? country : std::nullopt;
} catch (const nlohmann::json::exception&) {
    return {};
}

}  // namespace

Routine FindPlayerCountry(Ref<GlobalContext> context) {
    Shared<PlayerTO> player = context->player;
    const ServiceSettings& services = context->buildConfig->services;
    for (const std::string& address : {services.geolocation, services.geolocationBackup}) {
        if (address.empty()) continue;
        HttpRequest request(address);
        request.Send();
        const HttpResult result = co_await request;
        if (context->player != player) co_return;                               // a login has replaced the record
        const std::string shownAddress = address.substr(0, address.find('?'));  // the rest holds a key
        if (result == HttpResult::ConnectionError || result == HttpResult::ProtocolError) {
            context->LogOnLoggly("Geolocation", "Error Getting Geolocation from " + shownAddress + ": " +
                                                    NameOf(result) +
                                                    " responseCode: " + std::to_string(request.Status()));
            continue;
        }
        const std::optional<CountryCode> country = ReadCountry(request.Body());
        if (!country) {
            context->LogOnLoggly("Geolocation", "Invalid geolocation data from " + shownAddress);
        } else if (player->gameData->countryCode != *country) {
            const auto change = std::make_shared<SaveCountryCodeAuditChange>();
            change->audit.countryCode = *country;
            Enact(*context, change);
        }
        break;
    }
    if (player->gameData->countryCode != CountryCode::Unknown) co_return;
    player->gameData->countryCode = LocalisationRepository::MapSystemLanguageToCountryCode(System::Language());
}
