#include "tribes/TribeMembers.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/tribe_audits.h"
#include "schema/tribes.h"
#include "social/base/FriendsService.h"
#include "tribes/base/TribeActions.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(TribeMemberElement, noteText)
UI_TEMPLATE(TribeMemberLeaderBoardPopup, members)
UI_TEMPLATE(TribeUserContributionPopup, promoteButton, demoteButton, removeMemberButton, playerDisplay, tribeRoleText,
            infoText)
UI_CALLS(TribeUserContributionPopup, ViewProfile)

std::string TribeRoleOf(const LocalisationRepository& texts, const TribeTO& tribe, const TribeMemberTO& member) {
    if (tribe.IsPlayerLeader(member.playerId)) return texts.GetTranslation("Tribe_Leader");
    return member.isManager ? texts.GetTranslation("Tribe_Manager") : "";
}

// ---- A row

void TribeMemberElement::Setup(int rank, const TribeTO& tribe, const TribeMemberTO& member, int64_t points,
                               Action whenClicked) {
    const LocalisationRepository& texts = *globalContext->localisation;
    playerId = member.playerId;
    if (!IsLocalPlayer()) globalContext->playerCache->GetPlayerData(member.playerInfo->Clone(), true);
    ShowPlayer();
    SetRank(rank, IsLocalPlayer());
    SetPoints(points);
    SetClick(std::move(whenClicked));
    std::string note = TribeRoleOf(texts, tribe, member);
    const int64_t lastSeen = member.playerInfo->lastActiveTime;
    if (lastSeen != 0 && !IsLocalPlayer()) {
        if (!note.empty()) note += " · ";
        note += texts.GetFormattedTranslation(
            "Friends_LastOnlineFormat", TimeFormatHelper::TimeAgo(lastSeen, *globalContext->serverTime, texts, 2));
    }
    noteText->SetText(note);
    noteText->object->SetActive(!note.empty());
}

// ---- All of them

void TribeMemberLeaderBoardPopup::Init(Shared<TribeTO> tribe) {
    tribeTO = std::move(tribe);
    ShowMembers();
}
void TribeMemberLeaderBoardPopup::ShowMembers() {
    membersToShow.clear();
    for (const TribeMemberTO& member : std::as_const(tribeTO)->tribeMembers) membersToShow.push_back(member.Clone());
    std::ranges::stable_sort(membersToShow, std::greater(),
                             [](const Shared<TribeMemberTO>& member) { return member->wishTreePoints; });
    members->Show(static_cast<int>(membersToShow.size()),
                  Callback<Object&, int>::To<&TribeMemberLeaderBoardPopup::FillRow>(this));
}
void TribeMemberLeaderBoardPopup::FillRow(Object& row, int index) {
    const Shared<TribeMemberTO> member = membersToShow[index];
    auto& element = *row.Get<TribeMemberElement>();
    element.InitDependencies(*globalContext);
    element.Setup(index + 1, *tribeTO, *member, member->wishTreePoints,
                  {this, [this, member] {
                       globalContext->rootUI->OpenAbove<TribeUserContributionPopup>(
                           *tribeTO, *member, Action::To<&TribeMemberLeaderBoardPopup::ShowMembers>(this));
                   }});
}

// ---- One of them

void TribeUserContributionPopup::Init(const TribeTO& tribe, const TribeMemberTO& member, Action whenTribeChanged) {
    const LocalisationRepository& texts = *globalContext->localisation;
    memberId = member.playerId;
    onTribeChanged = std::move(whenTribeChanged);
    playerDisplay->InitDependencies(*globalContext);
    const bool isOwn = member.playerId == globalContext->player->playerId;  // the player may have changed name and face
    PlayerCache& cache = *globalContext->playerCache;
    const auto entry =
        isOwn ? cache.GetOwnData(*globalContext->player) : cache.GetPlayerData(member.playerInfo->Clone(), false);
    playerDisplay->Init(*entry->playerLandInfo);
    tribeRoleText->SetText(TribeRoleOf(texts, tribe, member));
    tribeRoleText->object->SetActive(!tribeRoleText->GetText().empty());
    const auto isAhead = [&](const TribeMemberTO& other) { return other.xpTotal > member.xpTotal; };
    // The rank goes by the points that the text shows below it.
    const auto rank = 1 + std::ranges::count_if(tribe.tribeMembers, isAhead);
    const std::string joined = TimeFormatHelper::FormatDate(member.joinTime, "Tribe_DateFormat", texts);
    infoText->SetText(texts.GetFormattedTranslation("Tribe_Leaderboard_InternalRankFormat", rank) + "\n" +
                      texts.GetFormattedTranslation("Tribe_Leaderboard_XpFormat",
                                                    CurrencyHelper::FormatCurrencyAmountLongForm(member.xpTotal)) +
                      "\n" + texts.GetFormattedTranslation("Tribe_Leaderboard_JoinTimeFormat", joined));
    promoteButton->SetAction<&TribeUserContributionPopup::OnPromoteClicked>(this);
    demoteButton->SetAction<&TribeUserContributionPopup::OnDemoteClicked>(this);
    removeMemberButton->SetAction<&TribeUserContributionPopup::OnRemoveMemberClicked>(this);
    InitButtons(member);
}

Shared<TribeTO> TribeUserContributionPopup::OwnTribe() const {
    const PlayerTO& player = *globalContext->player;
    if (!PlayerHelper::IsPlayerInTribe(*player.coreInfo, globalContext->Config())) return {};
    return player.tribeInfos.Get(player.coreInfo->playerTribeInfo->tribeId);
}
TribeMemberTO* TribeUserContributionPopup::Member(TribeTO& tribe) {
    return tribe.tribeMembers.Find(memberId);
}

// A leader names first mates, and both remove plain members. What is shown must not be out of date.
void TribeUserContributionPopup::InitButtons(const TribeMemberTO& shown) {
    Shared<TribeTO> tribe = OwnTribe();
    const TribeMemberTO* member = tribe ? Member(*tribe) : nullptr;
    const protobuf::Str& playerId = globalContext->player->playerId;
    const bool isKnown = member && member->isManager == shown.isManager && playerId != memberId;
    const bool byLeader = isKnown && tribe->IsPlayerLeader(playerId);
    const bool byManager = isKnown && !byLeader && tribe->IsPlayerManager(playerId);
    const bool isLeader = isKnown && tribe->IsPlayerLeader(memberId), isManager = isKnown && member->isManager;
    promoteButton->object->SetActive(byLeader && !isManager);
    demoteButton->object->SetActive((byLeader || byManager) && isManager && !isLeader);
    removeMemberButton->object->SetActive(byLeader || (byManager && !isLeader && !isManager));
    if (!byLeader) return;
    int managers = 0;
    for (const TribeMemberTO& other : std::as_const(*tribe).tribeMembers) managers += other.isManager;
    const bool areEnough = managers >= globalContext->Config().root->tribeConfig->maxManagerAmount;
    promoteButton->SetInteractable(!areEnough);
    const Action tell(this, [this, managers] {
        globalContext->rootUI->ShowTopNotification(Translate("Tribe_EnoughManagers", managers));
    });
    if (areEnough) promoteButton->onDisabledClick.Set(tell);
}

void TribeUserContributionPopup::ViewProfile() {
    globalContext->friendsService->ViewPlayerProfile(memberId);
}

void TribeUserContributionPopup::TellAndClose() {
    onTribeChanged();
    Close();
}

void TribeUserContributionPopup::SetManager(bool isManager) {
    Shared<TribeTO> tribe = OwnTribe();
    TribeMemberTO* member = tribe ? Member(*tribe) : nullptr;
    if (!member) return;
    const auto tell = [&](auto change) {
        change->audit.tribeId = tribe->tribeId;
        change->audit.memberPlayerId = memberId;
        Enact(*globalContext, change);
    };
    if (isManager) {
        tell(std::make_shared<TribePromoteMemberAuditChange>());
        globalContext->analyticsHelper->LogTribeAction("Promote", tribe->tribeId);
    } else {
        tell(std::make_shared<TribeDemoteMemberAuditChange>());
    }
    TellAndClose();
}

void TribeUserContributionPopup::OnRemoveMemberClicked() {
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        Translate("Tribe_RemoveMemberConfirmation"), Action::To<&TribeUserContributionPopup::Remove>(this), Action());
}
void TribeUserContributionPopup::Remove() {
    Shared<TribeTO> tribe = OwnTribe();
    const TribeMemberTO* member = tribe ? Member(*tribe) : nullptr;
    if (member && TribeActions::RemoveMemberFromTribe(*globalContext, *member)) TellAndClose();
}
