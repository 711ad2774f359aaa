// The ticket that the login gave; every later request carries it.
#pragma once

#include <cstdint>
#include <string>

class AuthTicketService {
public:
    bool Authorised() const { return !ticket.empty(); }

    std::string ticket;
    int64_t expiryTime = 0;
    std::string deviceId, userId;
};
