// Writes steps for a play: what each tap has changed on the screen, so that the play looks at it from then on.
#pragma once

#include <functional>
#include <string>

class GameRun;

// To be called before each tap, with its field.
std::function<void(const std::string& field)> TellChanges(GameRun& run);
