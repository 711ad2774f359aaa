// How long requests wait and how often they are sent again.
#pragma once

struct GameRpcServiceConfig {};
