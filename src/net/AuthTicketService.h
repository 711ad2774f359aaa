// The ticket that the login gave; every later request carries it.
#pragma once

class AuthTicketService {};
