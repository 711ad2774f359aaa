// Shows, hides or removes its element on some platforms: `PlatformOnly Mode=Inactive Platforms=Desktop,Android`.
#pragma once

#include "engine/template/Fields.h"

enum class PlatformOnlyMode { Active, Inactive, Destroy };
bool ParseValue(PlatformOnlyMode& value, std::string_view text);

class PlatformOnly : public Component {
    UI_COMPONENT(PlatformOnly, Component)
public:
    static std::string_view RunningPlatform();  // Android, IPhone or Desktop

protected:
    void OnCreated() override;

private:
    PlatformOnlyMode Mode = PlatformOnlyMode::Active;
    std::string Platforms;
};
