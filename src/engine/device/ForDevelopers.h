// What the developers' console does to a device, and nobody else.
#pragma once

namespace Preferences {
void DeleteAll();
}

namespace Fingers {
int Down();  // whatever element they touch
}
