#include "devtools/Robot.h"

#include <fstream>
#include <sstream>

#include "devtools/Look.h"

namespace {

std::string Seconds(const std::string& text, double& seconds) {
    try {
        seconds = std::stod(text);
        return {};
    } catch (const std::exception&) {
        return "expected seconds, not '" + text + "'";
    }
}

// Empty: done. Otherwise why not.
std::string Step(GameRun& run, const std::string& line, const std::string& pictureFolder) {
    std::istringstream words(line);
    std::string what, field, rest;
    words >> what >> field;
    std::getline(words >> std::ws, rest);
    double seconds = 10;
    if (what == "open") return OpenScreen(run, field);
    if (what == "tap") return run.Tap(field);
    if (what == "wait") {
        if (!rest.empty()) {
            if (const std::string wrong = Seconds(rest, seconds); !wrong.empty()) return wrong;
        }
        return run.WaitFor(field, seconds) ? "" : field + " did not come";
    }
    if (what == "advance") {
        if (const std::string wrong = Seconds(field, seconds); !wrong.empty()) return wrong;
        run.Advance(seconds);
        return {};
    }
    if (what == "expect") {
        Object* object = run.Find(field);
        if (!object) return "nothing is named " + field;
        const std::string shown = run.TextOf(*object);
        return shown == rest ? "" : field + " shows '" + shown + "', expected '" + rest + "'";
    }
    if (what == "shot") {
        run.GetApp().SavePicture(pictureFolder + "/" + field);
        return {};
    }
    if (what == "restart") {
        run.Restart();
        return {};
    }
    return "unknown step '" + what + "'";
}

}  // namespace

std::string PlayScript(GameRun& run, const std::string& file, const std::string& pictureFolder) {
    std::ifstream script(file);
    if (!script) return file + ": cannot be read";
    std::string line;
    for (int number = 1; std::getline(script, line); ++number) {
        const size_t start = line.find_first_not_of(" \t");
        if (start == line.npos || line[start] == '#') continue;
        const std::string wrong = Step(run, line.substr(start), pictureFolder);
        if (wrong.empty()) continue;
        const std::string picture = pictureFolder + "/failed.png";
        run.GetApp().SavePicture(picture);
        return file + ":" + std::to_string(number) + ": " + line + "\n  " + wrong + "\n  picture: " + picture;
    }
    return {};
}
