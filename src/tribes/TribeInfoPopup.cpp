#include "tribes/TribeInfoPopup.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "model/TribeHelper.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/tribe_audits.h"
#include "schema/tribes.h"
#include "social/base/LeaderboardService.h"
#include "tribes/CreateTribePopup.h"
#include "tribes/TribeInviteFriendsPopup.h"
#include "tribes/TribeMembers.h"
#include "tribes/base/TribeActions.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(TribeInfoPopup, tribeInfoDisplay, leaderboardPositionText, tribeSloganText, tribeVisibilityText,
            tribeStarRequirementText, appliedText, recruitButton, joinButton, leaveButton, editTribeButton,
            memberApplicationButton, applicationCount, sortingMethods, tribeMembers)
UI_CALLS(TribeInfoPopup, OpenTribeMemberLeaderboard)
UI_TEMPLATE(TribeJoinRequestElement, playerDisplay, acceptButton, rejectButton)
UI_TEMPLATE(TribeMemberApprovalPopup, requestTemplate, tribeJoinRequestParent, requests)

namespace {
enum Sorting { Day, Week, Total };
}

void TribeInfoPopup::Init(Shared<TribeTO> tribe, Action whenMembershipChanged) {
    tribeTO = std::move(tribe);
    onTribeMembershipChanged = std::move(whenMembershipChanged);
    tribeInfoDisplay->InitDependencies(*globalContext);
    joinButton->SetAction<&TribeInfoPopup::OnJoinTribeClicked>(this);
    leaveButton->SetAction<&TribeInfoPopup::OnLeaveTribeClicked>(this);
    editTribeButton->SetAction<&TribeInfoPopup::OnEditTribeClicked>(this);
    recruitButton->SetAction<&TribeInfoPopup::OnRecruitClicked>(this);
    memberApplicationButton->SetAction<&TribeInfoPopup::OnApproveMembersClicked>(this);
    sortingMethods->onMemberChanged.Add<&TribeInfoPopup::ShowTribeMembers>(this);
    ShowTribe();
    RefreshButtons();
    ShowTribeMembers(Day);

    LeaderboardService& service = *globalContext->leaderboardService;
    service.AddListener(LeaderboardType::TribeStar, LeaderboardUpdateEvent::To<&TribeInfoPopup::ShowRank>(this));
    ShowRank(service.GetLeaderboardTO(LeaderboardType::TribeStar), 0,
             service.GetTribePosition(LeaderboardType::TribeStar));
    service.RefreshLeaderboard(LeaderboardType::TribeStar);
}

void TribeInfoPopup::ShowTribe() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const TribeBasicInfo& info = *std::as_const(tribeTO)->tribeBasicInfo;
    tribeInfoDisplay->Init(*TribeHelper::HeadNow(*tribeTO, *globalContext->player));
    tribeSloganText->SetText(info.tribeSlogan);
    tribeStarRequirementText->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(info.minStarToJoin));
    tribeVisibilityText->SetText(texts.GetTranslation(LocalisationRepository::GetEnum(info.tribeVisibilityType)));
}

void TribeInfoPopup::ShowRank(const Shared<LeaderBoardTO>& board, int, int tribePosition) {
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    std::string rank = "?";
    if (core.playerTribeInfo->tribeId == tribeTO->tribeId && tribePosition > 0) {
        rank = std::to_string(tribePosition);
    } else if (board) {
        size_t place = 0;
        while (place < board->tribes.size() && board->tribes[place].tribeId != tribeTO->tribeId) ++place;
        rank = place < board->tribes.size() ? std::to_string(place + 1) : std::to_string(place) + "+";
    }
    leaderboardPositionText->SetText(Translate("Tribe_RankFormat", rank));
}

// ---- What the player can do

void TribeInfoPopup::RefreshButtons() {
    const PlayerTO& player = *globalContext->player;
    const protobuf::Str& playerId = player.playerId;
    const TribeTO& tribe = *std::as_const(tribeTO);
    const TribeVisibilityType visibility = tribe.tribeBasicInfo->tribeVisibilityType;
    const bool isInTribe = PlayerHelper::IsPlayerInTribe(*player.coreInfo, globalContext->Config());
    const bool isMember = isInTribe && player.coreInfo->playerTribeInfo->tribeId == tribe.tribeId;
    const bool isOfficer = isMember && (tribe.IsPlayerLeader(playerId) || tribe.IsPlayerManager(playerId));
    const bool hasApplied = tribe.HasPlayerAppliedToJoinTribe(playerId);
    recruitButton->object->SetActive(isMember);
    leaveButton->object->SetActive(isMember);
    editTribeButton->object->SetActive(isOfficer);
    memberApplicationButton->object->SetActive(isOfficer);
    memberApplicationButton->SetInteractable(tribe.HasAnyPendingApplications(playerId));
    int pending = 0;
    for (const TribeMemberTO& application : tribe.tribeApplications) pending += !application.accepted;
    applicationCount->SetCount(pending);
    joinButton->object->SetActive(!isInTribe && !hasApplied && visibility != TribeVisibilityType::Closed);
    joinButton->SetLabelText(Translate(visibility == TribeVisibilityType::Approve ? "Tribe_Apply" : "Tribe_Join"));
    appliedText->object->SetActive(!isInTribe && hasApplied);
}

void TribeInfoPopup::OnJoinTribeClicked() {
    const TribeVisibilityType visibility = std::as_const(tribeTO)->tribeBasicInfo->tribeVisibilityType;
    if (visibility == TribeVisibilityType::Approve && TribeActions::ApplyToJoinTribe(*globalContext, *tribeTO)) {
        UpdateTribeMembership();
    }
    if (visibility != TribeVisibilityType::Open) return;
    const Ref<TribeInfoPopup> popup = this;  // another one may take its place before the answer
    const auto joined = [popup, changed = onTribeMembershipChanged](bool isJoined) {
        if (!isJoined) return;
        if (popup) {
            popup->UpdateTribeMembership();
        } else {
            changed();
        }
    };
    TribeActions::JoinTribe(*globalContext, *tribeTO, {globalContext.get(), joined});
}

void TribeInfoPopup::Refresh() {
    if (const Shared<TribeTO> known = globalContext->player->tribeInfos.Get(tribeTO->tribeId)) tribeTO = known;
    ShowTribe();
    RefreshButtons();
    ShowTribeMembers(memberSortingMethod);
}
void TribeInfoPopup::UpdateTribeMembership() {
    Refresh();
    onTribeMembershipChanged();
}

void TribeInfoPopup::OnApproveMembersClicked() {
    globalContext->rootUI->OpenAbove<TribeMemberApprovalPopup>(
        tribeTO, Action::To<&TribeInfoPopup::UpdateTribeMembership>(this));
}
void TribeInfoPopup::OpenTribeMemberLeaderboard() {
    globalContext->rootUI->OpenAbove<TribeMemberLeaderBoardPopup>(tribeTO);
}
void TribeInfoPopup::OnRecruitClicked() {
    if (!TribeActions::HasRoom(*globalContext, *tribeTO)) return;
    globalContext->rootUI->OpenAbove<TribeInviteFriendsPopup>();
}
void TribeInfoPopup::OnEditTribeClicked() {
    globalContext->rootUI->OpenAbove<CreateTribePopup>(tribeTO,
                                                       Action::To<&TribeInfoPopup::UpdateTribeMembership>(this));
}

void TribeInfoPopup::OnLeaveTribeClicked() {
    RootUI& rootUI = *globalContext->rootUI;
    if (!TribeActions::CanLeaveTribe(*globalContext, *tribeTO)) {
        return rootUI.Say(Translate("Tribe_LeaveConfirmation_CannotLeave"));
    }
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string question = texts.GetFormattedTranslation("Tribe_LeaveConfirmation_Query",
                                                               std::as_const(tribeTO)->tribeBasicInfo->tribeName);
    const bool isLast = std::as_const(tribeTO)->tribeMembers.size() == 1;
    const std::string hint = texts.GetFormattedTranslation(
        isLast ? "Tribe_LeaveConfirmation_Last" : "Tribe_LeaveConfirmation_QuerySecondary",
        globalContext->Config().root->tribeConfig->maxJoinTimesPerDay);
    rootUI.OpenAbove<SpecialConfirmationPopup>(question, hint, Translate("Tribe_Leave"), Translate("Standard_NotNow"),
                                               Translate("Tribe_Leave"), Action(),
                                               Action::To<&TribeInfoPopup::Leave>(this));
}
// The player first takes the open gifts of the wish tree, which all members have earned together.
void TribeInfoPopup::Leave() {
    // Somebody may have joined since, and a leader cannot leave them.
    if (!TribeActions::CanLeaveTribe(*globalContext, *tribeTO)) return OnLeaveTribeClicked();
    const ClaimedWishes gifts = WishTreeActions::ClaimAll(*globalContext);
    if (!TribeActions::LeaveTribe(*globalContext)) return;
    onTribeMembershipChanged();
    Close();
    if (gifts.currencies.empty() && gifts.chestIds.empty()) return;
    ShowRewards(*globalContext, {.currencies = gifts.currencies, .gachaIds = gifts.chestIds});
}

// ---- Who is in it

int64_t TribeInfoPopup::PointsOf(const TribeMemberTO& member) const {
    if (memberSortingMethod == Total) return member.xpTotal;
    return memberSortingMethod == Week ? member.xpWeek : member.xpToday;
}
void TribeInfoPopup::ShowTribeMembers(int sorting) {
    if (sorting < 0) return;
    memberSortingMethod = sorting;
    tribeMemberList.clear();
    for (const TribeMemberTO& member : std::as_const(tribeTO)->tribeMembers) tribeMemberList.push_back(member.Clone());
    std::ranges::stable_sort(tribeMemberList, std::greater(),
                             [this](const Shared<TribeMemberTO>& member) { return PointsOf(*member); });
    tribeMembers->Show(static_cast<int>(tribeMemberList.size()),
                       Callback<Object&, int>::To<&TribeInfoPopup::FillRow>(this));
}
void TribeInfoPopup::FillRow(Object& row, int index) {
    const Shared<TribeMemberTO> member = tribeMemberList[index];
    auto& element = *row.Get<TribeMemberElement>();
    element.InitDependencies(*globalContext);
    element.Setup(index + 1, *tribeTO, *member, PointsOf(*member),
                  {this, [this, member] {
                       globalContext->rootUI->OpenAbove<TribeUserContributionPopup>(
                           *tribeTO, *member, Action::To<&TribeInfoPopup::UpdateTribeMembership>(this));
                   }});
}

// ---- Requests

void TribeJoinRequestElement::Init(GlobalContext& context, const TribeMemberTO& applicant, Answered whenAnswered) {
    onAnswered = std::move(whenAnswered);
    playerDisplay->InitDependencies(context);
    playerDisplay->Init(*context.playerCache->GetPlayerData(applicant.playerInfo->Clone(), true)->playerLandInfo);
    acceptButton->SetAction({this, [this] { Answer(true); }});
    rejectButton->SetAction({this, [this] { Answer(false); }});
}
void TribeJoinRequestElement::Answer(bool isAccepted) {
    if (!onAnswered(isAccepted)) return;
    acceptButton->SetInteractable(false);
    rejectButton->SetInteractable(false);
    object->Get<ListItemAnimator>()->Disappear(0, true, {});
}

void TribeMemberApprovalPopup::Init(Shared<TribeTO> tribe, Action whenChanged) {
    tribeTO = std::move(tribe);
    for (const TribeMemberTO& applicant : std::as_const(tribeTO)->tribeApplications) {
        if (applicant.accepted) continue;
        const std::string id = applicant.playerId.str();
        requestTemplate.Instantiate(tribeJoinRequestParent.get())
            ->Init(*globalContext, applicant, [this, id](bool isAccepted) { return Answer(id, isAccepted); });
        ++waiting;
    }
    requests->ShowRows(waiting);
    AddCloseAction(
        {globalContext.get(), [context = globalContext, whenChanged, before = waiting, id = tribeTO->tribeId] {
             const Shared<const TribeTO> tribe = context->player->tribeInfos.Get(id);
             if (!tribe) return;  // the player has left it
             int left = 0;
             for (const TribeMemberTO& applicant : tribe->tribeApplications) left += !applicant.accepted;
             if (left != before) whenChanged();
         }});
}

bool TribeMemberApprovalPopup::Answer(const std::string& playerId, bool isAccepted) {
    if (isAccepted && !TribeActions::HasRoom(*globalContext, *tribeTO)) return false;
    const auto tell = [&](auto change) {
        change->audit.tribeId = tribeTO->tribeId;
        change->audit.memberPlayerId = playerId;
        Enact(*globalContext, change);
    };
    if (isAccepted) {
        tell(std::make_shared<TribeAcceptAuditChange>());
    } else {
        tell(std::make_shared<TribeRejectAuditChange>());
    }
    globalContext->analyticsHelper->LogTribeAction(isAccepted ? "Accept" : "Reject", tribeTO->tribeId);
    if (--waiting == 0) requests->ShowRows(0);
    return true;
}
