#include "start/PlayerCountry.h"

#include <nlohmann/json.hpp>

#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "engine/device/System.h"
#include "engine/net/Http.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/countries.h"
#include "schema/player_audits.h"

namespace {

// Empty: the answer names no country, and the complaint says what it does.
std::optional<CountryCode> ReadCountry(const std::string& answer, const std::string& address,
                                       std::string& complaint) try {
    const nlohmann::json json = nlohmann::json::parse(answer);
    const auto read = [&json](const char* field) {
        const auto value = json.find(field);
        return value != json.end() && value->is_string() ? value->get<std::string>() : std::string();
    };
    const std::string status = read("status"), name = read("countryCode");
    complaint = "Invalid geolocation responseData data, status: " + status + ", countryCode: " + name +
                ", message: " + read("message");
    const auto country = protobuf::Parse<CountryCode>(name);
    const bool isFound = strcasecmp(status.c_str(), "success") == 0;
    return isFound && country != CountryCode::Unknown ? country : std::nullopt;
} catch (const nlohmann::json::exception& error) {
    constexpr size_t kShown = 200;
    const std::string withoutKey = address.substr(0, address.find('?'));
    complaint = "Failed to get geolocation data from url: " + withoutKey + ", Exception " + error.what() +
                ", text Data" + answer.substr(0, kShown);
    return {};
}

}  // namespace

Routine FindPlayerCountry(Ref<GlobalContext> context) {
    Shared<PlayerTO> player = context->player;
    const ServiceSettings& services = context->buildConfig->services;
    const std::pair<const char*, std::string> ways[] = {{"Free", services.geolocation},
                                                        {"Even Backup", services.geolocationBackup}};
    for (const auto& [name, address] : ways) {
        if (address.empty()) continue;
        HttpRequest request(address);
        request.Send();
        const HttpResult result = co_await request;
        if (context->player != player) co_return;  // a login has replaced the record
        if (result == HttpResult::ConnectionError || result == HttpResult::ProtocolError) {
            context->LogOnLoggly("Geolocation", std::string("Error Getting ") + name + " Geolocation " +
                                                    request.Error() + " Error: " + NameOf(result) +
                                                    " responseCode: " + std::to_string(request.Status()));
            continue;
        }
        std::string complaint;
        const std::optional<CountryCode> country = ReadCountry(request.Body(), address, complaint);
        if (!country) {
            context->LogOnLoggly("Geolocation", complaint);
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
