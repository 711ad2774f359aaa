#include "ui/effects/RandomValues.h"

#include "engine/device/Random.h"
#include "engine/motion/Particles.h"

float RandomFloat::GetNewValue() {
    return lastUsedValue = Random::Float(minValue, maxValue, Random::Look);
}
bool ParseValue(RandomFloat& value, std::string_view text) {
    Range range;
    if (!ParseValue(range, text)) return false;
    value = {range.least, range.most};
    return true;
}

int RandomInt::GetNewValue() {
    return lastUsedValue = minValue + Random::Below(maxValue - minValue, Random::Look);
}
bool ParseValue(RandomInt& value, std::string_view text) {
    Range range;
    if (!ParseValue(range, text)) return false;
    value = {static_cast<int>(range.least), static_cast<int>(range.most)};
    return true;
}
