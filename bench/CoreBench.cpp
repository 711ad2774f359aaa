// The configuration: loading it, asking it, bringing it up to date.
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "Bench.h"
#include "codec/Codec.h"
#include "config/BinaryPatch.h"
#include "config/GameConfigHandler.h"
#include "config/ScheduleHelper.h"
#include "devtools/GameRun.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Resources.h"
#include "engine/device/Threads.h"
#include "engine/device/Time.h"
#include "engine/template/Templates.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/schedule.h"

using namespace protobuf;

namespace {

constexpr int kLands = 60, kRewards = 60, kLookups = 10'000;

// A configuration as large as that of a game which has run for years.
Shared<GameConfig> Document(const std::string& version) {
    Resources::SetFolder(ASSETS_FOLDER);
    Shared<GameConfig> config = MessageReader::Read<GameConfig>(*Resources::Read("config.bytes"));
    config->root.Ensure().version = version;
    const Shared<LandTemplate> real = config->lands.begin()->Clone();
    config->lands.Clear();
    for (int land = 1; land <= kLands; ++land) {
        Shared<LandTemplate> made = real->Clone();
        made->order = land;
        config->lands.Put(land, made);
        for (int reward = 0; land % 5 == 1 && reward < kRewards; ++reward) {
            auto row = Make<RewardMatrix>();
            row->rewardIdAndLandOrder = "reward" + std::to_string(reward) + "-" + std::to_string(land);
            config->rewardMatrix.Put(row->rewardIdAndLandOrder, row);
        }
    }
    return config;
}

void LookUp(const GameConfig& config) {
    std::vector<std::string> ids, rewards;
    for (const CurrencyTemplate& currency : config.currencies) ids.push_back(currency.id.str());
    for (int reward = 0; reward < kRewards; ++reward) rewards.push_back("reward" + std::to_string(reward));
    size_t found = 0;
    const auto measure = [&](const char* name, const auto& lookUp) {
        found = 0;
        Report(name,
               Median(31,
                      [&] {
                          return Milliseconds([&] {
                              for (int i = 0; i < kLookups; ++i) lookUp(i);
                          });
                      }),
               "ms");
        if (found == 0) throw std::runtime_error(std::string(name) + " found nothing");
    };
    measure("core.10000_by_id", [&](int i) { found += config.GetCurrencyById(ids[i % ids.size()]) != nullptr; });
    measure("core.10000_by_land", [&](int i) { found += config.GetLandById(i % kLands) != nullptr; });
    measure("core.10000_rewards", [&](int i) {
        found +=
            config.GetRewardKeyCurrencyAmount(rewards[static_cast<size_t>(i % kRewards)], 1 + i % kLands) != nullptr;
    });
}

void CheckSchedules() {
    std::vector<Shared<Schedule>> schedules;
    for (int i = 0; i < 300; ++i) {
        auto schedule = Make<Schedule>();
        if (i % 3 == 0) {
            schedule->startTime = "01/03/2025 10:00:00";
            schedule->endTime = "01/03/2035 10:00:00";
        } else {
            schedule->availableDaysOfWeek = {1 + i % 7, 1 + (i + 1) % 7};
            schedule->numberOfWeeksBetweenRepeats = i % 4;
        }
        schedules.push_back(schedule);
    }
    const int64_t now = Time::DeviceUtcMs();
    int64_t sum = 0;
    const auto check = [&] {
        for (const auto& schedule : schedules) {
            sum += ScheduleHelper::IsInProgress(schedule, now) + ScheduleHelper::GetEndTime(schedule, now);
        }
    };
    Report("core.300_schedules", Median(31, [&] { return Milliseconds(check); }), "ms");
    if (sum == 0) throw std::runtime_error("no schedule runs");
}

void RunProgram(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const pid_t process = vfork();
    if (process == 0) {
        execvp(arguments[0], arguments.data());
        _exit(127);
    }
    int status = 0;
    waitpid(process, &status, 0);
    if (status != 0) throw std::runtime_error(words[0] + " failed");
}

// Applies a patch from file to file, as bspatch does, with which it is compared.
void Patch(const std::string& folder, const GameConfig& config) {
    const std::string before = folder + "/before", after = folder + "/after", patch = folder + "/patch";
    DeviceFiles::Write(before, MessageWriter::ToBytes(config));
    Shared<GameConfig> next = config.Clone();
    int changed = 0;
    for (const CurrencyTemplate& currency : config.currencies) {
        if (++changed % 50 == 0) next->currencies.Find(currency.id)->iconName = "icon" + std::to_string(changed);
    }
    DeviceFiles::Write(after, MessageWriter::ToBytes(*next));
    Background::Finish();  // other programs read them
    RunProgram({"bsdiff", before, after, patch});
    const auto ours = [&] {
        DeviceFiles::Write(folder + "/ours",
                           ApplyPatch(*DeviceFiles::Read(before), *DeviceFiles::Read(patch), 1 << 30));
    };
    const auto theirs = [&] { RunProgram({"bspatch", before, folder + "/theirs", patch}); };
    ours(), theirs();
    if (DeviceFiles::Read(folder + "/ours") != DeviceFiles::Read(after)) throw std::runtime_error("a wrong patch");
    Report("core.patch", Median(31, [&] { return Milliseconds(ours) / Milliseconds(theirs); }), "ratio", 1);
    Report("core.patch_time", Median(31, [&] { return Milliseconds(ours); }), "ms");
}

void Run() {
    RegisterPolymorphicMessages();
    const std::string folder = std::filesystem::temp_directory_path() / "tallowbay-bench";
    std::filesystem::remove_all(folder);
    DeviceFiles::SetFolder(folder);
    const Shared<GameConfig> config = Document("1");
    DeviceFiles::Write(folder + "/config.bytes", MessageWriter::ToBytes(*config));
    Background::Finish();
    Resources::SetFolder(folder);
    Report("core.config_size", static_cast<double>(DeviceFiles::Read(folder + "/config.bytes")->size()) / 1e6, "MB");
    Report("core.config_load", Median(11, [&] { return Milliseconds([&] { GameConfigHandler(folder + "/dev/"); }); }),
           "ms");
    LookUp(*config);
    CheckSchedules();
    Patch(folder, *config);

    const AppSettings settings{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .pictures = true, .seed = 1};
    std::unique_ptr<GameRun> run;
    const auto start = [&] {
        run.reset();
        Templates::Clear();  // as in a program that starts
        return Milliseconds([&] {
            run = std::make_unique<GameRun>(settings);
            if (!run->WaitFor("LoginDialog")) throw std::runtime_error("the login dialog did not come");
            run->GetApp().Draw();
        });
    };
    Report("core.login_dialog", Median(5, start) / 1000, "s", 1);
}
const BenchGroup group("core", Run);

}  // namespace
