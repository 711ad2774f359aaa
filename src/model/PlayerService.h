// What the player may do and owns, beyond balances.
#pragma once

class PlayerService {};
