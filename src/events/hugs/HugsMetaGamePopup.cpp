#include "events/hugs/HugsMetaGamePopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameMarkerProgressBar.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "social/FriendsMessagesTab.h"
#include "social/FriendsPopup.h"
#include "social/base/FriendsService.h"
#include "ui/MainDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/main/MainMenu.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(HugsFriendList)
UI_TEMPLATE(HugRequestsList, requestStates, messageParent)
UI_TEMPLATE(HugsMetaGamePopup, toggleButtonGroup, friendTab, requestsTab, notificationObject, sendHugsButton,
            selectAllButton, collectAllButton, addFriendsButton, instructionalHugText, endTimeText,
            instructionalHugTime, markerProgressBar, rewardCurrencyDisplays)
UI_CALLS(HugsMetaGamePopup, AddFriends)
UI_TEMPLATE(HugsInfoPopup)

// ---- Whom to hug

void HugsFriendList::Init(GlobalContext& context, const FriendMessageMetaGameTemplate& event) {
    InitDependencies(context);
    eventId = event.id;
    hugDelayTime = event.minMinutesBetweenResend * MinuteMS;
    maxHugsPerDay = event.maxInGameHugsPerDay;
    Refresh();
    ShowFriends();
}

void HugsFriendList::Refresh() {
    SetMaxSelectable(CalculateMaxSelectable());
    ClearSelection();
}

static const MetaGameProgress* ProgressOf(const GlobalContext& context, const std::string& eventId) {
    return context.Player().coreInfo->metaGameProgress.Find(eventId);
}

const AdditionalMetaProgressInfo* HugsFriendList::LatestHug(const std::string& playerId) const {
    const MetaGameProgress* progress = ProgressOf(*globalContext, eventId);
    const AdditionalMetaProgressInfo* hug = progress ? progress->additionalProgressInfo.Find(playerId) : nullptr;
    return hug && hug->longValue + hugDelayTime > globalContext->serverTime->NowMs() ? hug : nullptr;
}
bool HugsFriendList::IsSelectable(const std::string& playerId) const {
    return !LatestHug(playerId);
}

int HugsFriendList::CalculateMaxSelectable() const {
    const MetaGameProgress* progress = ProgressOf(*globalContext, eventId);
    int left = maxHugsPerDay;
    if (!progress) return left;
    for (const AdditionalMetaProgressInfo& hug : progress->additionalProgressInfo) {
        if (LatestHug(hug.id.str())) --left;
    }
    return std::max(left, 0);
}

int64_t HugsFriendList::GetNextHugTime() const {
    int64_t next = 0;
    for (const Shared<PlayerInfoTO>& player : Players()) {
        const AdditionalMetaProgressInfo* hug = LatestHug(player->playerId.str());
        if (hug && (next == 0 || hug->longValue + hugDelayTime < next)) next = hug->longValue + hugDelayTime;
    }
    return next;
}

// ---- Who has hugged

void HugRequestsList::Init(GlobalContext& context) {
    globalContext = &context;
    context.friendsService->onNewNotification.Add<&HugRequestsList::Refresh>(this);
    Refresh();
}

void HugRequestsList::Refresh() {
    requests = FriendMessages::Requests(*globalContext, FriendMessage::Hug);
    const int count = static_cast<int>(requests.size());
    messageParent->Show(count, Callback<Object&, int>::To<&HugRequestsList::FillRow>(this));
    requestStates->ShowRows(count);
    FriendMessages::MarkHugsAsSeen(*globalContext);
    onProgressRefresh();
}

void HugRequestsList::FillRow(Object& row, int index) {
    using Told = Callback<const FriendMessage&>;
    auto* view = row.Get<MessageView>();
    view->InitDependencies(*globalContext);
    view->OnAccepted.Set(Told::To<&HugRequestsList::AcceptHugInvite>(this));
    view->OnViewProfilePicturePressed.Set(Told::To<&HugRequestsList::ViewProfile>(this));
    view->Init(requests[index], false);
    view->HideCheckbox();
}

void HugRequestsList::AcceptHugInvite(const FriendMessage& hug) {
    std::ignore = FriendMessages::AcceptHug(*globalContext, hug.id);
    Refresh();
}
void HugRequestsList::CollectAll() {
    for (const FriendMessage& hug : std::vector(requests)) {
        std::ignore = FriendMessages::AcceptHug(*globalContext, hug.id);
    }
    Refresh();
}
void HugRequestsList::ViewProfile(const FriendMessage& hug) {
    globalContext->friendsService->ViewPlayerProfile(hug.from->playerId.str());
}

// ---- The popup

void HugsMetaGamePopup::Init(const FriendMessageMetaGameTemplate& newEvent) {
    event = newEvent.Clone();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    endTime = MetaGameService::GetEndTime(*globalContext->player, globalContext->Config(), *event, nowMs);
    endTimeText->Init(endTime, *globalContext);
    endTimeText->onTimeEnded.Add<&HugsMetaGamePopup::Close>(this);
    instructionalHugTime->SetEndTimeFormatText(Translate("Hugs_EndsIn"));
    instructionalHugTime->onTimeEnded.Add<&HugsFriendList::Refresh>(friendTab.get());

    markerProgressBar->onRewardSpriteIconClicked.Add<&HugsMetaGamePopup::RewardSpriteClicked>(this);
    RefreshProgressBar();

    sendHugsButton->SetAction<&HugsMetaGamePopup::SendHugInvitesToSelected>(this);
    selectAllButton->SetAction<&SelectableFriendList::SelectAllPossible>(friendTab.get());
    collectAllButton->SetAction<&HugRequestsList::CollectAll>(requestsTab.get());
    friendTab->currentlySelectedChanged.Add<&HugsMetaGamePopup::UpdateHugInstruction>(this);
    friendTab->onLoaded.Add<&HugsMetaGamePopup::ChangeTab>(this);
    friendTab->Init(*globalContext, *event);
    requestsTab->onProgressRefresh.Add<&HugsMetaGamePopup::OnHugAccepted>(this);
    requestsTab->Init(*globalContext);
    toggleButtonGroup->onMemberChanged.Add<&HugsMetaGamePopup::ChangeTab>(this);
    ChangeTab();
}

bool HugsMetaGamePopup::IsShowingRequests() const {
    return toggleButtonGroup->GetToggleButtonByIndex(1)->IsOn();
}

void HugsMetaGamePopup::ChangeTab() {
    const bool isCollecting = IsShowingRequests();
    const bool hasFriends = globalContext->friendsService->totalNumFriends() > 0;
    sendHugsButton->object->SetActive(!isCollecting && hasFriends);
    selectAllButton->object->SetActive(!isCollecting && hasFriends);
    addFriendsButton->SetActive(!isCollecting && !hasFriends);
    collectAllButton->object->SetActive(isCollecting);
    UpdateHugInstruction();
}
void HugsMetaGamePopup::AddFriends() {
    auto* popup = globalContext->rootUI->OpenAbove<FriendsPopup>();
    if (popup) popup->AddCloseAction(Action::To<&FriendListBase::ShowFriends>(friendTab.get()));
}

// How many the player can still hug, also new friends, or when that goes on, if the event lasts until then.
void HugsMetaGamePopup::UpdateHugInstruction() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const int left = friendTab->CalculateMaxSelectable();
    const int64_t next = friendTab->GetNextHugTime();
    const auto& friends = friendTab->Players();
    const bool canHug = left > 0 && std::ranges::any_of(friends, [this](const Shared<PlayerInfoTO>& player) {
                            return friendTab->CanBeHugged(player->playerId.str());
                        });
    const bool isWaiting = !IsShowingRequests() && !canHug && next > 0 && next < endTime;
    instructionalHugText->object->SetActive(!isWaiting);
    instructionalHugTime->object->SetActive(isWaiting);
    if (isWaiting) instructionalHugTime->Init(next, *globalContext);
    const char* requestsInfo = FriendMessages::CanAcceptHugs(*globalContext) ? "Hugs_RequestsInfo" : "Gifts_RestWaits";
    instructionalHugText->SetText(IsShowingRequests() ? texts.GetTranslation(requestsInfo)
                                  : left == 0         ? texts.GetTranslation("Hugs_Over")
                                                      : texts.GetFormattedTranslation("Hugs_InstructionalText", left));
    toggleButtonGroup->SetToggleAllLabels(0, Translate("FriendsDialog_Friends") + " " + std::to_string(left) + "/" +
                                                 std::to_string(event->maxInGameHugsPerDay));
    sendHugsButton->SetInteractable(friendTab->NumSelected() > 0);
    selectAllButton->SetInteractable(canHug);
    collectAllButton->SetInteractable(FriendMessages::NumHugsToAccept(*globalContext) > 0);
}

void HugsMetaGamePopup::SendHugInvitesToSelected() {
    globalContext->friendsService->SendMetaGameTokenInvites(*globalContext->player, friendTab->GetSelectedPlayerIds(),
                                                            false, *event);
    friendTab->Refresh();
}
void HugsMetaGamePopup::OnHugAccepted() {
    notificationObject->SetCount(FriendMessages::NumHugsToAccept(*globalContext));
    RefreshProgressBar();
    UpdateHugInstruction();
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) main->mainMenu().RefreshNotifications();
}

// ---- Prizes

int HugsMetaGamePopup::NumHugs() const {
    const MetaGameProgress* progress = ProgressOf(*globalContext, event->id.str());
    return progress ? std::max<int>(progress->lastClaimedLevel, 0) : 0;
}
void HugsMetaGamePopup::OnFrame(float) {
    if (event && NumHugs() != shownHugs) requestsTab->Refresh();  // friends have hugged back
}

void HugsMetaGamePopup::RefreshProgressBar() {
    const int hugs = shownHugs = NumHugs();
    std::vector<int> required;
    int reached = 0, before = 0;
    float towardsNext = 0;
    for (const RewardInfo& prize : event->rewardInfo) {
        required.push_back(prize.requiredAmount);
        const int amount = prize.requiredAmount;
        if (hugs >= amount) {
            ++reached;
        } else if (static_cast<size_t>(reached) + 1 == required.size() && amount > before) {
            towardsNext = static_cast<float>(hugs - before) / static_cast<float>(amount - before);
        }
        before = amount;
    }
    if (markerProgressBar->IsInitialized()) {
        markerProgressBar->SetProgress(reached, towardsNext);
    } else {
        markerProgressBar->Init(required, reached, towardsNext, true);
    }
}

void HugsMetaGamePopup::RewardSpriteClicked(int rewardIndex, Vec2) {
    const auto rewards = globalContext->Config().GetRewardKeyCurrencyAmounts(event->rewardInfo[rewardIndex].rewardKeys,
                                                                             globalContext->LandNumber());
    ShowCurrencies(*globalContext, rewardCurrencyDisplays, rewards,
                   {.iconPrefix = "reward_", .showSingleAmount = true, .showAnimation = true});
}
