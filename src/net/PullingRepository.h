// What the next request asks the server for beside its own subject.
#pragma once

#include "schema/headers.h"

class PullingRepository {
public:
    PullingRepository() { SetPlayerNotification(true); }
    void SetPlayerNotification(bool shouldPull) { pullingFlags->pullPlayerNotification = shouldPull; }
    Shared<PullingFlags> GetCopy() const { return pullingFlags->Clone(); }

private:
    Shared<PullingFlags> pullingFlags = protobuf::Make<PullingFlags>();
};
