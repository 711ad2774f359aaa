#include "offline/Draws.h"

std::string NewGuid() {
    constexpr const char* kForm = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    std::string guid = kForm;
    for (char& digit : guid) {
        if (digit == 'x') digit = "0123456789abcdef"[Random::Below(16)];
    }
    return guid;
}
