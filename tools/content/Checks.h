// What the game's code relies on in its configuration. Each subject has a file in checks/, whose functions register
// themselves; a broken rule stops the build with its text:
//
//     CONFIG_CHECK(Currencies) {
//         for (const CurrencyTemplate& currency : config.currencies) Need(!currency.iconName.empty(), currency.id, "has no iconName");
//     }
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "codec/Codec.h"
#include "schema/config.h"
#include "schema/currency.h"

class ConfigCheck {
public:
    explicit ConfigCheck(const GameConfig& config) : config(config) {}
    virtual ~ConfigCheck() = default;
    virtual void Run() = 0;

    std::vector<std::string> broken;

protected:
    void Need(bool holds, std::string_view where, const std::string& what) {
        if (!holds) broken.push_back(std::string(where) + " " + what);
    }
    void NeedCurrency(std::string_view where, std::string_view id) {
        Need(config.currencies.Find(id), where, "names an unknown currency " + std::string(id));
    }

    const GameConfig& config;
};

using MakeConfigCheck = ConfigCheck* (*)(const GameConfig&);
bool RegisterConfigCheck(MakeConfigCheck make);
std::vector<std::string> CheckConfig(const GameConfig& config);

#define CONFIG_CHECK(Name)                                                                                   \
    struct Name##Check final : ConfigCheck {                                                                 \
        using ConfigCheck::ConfigCheck;                                                                      \
        void Run() override;                                                                                 \
    };                                                                                                       \
    [[maybe_unused]] static const bool checks##Name =                                                        \
        RegisterConfigCheck([](const GameConfig& config) -> ConfigCheck* { return new Name##Check(config); }); \
    void Name##Check::Run()
