// Where tests and robots play, wherever the machine stands: they expect English, and who takes the player's time for
// the server's, in UTC, is found out.
#pragma once

#include <stdlib.h>
#include <time.h>

inline void GoToKathmandu() {
    setenv("LANG", "C.UTF-8", 1);
    unsetenv("LANGUAGE");
    unsetenv("LC_ALL");
    setenv("TZ", "NPT-5:45", 1);
    tzset();
}
