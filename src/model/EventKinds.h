// The classes that answer for the kinds of timed events, one for each kind. There are two such sets: `MetaGame` has the
// rules, and `MetaGameUI` what the player sees. A class registers itself, for events with its template:
//
//     MetaGame::Of(event)->GetAllRewards()
#pragma once

#include <cstdio>
#include <cstdlib>
#include <map>
#include <memory>
#include <string>

#include "schema/events.h"

template <class Side>
class EventKinds {
public:
    // Belongs to the template and must not outlive it. Events of a kind that this program does not know do nothing.
    static std::unique_ptr<const Side> Of(const MetaGameTemplate& event) {
        const auto kind = All().find(&event.GetClass());
        return kind == All().end() ? std::make_unique<const Side>() : kind->second(event);
    }

    template <class Kind>
    static bool Register() {
        const protobuf::ClassInfo& events = Kind::Template::Info;
        const Make make = [](const MetaGameTemplate& event) -> std::unique_ptr<const Side> {
            return std::make_unique<Kind>(static_cast<const typename Kind::Template&>(event));
        };
        if (All().emplace(&events, make).second) return true;
        std::fprintf(stderr, "two classes say what events of the kind %s do\n", std::string(events.name).c_str());
        std::abort();
    }

private:
    using Make = std::unique_ptr<const Side> (*)(const MetaGameTemplate& event);
    static auto& All() {
        static std::map<const protobuf::ClassInfo*, Make> all;
        return all;
    }
};
