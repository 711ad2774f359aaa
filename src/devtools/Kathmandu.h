// Sets the language and time zone in which tests and robots play, whatever the machine has. They expect English, and
// code that takes the player's time for the server's, which is UTC, is found out.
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
