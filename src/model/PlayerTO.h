// The player's whole state as the server keeps it. One record lives in the service context from the login on.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/player.h"
#include "schema/forward/profiles.h"

namespace tallowbay::gamemodel {

class PlayerTO : public protobuf::Message {
public:
    // Takes over the parts that a copy from the server has: the same objects, not copies of them.
    void SetNonNullPlayerElements(PlayerTO& copy);
    Shared<PlayerInfoTO> ToPlayerInfoTO() const;  // as other players see this one

#include "schema/PlayerTO.fields.inc"
};

}  // namespace tallowbay::gamemodel
