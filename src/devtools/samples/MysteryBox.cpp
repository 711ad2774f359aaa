#include "devtools/LookSamples.h"
#include "game/board/mysterybox/MiniGameService.h"
#include "game/board/mysterybox/MysteryBoxDialog.h"

LOOK_SAMPLE(MysteryBox, "UI/MysteryBox/MysteryBoxDialog", [](GlobalContext& context, const std::string&) {
    MiniGameTicketInfo ticket;
    ticket.amount = 1;
    ticket.ticketStatus = TicketStatus::InUse;
    ticket.position = 3;
    ticket.prizeId = "chest";
    context.miniGameService->Keep(ticket);
    MysteryBoxDialog::Resume(context, {});
})
