#include "tribes/FindTribeScreen.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "net/Fetch.h"
#include "schema/model_types.h"
#include "schema/tribe_requests.h"
#include "tribes/CreateTribePopup.h"
#include "tribes/TribeInfoPopup.h"
#include "tribes/base/TribeActions.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/InputFieldController.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(TribeListElement, tribeInfoDisplay, joinButton, appliedText, starRequirementText)
UI_CALLS(TribeListElement, ShowInfo)
UI_TEMPLATE(FindTribeScreen, searchInput, states, tribeElements)
UI_CALLS(FindTribeScreen, SearchTribes, OpenCreateTribePopup, RefreshCachedTribes)

// ---- A tribe

void TribeListElement::Init(GlobalContext& context, const Shared<TribeTO>& tribe, Action whenMembershipChanged) {
    globalContext = &context;
    tribeTO = tribe;
    onTribeMembershipChanged = std::move(whenMembershipChanged);
    const TribeBasicInfo& info = *std::as_const(tribeTO)->tribeBasicInfo;
    tribeInfoDisplay->InitDependencies(context);
    tribeInfoDisplay->Init(info);
    starRequirementText->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(info.minStarToJoin));
    joinButton->SetAction<&TribeListElement::OnJoinTribeClicked>(this);
    RefreshButtons();
}

void TribeListElement::RefreshButtons() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const TribeVisibilityType visibility = std::as_const(tribeTO)->tribeBasicInfo->tribeVisibilityType;
    const bool isOnRequest = visibility == TribeVisibilityType::Approve;
    const bool hasApplied = isOnRequest && tribeTO->HasPlayerAppliedToJoinTribe(globalContext->player->playerId);
    joinButton->object->SetActive(visibility != TribeVisibilityType::Closed && !hasApplied);
    joinButton->SetLabelText(texts.GetTranslation(isOnRequest ? "Tribe_Apply" : "Tribe_Join"));
    appliedText->object->SetActive(hasApplied);
}

void TribeListElement::OnJoinTribeClicked() {
    if (std::as_const(tribeTO)->tribeBasicInfo->tribeVisibilityType == TribeVisibilityType::Approve) {
        if (TribeActions::ApplyToJoinTribe(*globalContext, *tribeTO)) RefreshButtons();
        return;
    }
    const auto joined = [changed = onTribeMembershipChanged](bool isJoined) {
        if (isJoined) changed();
    };
    TribeActions::JoinTribe(*globalContext, *tribeTO, {globalContext.get(), joined});
}
void TribeListElement::ShowInfo() {
    globalContext->rootUI->Open<TribeInfoPopup>(tribeTO, onTribeMembershipChanged);
}

// ---- All of them

void FindTribeScreen::Init(GlobalContext& context, Action whenMembershipChanged) {
    globalContext = &context;
    onTribeMembershipModified = std::move(whenMembershipChanged);
    searchInput->Input().onChanged.Add<&FindTribeScreen::OnSearchTextChanged>(this);
    searchInput->Input().onEntered.Add({this, [this](const std::string&) { SearchTribes(); }});
}

void FindTribeScreen::ShowTribes() {
    if (!lastSearch.empty()) return tribeElements->Refresh();
    std::vector<Shared<TribeTO>> known;
    bool isAnyNew = false;
    for (TribeTO& tribe : globalContext->player->tribeInfos) {
        known.emplace_back(&tribe);
        isAnyNew |= !tribe.HasPlayerAppliedToJoinTribe(globalContext->player->playerId);
    }
    if (isAnyNew) {
        Show(std::move(known));
    } else {
        RefreshCachedTribes();
    }
}
void FindTribeScreen::RefreshCachedTribes() {
    searchInput->Input().SetTextSilently("");
    searchInput->OnTextChanged("");
    AskAgain("");
}

void FindTribeScreen::SearchTribes() {
    const std::string name = searchInput->Input().GetTrimmedText();
    if (name.empty() && lastSearch.empty()) return searchInput->Input().Focus();
    if (name != lastSearch) AskAgain(name);
}
void FindTribeScreen::OnSearchTextChanged(const std::string& text) {
    if (!text.empty() || lastSearch.empty()) return;
    lastSearch.clear();
    ShowTribes();
    tribeElements->ScrollToRow(0);
}

void FindTribeScreen::AskAgain(std::string name) {
    asking.Stop();  // only the answer to the latest search counts
    lastSearch = name;
    states->ShowWaiting();
    asking = StartLastingRoutine(Ask(std::move(name)));
}
Routine FindTribeScreen::Ask(std::string name) {
    constexpr double kPatienceSeconds = 20;
    const auto command = std::make_shared<GetOrSearchTribesCommand>();
    if (name.empty()) command->request.tribeId = "";  // an empty id asks for suggestions; a search sends no id
    command->request.tribeName = name;
    const Shared<RespGetOrSearchTribes> response = co_await Fetch(*globalContext, command, kPatienceSeconds);
    if (PlayerHelper::IsPlayerInTribe(*globalContext->Player().coreInfo, globalContext->Config())) {
        lastSearch.clear();  // the page shows the player's own tribe instead
        co_return;
    }
    if (!response) {
        lastSearch.clear();
        states->ShowFailed({this, [this, name] { AskAgain(name); }});
        co_return;
    }
    auto& known = globalContext->player->tribeInfos;
    const protobuf::Str& playerId = globalContext->player->playerId;
    std::vector<Shared<TribeTO>> found;
    for (size_t i = 0; i < response->tribeInfos.size(); ++i) {
        const Shared<TribeTO> mine = known.Get(response->tribeInfos[i].tribeId);
        const bool hasApplied = mine && mine->HasPlayerAppliedToJoinTribe(playerId);
        found.push_back(hasApplied ? mine : response->tribeInfos.At(i));
    }
    if (name.empty()) {                       // suggestions stay in the record until the next ones come
        for (const TribeTO& tribe : known) {  // tribes that have yet to answer the player stay, too
            if (!tribe.HasPlayerAppliedToJoinTribe(playerId)) known.Erase(tribe.tribeId);
        }
        for (const Shared<TribeTO>& tribe : found) {
            if (!known.Contains(tribe->tribeId)) known.Put(tribe->tribeId, tribe);
        }
        found.clear();
        for (TribeTO& tribe : known) found.emplace_back(&tribe);
    }
    Show(std::move(found));
    tribeElements->ScrollToRow(0);
}

void FindTribeScreen::Show(std::vector<Shared<TribeTO>> tribes) {
    tribeCache = std::move(tribes);
    states->ShowRows(static_cast<int>(tribeCache.size()));
    tribeElements->Show(static_cast<int>(tribeCache.size()),
                        Callback<Object&, int>::To<&FindTribeScreen::FillRow>(this));
}
void FindTribeScreen::FillRow(Object& row, int index) {
    row.Get<TribeListElement>()->Init(*globalContext, tribeCache[index], onTribeMembershipModified);
}

void FindTribeScreen::OpenCreateTribePopup() {
    globalContext->rootUI->Open<CreateTribePopup>(onTribeMembershipModified);
}
