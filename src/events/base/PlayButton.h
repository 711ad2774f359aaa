// What a game costs stands on every button that starts one: a ticket, or what replaces it.
#pragma once

#include "schema/currency.h"

class CustomButton;
class GlobalContext;
class Image;

struct GamePrice {
    Shared<CurrencyAmount> amount;
    bool isTicket = true;
};

void InitPlayNewGameButton(GlobalContext& context, CustomButton& playButton, Image& playButtonImage,
                           const GamePrice& price);
