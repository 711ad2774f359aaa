// Records and configurations as short text.
#pragma once

#include <string>
#include <string_view>

#include "codec/Codec.h"
#include "model/PlayerCurrencyService.h"

template <class T>
Shared<T> FromJson(std::string_view json) {
    static const bool once = (protobuf::RegisterPolymorphicMessages(), true);
    (void)once;
    Shared<T> message = protobuf::Make<T>();
    protobuf::MergeFromJson(*message, json);
    return message;
}

// "Coins 10, Gems 3" and back.
inline CurrencyList Amounts(std::string_view text) {
    CurrencyList amounts;
    while (!text.empty()) {
        const std::string_view one = text.substr(0, text.find(", "));
        const size_t space = one.find(' ');
        amounts.Add(protobuf::Make<CurrencyAmount>(one.substr(0, space), std::stoll(std::string(one.substr(space)))));
        text.remove_prefix(std::min(text.size(), one.size() + 2));
    }
    return amounts;
}
template <class List>
std::string TextOf(const List& amounts) {
    std::string text;
    for (const CurrencyAmount& amount : amounts) text += (text.empty() ? "" : ", ") + amount.ToString();
    return text;
}
