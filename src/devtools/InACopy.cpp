#include "devtools/InACopy.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <system_error>

#include "devtools/FirstError.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Preferences.h"
#include "engine/device/Threads.h"

namespace {

std::string AnswerIn(const std::string& folder) {
    return folder + "/answer";
}

// Without exceptions: one that left this function would go on as a second game in the caller.
[[noreturn]] void Work(const std::function<std::string()>& work, const std::string& folder) noexcept {
    constexpr unsigned kMostSeconds = 120;
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // when the other one ends, nobody waits for the answer
    alarm(kMostSeconds);
    DeviceFiles::SetFolder(folder);
    FirstError logged;
    std::string answer, failure;
    try {
        answer = work();
    } catch (const std::exception& exception) {
        failure = exception.what();
    }
    if (failure.empty()) failure = logged.Text();
    DeviceFiles::Write(AnswerIn(folder), failure.empty() ? answer : failure);
    _exit(failure.empty() ? EXIT_SUCCESS : EXIT_FAILURE);
}

}  // namespace

std::string InACopy(const std::function<std::string()>& work) {
    using std::filesystem::copy_options;
    Preferences::Save();  // otherwise the copy would write them into this process's file
    Background::Finish();
    const std::string folder = DeviceFiles::Folder() + "-copy";
    std::filesystem::copy(DeviceFiles::Folder(), folder, copy_options::recursive | copy_options::overwrite_existing);
    const pid_t copy = fork();
    if (copy < 0) throw std::system_error(errno, std::generic_category(), "no copy of the process");
    if (copy == 0) Work(work, folder);
    int status = 0;
    waitpid(copy, &status, 0);
    const std::optional<std::string> answer = DeviceFiles::Read(AnswerIn(folder));
    DeviceFiles::Delete(folder);
    if (WIFSIGNALED(status)) {
        const int signal = WTERMSIG(status);
        throw std::runtime_error(signal == SIGALRM ? "the game hangs"
                                                   : std::string("the game ends: ") + strsignal(signal));
    }
    if (!answer) throw std::runtime_error("the game ends");
    if (status != 0) throw std::runtime_error(*answer);
    return *answer;
}
