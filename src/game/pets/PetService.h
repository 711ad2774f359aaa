// The player's pets and what they can do.
#pragma once

class GlobalContext;

class PetService {
public:
    explicit PetService(GlobalContext&) {}
};
