#include "shop/Requirements.h"

#include <map>

#include "app/GlobalContext.h"
#include "schema/land_progress.h"

static auto& Tests() {
    static std::map<const protobuf::ClassInfo*, Requirements::Test> all;
    return all;
}
bool Requirements::Register(const protobuf::ClassInfo& type, Test test) {
    return Tests().emplace(&type, test).second;
}

bool Requirements::IsValid(const Requirement& requirement, GlobalContext& context, std::string_view templateId) {
    const auto test = Tests().find(&requirement.GetClass());
    return test != Tests().end() && test->second(requirement, context, templateId);
}
bool Requirements::IsValid(const protobuf::MessageList<Requirement>& all, GlobalContext& context,
                           std::string_view templateId) {
    return std::ranges::all_of(
        all, [&](const Requirement& requirement) { return IsValid(requirement, context, templateId); });
}

REQUIREMENT(OrRequirement) {
    return std::ranges::any_of(requirement.requirements,
                               [&](const Requirement& one) { return Requirements::IsValid(one, context, templateId); });
}
REQUIREMENT(NotRequirement) {
    return !requirement.requirement || !Requirements::IsValid(*requirement.requirement, context, templateId);
}
REQUIREMENT(PlayerLevelGateRequirement) {
    const Shared<PlayerTO>& player = context.player;
    return player && player->coreInfo && player->coreInfo->landProgress->landNumber >= requirement.level;
}
