// What greets the player after a login: gifts, warnings, invitations. Each stands beside its feature, in a .cpp, and
// registers itself with its place among the others:
//
//     static void OfferRegatta(GlobalContext& context) {
//         context.dialogQueue->Invite(Invitation::Offer, ...);
//     }
//     GREETING(30, OfferRegatta)
//
// They are called when the main screen is there. What a greeting opens waits its turn in the queue, which only begins
// when all have been asked; one that fails is left out. Players who come back want to play: of all that only invites
// one opens (ui/DialogQueue.h).
#pragma once

class GlobalContext;

namespace Greetings {

using Greet = void (*)(GlobalContext&);
bool Register(int place, const char* name, Greet greet);  // at the start of the program
void GreetPlayer(GlobalContext& context);

}  // namespace Greetings

#define GREETING(Place, Function) \
    [[maybe_unused]] static const bool greeting##Function = Greetings::Register(Place, #Function, Function);
