// The player's name, picture and particulars.
#pragma once

class PlayerProfileService {};
