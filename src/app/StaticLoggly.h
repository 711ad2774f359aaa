// The remote log for those without the service context: a scene that holds one of these can report, in every build.
#pragma once

#include <string>

#include "engine/net/Http.h"
#include "engine/scene/Component.h"

class StaticLoggly : public Component {
    UI_COMPONENT(StaticLoggly, Component)
public:
    static void LogOnLoggly(const std::string& logType, const std::string& logString);
    static Http::Form FormOf(const std::string& logType, const std::string& logString);

    static Ref<StaticLoggly> instance;

protected:
    void OnCreated() override { instance = this; }
};
