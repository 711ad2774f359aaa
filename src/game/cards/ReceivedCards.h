// Cards that somebody has given the player: they are there at once, and the server says whether they complete a set.
// When it refuses, they go back.
#pragma once

#include "app/GlobalContext.h"
#include "game/cards/CardActions.h"
#include "net/AskServer.h"
#include "net/AuditedCurrencies.h"
#include "net/NotificationRepository.h"
#include "schema/land_requests.h"

namespace ReceivedCards {

void Credit(GlobalContext& context, const CurrencyList& cards, bool isGiven);
void ShowCompleted(GlobalContext& context, const CardActions::CompletedSets& completed);

inline constexpr const char* kNotHandled = "Refused";  // in place of a status: the server still has the gift

// For the commands about gifts of friends and of the tribe, which are alike.
template <class Req, class Resp, GameRequestType Type>
void Accept(GlobalContext& context, const std::shared_ptr<GameServiceCommand<Req, Resp, Type>>& command,
            const std::string& notificationId, const CurrencyList& cards, const std::string& channel,
            Callback<const CardActions::CompletedSets&> onAccepted, Callback<const std::string&> onRefused) {
    const AuditedCurrencies currencies(context.player->coreInfo->lessUsedCurrencies);
    Credit(context, cards, true);
    command->cards = cards;
    currencies.Tell(command->request);
    command->request.notificationId = notificationId;
    context.notificationRepository->HearAgainAfterLogin(notificationId);
    const auto hear = [&context, cards, channel, onAccepted, onRefused](const Resp& response) {
        if (response.status != decltype(Resp::status)::NoError) {
            Credit(context, cards, false);
            return onRefused(protobuf::NameOf(response.status));
        }
        onAccepted(CardActions::CreditCompletedSets(context, response.newlyCompletedCardSets, channel));
    };
    // Only a refusal takes the cards back, however late it comes: until then the server may still agree.
    const auto failed = [&context, cards, onRefused] {
        Credit(context, cards, false);
        onRefused(kNotHandled);
    };
    command->onFailure = {&context, failed};
    AskServer(context, command, {&context, hear}, {});
}

}  // namespace ReceivedCards
