#include "offline/InventedPlayers.h"

#include "engine/device/Device.h"
#include "model/CurrencyHelper.h"
#include "schema/currency.h"

namespace {
constexpr const char* kNames[] = {"Anna",  "Bram",  "Carla", "Dario", "Elif", "Finn",  "Greta",
                                  "Hugo",  "Ines",  "Jonas", "Kaito", "Lena", "Mateo", "Nora",
                                  "Oskar", "Paula", "Ravi",  "Sofia", "Tom",  "Yara"};
constexpr int kPortraits = 9;

void SetBalance(PlayerInfoTO& player, CurrencyType type, int64_t amount) {
    Shared<CurrencyAmount> balance = protobuf::Make<CurrencyAmount>();
    balance->currencyTemplateId = CurrencyHelper::CurrencyTemplateId(type);
    balance->amount = amount;
    player.currencies.Put(CurrencyHelper::CurrencyTemplateId(type), std::move(balance));
}
int Between(int first, int last) {
    return first + Random::Below(last - first + 1);
}
}  // namespace

Shared<PlayerInfoTO> CreateRandomPlayerInfo(int minimumStars, bool isFacebookPlayer) {
    Shared<PlayerInfoTO> player = protobuf::Make<PlayerInfoTO>();
    player->playerId = "mock-player" + std::to_string(Random::Below(1'000'000'000));
    player->playerName = kNames[Random::Below(std::size(kNames))];
    player->playerIcon = "portrait_0" + std::to_string(Between(1, kPortraits));
    if (isFacebookPlayer) player->linkedFacebookId = "facebookId";
    SetBalance(*player, CurrencyType::Standard, 10 * Between(2000, 9999));
    SetBalance(*player, CurrencyType::Stars, minimumStars + Between(0, 499));
    return player;
}
