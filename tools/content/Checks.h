// What the game's code relies on in its content. Each subject has a file in checks/, whose functions register
// themselves; a broken rule stops the build with a message that names the file and the entry and says what to do:
//
//     CONFIG_CHECK(Wheel) {
//         for (const WheelRewardInfo& set : config.wheelRewardMatrix) {
//             At("wheelRewardMatrix", set.rewardSetId);
//             Need(!set.wheelRewards.empty(), "has no wheelRewards");
//         }
//     }
//
// What holds for a field wherever it stands, such as that a name is a row of another table, is checked for all tables
// in checks/References.cpp.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ContentFolder.h"
#include "Places.h"
#include "codec/Codec.h"
#include "schema/config.h"
#include "schema/currency.h"

class ConfigCheck {
public:
    ConfigCheck(const GameConfig& config, const ContentFolder& folder)
        : config(config), root(*config.root), folder(folder) {}
    virtual ~ConfigCheck() = default;
    virtual void Run() = 0;

    struct Complaint {
        std::string table, entry, file;  // `file` is set when it is known; otherwise it is that of the table's entry
        std::string what;
    };
    std::vector<Complaint> broken;

protected:
    // Names the entry that the following needs are about.
    void At(std::string_view table, std::string_view entry) {
        about = {std::string(table), std::string(entry), "", ""};
    }
    void At(std::string_view table, int64_t entry) { At(table, std::to_string(entry)); }
    void AtRoot(std::string_view setting) { At("root", setting); }
    void AtText(const std::string& file, std::string_view key) { about = {"", std::string(key), file, ""}; }

    void Need(bool holds, const std::string& what) {
        if (!holds) broken.push_back({about.table, about.entry, about.file, what});
    }
    void NeedSprite(std::string_view sheet, std::string_view sprite) {
        const std::string list = "art/" + std::string(sheet) + "/sheet.txt";
        Need(!sprite.empty(), "has no picture: name one of " + list);
        Need(folder.HasSheet(sheet), "has its pictures in a sheet that is not there: begin with " + list);
        Need(sprite.empty() || !folder.HasSheet(sheet) || folder.HasSprite(sheet, sprite),
             "shows a sprite that nobody made: add a line for \"" + std::string(sprite) + "\" to " + list);
    }

    const GameConfig& config;
    const RootConfig& root;
    const ContentFolder& folder;

private:
    Complaint about;
};

using MakeConfigCheck = ConfigCheck* (*)(const GameConfig&, const ContentFolder&);
bool RegisterConfigCheck(MakeConfigCheck make);
// A line for each mistake; of many that are alike only the first.
std::vector<std::string> CheckConfig(const GameConfig& config, const std::filesystem::path& content, Places& places);

#define CONFIG_CHECK(Name)                                                                              \
    struct Name##Check final : ConfigCheck {                                                            \
        using ConfigCheck::ConfigCheck;                                                                 \
        void Run() override;                                                                            \
    };                                                                                                  \
    [[maybe_unused]] static const bool checks##Name =                                                   \
        RegisterConfigCheck([](const GameConfig& config, const ContentFolder& folder) -> ConfigCheck* { \
            return new Name##Check(config, folder);                                                     \
        });                                                                                             \
    void Name##Check::Run()
