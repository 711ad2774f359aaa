// Conditions on the player that configured things carry, such as shop bundles. The configuration says only which; what
// a condition of a class asks stands in a .cpp of the feature that it is about:
//
//     REQUIREMENT(PlayerLevelGateRequirement) {  // `requirement`, `context`, and `templateId` of what carries it
//         return context.LandNumber() >= requirement.level;
//     }
#pragma once

#include <string_view>

#include "schema/requirements.h"

class GlobalContext;

namespace Requirements {

// One that this program does not know never holds.
bool IsValid(const Requirement& requirement, GlobalContext& context, std::string_view templateId);
bool IsValid(const protobuf::MessageList<Requirement>& all, GlobalContext& context, std::string_view templateId);

using Test = bool (*)(const Requirement& requirement, GlobalContext& context, std::string_view templateId);
bool Register(const protobuf::ClassInfo& type, Test test);

}  // namespace Requirements

#define REQUIREMENT(Class)                                                                                     \
    static bool Holds(const Class& requirement, GlobalContext& context, std::string_view templateId);          \
    [[maybe_unused]] static const bool tests##Class = Requirements::Register(                                  \
        Class::Info, [](const Requirement& requirement, GlobalContext& context, std::string_view templateId) { \
            return Holds(static_cast<const Class&>(requirement), context, templateId);                         \
        });                                                                                                    \
    static bool Holds([[maybe_unused]] const Class& requirement, [[maybe_unused]] GlobalContext& context,      \
                      [[maybe_unused]] std::string_view templateId)
