#include "offline/Answers.h"

#include "model/PlayerCurrencyService.h"

namespace {
std::map<GameRequestType, OfflineAnswer>& Answers() {
    static std::map<GameRequestType, OfflineAnswer> all;
    return all;
}
}  // namespace

bool RegisterOfflineAnswer(GameRequestType type, OfflineAnswer answer) {
    if (Answers().emplace(type, std::move(answer)).second) return true;
    throw std::logic_error("two answers to " + protobuf::NameOf(type));
}

std::optional<std::string> AnswerRequest(GameRequestType type, std::string_view request, OfflineGame& game) {
    const auto found = Answers().find(type);
    if (found == Answers().end()) return std::nullopt;
    return found->second(request, game);
}

void OfflineGame::Owe(const protobuf::MessageList<CurrencyAmount>& currencies) {
    Owe([given = currencies](PlayerTO& record) { PlayerCurrencyService().TopUpCurrency(*record.coreInfo, given); });
}
