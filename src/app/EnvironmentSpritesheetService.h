// The sprite sheets that belong to a land.
#pragma once

class SpritesheetPool;

class EnvironmentSpritesheetService {
public:
    explicit EnvironmentSpritesheetService(SpritesheetPool&) {}
};
