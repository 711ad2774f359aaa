// What the developers' console does to a device, and nobody else.
#pragma once

namespace Preferences {
void DeleteAll();
}

// Apart from any element of the screen.
namespace Fingers {
int Down();
void LetGo();  // their presses end without a click
}  // namespace Fingers
