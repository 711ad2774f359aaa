// What the developers' console does to a device, and nobody else.
#pragma once

namespace Preferences {
void DeleteAll();
}

// The fingers on the screen, whatever element they touch.
namespace Fingers {
int Down();
void LetGo();  // their presses end without a click
}  // namespace Fingers
