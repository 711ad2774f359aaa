// Compares what event analytics is told with what happens. An error in the log names what was reported and never
// happened, or happened once and was reported twice: gains, prices, popups.
//
//     ReportCheck::Watch(run.Context());   // after each start of the game
//
// For that the build counts as one for players while somebody is in the game.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "app/GlobalContext.h"

class ReportCheck final : public Component {
    UI_COMPONENT(ReportCheck, Component)
public:
    static void Watch(GlobalContext& context);

protected:
    void OnLateFrame(float seconds) override;

private:
    struct Amount {
        double time = 0;
        int64_t left = 0;  // the part of a change that no report has told of yet
        std::string report = {};
    };
    struct Currency {
        int64_t balance = 0;
        std::deque<Amount> changes, reports;
    };
    void Hear(const std::string& told);
    void HearOfPopup(const std::string& event);
    void FollowBalances();
    void Settle(Currency& currency);
    void ComparePopups();
    void CountOpenPopups();

    Ref<GlobalContext> globalContext;
    int frames = 0;
    bool isTold = false;                           // analytics hears what happens, which it does not before the login
    Shared<PlayerTO> player;                       // whose balances these are
    std::map<std::string, Currency> gains, costs;  // by the currency's id
    std::map<std::string, int> openPopups;         // as reported
    std::map<std::string, double> missing;         // since when a popup has gone without a report
};
