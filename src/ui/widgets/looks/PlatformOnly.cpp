#include "ui/widgets/looks/PlatformOnly.h"

#include "engine/template/Values.h"

template <>
inline constexpr const char* kWantsOf<PlatformOnlyMode> = "Active, Inactive or Destroy";
bool ParseValue(PlatformOnlyMode& value, std::string_view text) {
    return ParseWord(value, text, {"Active", "Inactive", "Destroy"});
}

UI_TEMPLATE(PlatformOnly, Mode, Platforms)

std::string_view PlatformOnly::RunningPlatform() {
#if defined(__ANDROID__)
    return "Android";
#elif defined(__APPLE__)
    return "IPhone";
#else
    return "Desktop";
#endif
}

void PlatformOnly::OnCreated() {
    if (Platforms.find(RunningPlatform()) == std::string::npos) return;
    if (Mode == PlatformOnlyMode::Destroy) {
        object->Destroy();
    } else {
        object->SetActive(Mode == PlatformOnlyMode::Active);
    }
}
