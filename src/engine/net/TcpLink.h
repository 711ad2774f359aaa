// A connection over the network, with a thread of its own. Private to NetworkClient.
#pragma once

#include "engine/net/NetworkClient.h"

std::unique_ptr<NetworkLink> MakeTcpLink(const NetworkConfig& config, const NetworkClient::Events& events);
