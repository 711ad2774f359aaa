// Every button that starts a game shows its price: a ticket, or what replaces it.
#pragma once

#include "model/events/GamePrice.h"

class CustomButton;
class GlobalContext;
class Image;

void InitPlayNewGameButton(GlobalContext& context, CustomButton& playButton, Image& playButtonImage,
                           const GamePrice& price);
