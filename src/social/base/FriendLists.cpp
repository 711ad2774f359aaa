#include "social/base/FriendLists.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "social/base/FriendsService.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(FriendListView, facebookDisplay, listViewButton, inviteButton, starCount, lastSeenTimeText,
            facebookIndicator)
UI_TEMPLATE(SelectableFriendView, viewButton, MessageCheckBox, ToggleCanvasGroup, indicatorObject)
UI_TEMPLATE(FriendListBase, friendStates, friendViewParent, noMatch, onlyInGame)
UI_TEMPLATE(SelectableFriendList)

// ---- A row

void FriendListView::Init(const Shared<PlayerInfoTO>& player, bool showAddButton) {
    playerId = player->playerId;
    const auto entry = globalContext->playerCache->GetPlayerData(player, false);
    facebookDisplay->InitDependencies(*globalContext);
    facebookDisplay->Init(*entry->playerLandInfo,
                          {.onClicked = Callback<const std::string&>::To<&FriendListView::OnViewClick>(this)});
    if (Text* stars = starCount.get()) {
        stars->SetText(CurrencyHelper::FormatCurrencyAmount(AmountOf(player->currencies, CurrencyType::Stars)));
    }
    if (Object* mark = facebookIndicator.get()) mark->SetActive(globalContext->playerCache->IsFacebookFriend(playerId));
    SetLastSeenTime(player->lastActiveTime);
    PostInit(showAddButton);
}

void FriendListView::PostInit(bool showAddButton) {
    if (CustomButton* row = listViewButton.get()) row->SetAction<&FriendListView::OnViewClick>(this);
    CustomButton* add = inviteButton.get();
    if (!add) return;
    add->object->SetActive(showAddButton);
    add->SetAction<&FriendListView::OnButtonClick>(this);
    globalContext->friendsService->ShowAddButton(*add, playerId);
}

void FriendListView::SetLastSeenTime(int64_t timeMs) {
    Text* seen = lastSeenTimeText.get();
    if (!seen) return;
    seen->object->SetActive(timeMs != 0);
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string ago = TimeFormatHelper::TimeAgo(timeMs, *globalContext->serverTime, texts, 2);
    seen->SetText(texts.GetFormattedTranslation("Friends_LastOnlineFormat", ago));
}

void FriendListView::OnButtonClick() {
    if (globalContext->friendsService->CanSendFriendRequest(playerId)) OnInvitePressed(playerId);
    PostInit(true);  // they may have been asked elsewhere
}

void SelectableFriendView::PostInit(bool showAddButton) {
    FriendListView::PostInit(showAddButton);
    viewButton->SetAction<&SelectableFriendView::OnRowClicked>(this);
    MessageCheckBox->onValueChanged.Set(Callback<bool>::To<&SelectableFriendView::OnChecked>(this));
}
void SelectableFriendView::OnRowClicked() {
    if (!MessageCheckBox->IsInteractable()) return OnViewPressed(GetPlayerId());
    MessageCheckBox->Set(!MessageCheckBox->IsOn());
}
void SelectableFriendView::ShowChecked(bool isChecked) {
    MessageCheckBox->Set(isChecked, false);
}
void SelectableFriendView::SetSelectable(bool isSelectable) {
    MessageCheckBox->SetInteractable(isSelectable);
    MessageCheckBox->object->SetActive(isSelectable || !indicatorObject);
    if (Object* remark = indicatorObject.get()) remark->SetActive(!isSelectable);
    if (Group* look = ToggleCanvasGroup.get()) look->alpha = isSelectable ? 1 : 0.5f;
}

// ---- All of them

void FriendListBase::ShowFriends() {
    if (all.empty()) friendStates->ShowWaiting();  // those who are there stay in view
    using Found = FriendsService::FoundProfiles;
    const Action failed(this, [this] {
        if (all.empty()) friendStates->ShowFailed(Action::To<&FriendListBase::ShowFriends>(this));
    });
    const Found found = Found::To<&FriendListBase::OnFriendsFound>(this);
    FriendsService& friends = *globalContext->friendsService;
    if (onlyInGame) {
        friends.GetInGameFriendProfiles(found, failed);
    } else {
        friends.GetAllFriendPlayerProfiles(found, failed);
    }
}

void FriendListBase::OnFriendsFound(const std::vector<Shared<PlayerTO>>& friends) {
    std::vector<Shared<PlayerInfoTO>> players;
    for (const Shared<PlayerTO>& player : friends) players.push_back(PlayerService::CreatePlayerInfo(*player));
    ShowPlayers(std::move(players));
    OnFriendsLoaded();
}

void FriendListBase::ShowPlayers(std::vector<Shared<PlayerInfoTO>> players) {
    all = std::move(players);
    ShowFiltered();
}
void FriendListBase::ApplyFilter(const std::string& filterString) {
    filter = filterString;
    ShowFiltered();
    friendViewParent->ScrollToRow(0);
}
void FriendListBase::ShowFiltered() {
    shown.clear();
    for (const Shared<PlayerInfoTO>& player : all) {
        const std::string name = GetPlayerName(*globalContext->localisation, *player);
        if (name.find(filter) != std::string::npos) shown.push_back(player);
    }
    friendStates->ShowRows(static_cast<int>(all.size()));
    if (Object* remark = noMatch.get()) remark->SetActive(shown.empty() && !all.empty());
    friendViewParent->Show(static_cast<int>(shown.size()), Callback<Object&, int>::To<&FriendListBase::FillRow>(this));
}
void FriendListBase::RefreshRows() {
    friendViewParent->Refresh();
}

void FriendListBase::FillRow(Object& row, int index) {
    const Shared<PlayerInfoTO> player = shown[index];
    auto& view = *row.Get<FriendListView>();
    view.InitDependencies(*globalContext);
    view.Init(player, false);
    view.OnViewPressed.Set(Callback<const std::string&>::To<&FriendListBase::DoFriendProfileView>(this));
    PostFriendViewCreation(view, *player);
}

void FriendListBase::DoFriendProfileView(const std::string& playerId) {
    globalContext->friendsService->ViewPlayerProfile(playerId);
}

void FriendListBase::ShowFriendCount(const GlobalContext& context, Text& text, const StyleRef& whenFull) {
    const int count = context.friendsService->totalNumFriends(), most = context.friendsService->GetMaxFriends();
    text.SetText(std::to_string(count) + "/" + std::to_string(most));
    text.SetMaterial(count < most ? StyleRef() : whenFull);
}

// ---- Some of them

// Friends' profiles open above the list, and there the player may part with them.
void SelectableFriendList::InitDependencies(GlobalContext& context) {
    FriendListBase::InitDependencies(context);
    context.friendsService->onFriendRemoved.Add<&SelectableFriendList::ShowFriends>(this);
}
std::vector<std::string> SelectableFriendList::GetSelectedPlayerIds() const {
    std::vector<std::string> ids;
    for (const Shared<PlayerInfoTO>& player : Players()) {
        if (selected.contains(player->playerId.str())) ids.emplace_back(player->playerId);
    }
    return ids;
}
void SelectableFriendList::SelectPlayerId(const std::string& playerId) {
    if (NumSelected() >= maxSelectable || !IsSelectable(playerId) || !selected.insert(playerId).second) return;
    RefreshRows();
    currentlySelectedChanged(NumSelected());
}
void SelectableFriendList::SelectAllPossible() {
    for (const Shared<PlayerInfoTO>& player : Players()) {
        const std::string id = player->playerId.str();
        if (NumSelected() < maxSelectable && IsSelectable(id)) selected.insert(id);
    }
    RefreshRows();
    currentlySelectedChanged(NumSelected());
}
void SelectableFriendList::ClearSelection() {
    selected.clear();
    RefreshRows();
    currentlySelectedChanged(0);
}

// Chosen players who are no friends are dropped: they would count towards the most that can be chosen.
void SelectableFriendList::OnFriendsLoaded() {
    const std::vector<std::string> there = GetSelectedPlayerIds();
    if (there.size() == selected.size()) return;
    selected = {there.begin(), there.end()};
    currentlySelectedChanged(NumSelected());
}

void SelectableFriendList::PostFriendViewCreation(FriendListView& view, const PlayerInfoTO& player) {
    auto& row = dynamic_cast<SelectableFriendView&>(view);
    const std::string id = player.playerId.str();
    row.SetSelectable(IsSelectable(id));
    row.ShowChecked(selected.contains(id));
    row.onCheckboxValueChange.Set(
        Callback<SelectableFriendView*, bool>::To<&SelectableFriendList::OnCheckBoxChange>(this));
}

void SelectableFriendList::OnCheckBoxChange(SelectableFriendView* view, bool isOn) {
    const std::string id = view->GetPlayerId();
    // If only one can be chosen, another choice takes its place.
    const bool isOther = isOn && maxSelectable == 1 && !selected.empty();
    if (isOther) selected.clear();
    if (!isOn) {
        selected.erase(id);
    } else if (NumSelected() < maxSelectable) {
        selected.insert(id);
    } else {
        return view->ShowChecked(false);
    }
    if (isOther) RefreshRows();
    currentlySelectedChanged(NumSelected());
}
