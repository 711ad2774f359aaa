#include "devtools/example/CrewPopup.h"

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "net/Fetch.h"
#include "schema/currency_types.h"
#include "schema/request_types.h"
#include "schema/social_requests.h"
#include "ui/UIService.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CrewRow, portrait, nameText, starsText, inviteButton)
UI_CALLS(CrewRow, Invite)
UI_TEMPLATE(CrewPopup, states, crewRows)

using GetFriendSuggestionsCommand =
    GameServiceCommand<ReqGetFriendSuggestions, RespGetFriendSuggestions, GameRequestType::GetFriendSuggestions>;

void CrewRow::Init(const GlobalContext& context, const PlayerInfoTO& player) {
    context.uiService->SetSpriteImage("PlayerProfile", player.playerIcon, *portrait);
    nameText->SetText(player.playerName);
    const CurrencyAmount* stars = player.currencies.Find(CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars));
    starsText->SetText(CurrencyHelper::FormatCurrencyAmount(stars ? stars->amount : 0));
}
void CrewRow::Invite() {
    inviteButton->SetInteractable(false);  // a real screen would queue an audit here and mark the row
}

void CrewPopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    Load();
}

void CrewPopup::Load() {
    states->ShowWaiting();
    StartLastingRoutine(LoadCrew());  // goes on while the popup is hidden and ends with it, wherever it stands
}

Routine CrewPopup::LoadCrew() {
    const auto command = std::make_shared<GetFriendSuggestionsCommand>();
    const Shared<RespGetFriendSuggestions> response = co_await Fetch(*globalContext, command, 5);
    if (!response) {
        states->ShowFailed(Action::To<&CrewPopup::Load>(this));
        co_return;
    }
    const auto& players = std::as_const(response->players);
    states->ShowRows(static_cast<int>(players.size()));
    ShowEach(crewRows, players, [this](CrewRow& row, const PlayerInfoTO& player) { row.Init(*globalContext, player); });
}
