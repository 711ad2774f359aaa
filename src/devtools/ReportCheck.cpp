#include "devtools/ReportCheck.h"

#include "app/EnvBuildConfig.h"
#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "services/StandIns.h"
#include "ui/MainDialog.h"
#include "ui/PopUpDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/UIEventTrackers.h"

UI_TEMPLATE(ReportCheck)

namespace {

constexpr const char* kCurrencies[] = {"Premium", "Standard", "Energy", "TribeCoin"};
constexpr double kSeconds = 2;  // between a change and its report, one way or the other

// "Track gain_coins channel=Slot currency=Standard amount=500 detail= playerName=..."
std::string ValueOf(const std::string& told, const std::string& name) {
    const size_t begin = told.find(" " + name + "=");
    if (begin == told.npos) return {};
    const size_t value = begin + name.size() + 2;
    return told.substr(value, told.find(' ', value) - value);
}

}  // namespace

void ReportCheck::Watch(GlobalContext& context) {
    auto* check = context.object->Add<ReportCheck>();
    check->globalContext = &context;
}

void ReportCheck::OnLateFrame(float) {
    GlobalContext& context = *globalContext;
    const bool isPlaying =
        context.player && context.analyticsHelper && context.rootUI && context.rootUI->GetMainDialog();
    if (isPlaying && !isTold) CountOpenPopups();
    isTold = isPlaying;
    context.buildConfig->envName = isPlaying ? GlobalContext::envNameStage : GlobalContext::envNameDev;
    FollowBalances();
    auto& analytics = dynamic_cast<StandIn&>(*context.outsideServices->eventAnalytics);
    for (const std::string& told : analytics.Told()) Hear(told);
    analytics.Forget();
    for (auto* all : {&gains, &costs}) {
        for (auto& [id, currency] : *all) Settle(currency);
    }
    // Looking through all objects takes time, and a popup is only missed after seconds.
    constexpr int kFramesALook = 10;
    if (++frames % kFramesALook == 0) ComparePopups();
}

void ReportCheck::Hear(const std::string& told) {
    const std::string event = told.substr(0, told.find(" playerName="));
    if (event.starts_with("Track popup_")) return HearOfPopup(event);
    const bool isGain = event.starts_with("Track gain_"), isCost = event.starts_with("Track use_");
    const std::string id = ValueOf(event, "currency");
    if ((!isGain && !isCost) || !Contains(kCurrencies, id)) return;
    // Raiders may want more than there is.
    if (ValueOf(event, "channel") == "BeStolen" && gains[id].balance == 0) return;
    Amount report{Time::Seconds(), std::stoll(ValueOf(event, "amount")), event};
    for (Amount& other : (isGain ? costs : gains)[id].reports) {
        if (other.time != report.time) continue;
        // A gain and a cost in the same frame cancel each other out: no balance shows them.
        const int64_t both = std::min(other.left, report.left);
        other.left -= both;
        report.left -= both;
    }
    (isGain ? gains : costs)[id].reports.push_back(std::move(report));
}

// ---- Balances

void ReportCheck::FollowBalances() {
    if (!globalContext->player) return;
    const bool isNew = globalContext->player.get() != player.get();
    player = globalContext->player;
    for (const char* id : kCurrencies) {
        const int64_t balance = PlayerCurrencyService().GetTotalAvailableCurrencyAmount(*player->coreInfo, id);
        const int64_t change = isNew ? 0 : balance - gains[id].balance;
        gains[id].balance = balance;
        if (change > 0) gains[id].changes.push_back({Time::Seconds(), change});
        if (change < 0) costs[id].changes.push_back({Time::Seconds(), -change});
    }
}

void ReportCheck::Settle(Currency& currency) {
    const double now = Time::Seconds();
    if (IsAnswerDue(*globalContext)) {  // what a question costs may be reported when the server has agreed
        for (Amount& change : currency.changes) change.time = now;
    }
    while (!currency.reports.empty() && currency.reports.front().time + kSeconds < now) {
        Amount report = std::move(currency.reports.front());
        currency.reports.pop_front();
        for (Amount& change : currency.changes) {
            const int64_t told = std::min(change.left, report.left);
            change.left -= told;
            report.left -= told;
        }
        if (report.left > 0) Log::Write(Log::Error, "reported, but the balance has no such change: " + report.report);
    }
    while (!currency.changes.empty() && currency.changes.front().time + 2 * kSeconds < now)
        currency.changes.pop_front();
}

// ---- Popups

// Counts popups that the login has opened before anything was reported.
void ReportCheck::CountOpenPopups() {
    openPopups.clear();
    std::vector<PopUpDialog*> frames;
    globalContext->rootUI->object->CollectInChildren(frames);
    for (const PopUpDialog* frame : frames) {
        if (!frame->isClosing() && frame->currentPopup()) ++openPopups[ReportedName(*frame->currentPopup())];
    }
}

void ReportCheck::HearOfPopup(const std::string& event) {
    constexpr std::string_view kOpen = "Track popup_open_", kClose = "Track popup_close_";
    const bool opens = event.starts_with(kOpen);
    const size_t begin = opens ? kOpen.size() : kClose.size();
    const std::string name = event.substr(begin, event.find(' ', begin) - begin);
    if (name.empty()) Log::Write(Log::Error, "a popup without a name: " + event);
    openPopups[name] += opens ? 1 : -1;
    if (openPopups[name] < 0) Log::Write(Log::Error, "a popup has closed that never opened: " + event);
}

void ReportCheck::ComparePopups() {
    for (const auto& [name, count] : openPopups) {
        if (count <= 0) {
            missing.erase(name);
            continue;
        }
        std::vector<UIPopup*> popups;
        globalContext->rootUI->object->CollectInChildren(popups);
        const auto shown =
            std::ranges::count_if(popups, [&](const UIPopup* popup) { return name == ReportedName(*popup); });
        if (shown >= count) {
            missing.erase(name);
        } else if (Time::Seconds() - missing.try_emplace(name, Time::Seconds()).first->second > kSeconds) {
            Log::Write(Log::Error, "a popup has gone without a report: " + name);
            openPopups[name] = static_cast<int>(shown);
            return;
        }
    }
}
