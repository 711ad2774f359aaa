// The player's cards by set.
#pragma once

class CardCache {};
