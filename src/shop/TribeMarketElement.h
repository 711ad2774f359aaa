// What a tribe's market sells beside the shop, of which there are only so many in each period.
#pragma once

#include <string>

class ITribeMarketElement {
public:
    virtual ~ITribeMarketElement() = default;
    virtual void SetMarketLimitText(const std::string& text) = 0;  // how many of them are left
    virtual void SetAsLockedDueToMarketLimit() = 0;                // none are
};
