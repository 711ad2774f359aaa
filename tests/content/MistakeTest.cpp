// Who draws or composes works by trial: each mistake must be named, with its place.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

class Mistakes : public testing::Test {
protected:
    void SetUp() override {
        folder = fs::temp_directory_path() / ("mistakes" + std::to_string(::getpid()));
        fs::create_directories(folder / "Sheet");
        Write("shared.svg", R"(<defs><g id="soft"/></defs>)");
        Write("icons.json",
              "{\"icons\": {\n\t\t\"hat\": {\"body\": \"<path d='M0,0 H9 V9Z'/>\", \"width\": 10\n\t\t}}}");
    }
    void TearDown() override { fs::remove_all(folder); }

    void Write(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }

    // What the program says, and nothing if it succeeds.
    std::string Run(const std::string& program) {
        const std::string command = "'" ASSETS_FOLDER "'/../tools/" + program + " 2>&1";
        FILE* pipe = popen(("cd '" + folder.string() + "' && " + command).c_str(), "r");
        std::string said;
        for (int c; (c = std::fgetc(pipe)) != EOF;) said += static_cast<char>(c);
        return pclose(pipe) == 0 ? "" : said;
    }

    fs::path folder;
};

}  // namespace

TEST_F(Mistakes, InASheet) {
    const std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">)";
    const struct {
        const char* line;
        std::string drawing, complaint;
    } cases[] = {
        {"a hat.svg", svg + R"(<icon name="hat" x="9" y="9" size="9"/></svg>)", ""},
        {"a icon:hat size=40 outline=2 hue=90  # a remark", "", ""},
        {"a icon:cap", "", "a: the package has no icon cap"},
        {"a icon:hat size=big", "", "a: size=big is no number"},
        {"a icon:hat colour=red", "", "a: an icon has no colour"},
        {"a size=40", "", "a: the source comes first"},
        {"a icon:hat  # and the drawing, which is a sprite of its own name",
         svg + R"(<rect width="9" height="9"/></svg>)", ""},
        {"a hat.svg\na hat.svg", svg + "</svg>", "a stands there twice"},
        {"a hat.svg", svg + R"(<rect fill="$color"/></svg>)", "a: its line does not say color="},
        {"a hat.svg", svg + "<g></svg>", "a: "},
        {"a hat.svg", svg + R"(<g id="soft"/></svg>)", "a: id=\"soft\" is taken"},
        {"a hat.svg", svg + R"-(<rect width="9" height="9" filter="url(#sofft)"/></svg>)-", "a: #sofft is neither in"},
        {"a nothing.svg", "", "nothing.svg"},
        {"a hat.svg scale=200", svg + R"(<rect width="9" height="9"/></svg>)", "a: is 4000 x 4000 pixels large"},
        {"a hat.svg", svg + R"(<rect width="9" height="9" fill="none"/></svg>)", "a: shows nothing"},
    };
    for (const auto& [line, drawing, complaint] : cases) {
        Write("Sheet/sheet.txt", std::string(line) + "\n");
        if (drawing.empty()) {
            fs::remove(folder / "Sheet/hat.svg");
        } else {
            Write("Sheet/hat.svg", drawing);
        }
        const std::string said = Run("art/artgen Sheet icons.json out");
        EXPECT_EQ(said.empty(), complaint.empty()) << line << ": " << said;
        EXPECT_NE(said.find(complaint), said.npos) << line << ": " << said;
    }
}

TEST_F(Mistakes, InAScore) {
    const struct {
        const char *score, *complaint;
    } cases[] = {
        {"length 1\nbell every=.1  C#5 # an end\n  . Bb4 .", ""},
        {"length 1\nchords Am F\nbell every=.5 repeat  1 * .", ""},
        {"bell C5", "1: length comes first"},
        {"length 1\n\ngong C5", "3: there is no voice gong"},
        {"length 1\nbell every=.1\n  C5 H5\n", "2: H5 is no note"},
        {"length 1\nbell loud=3 C5", "2: there is no option loud"},
        {"length 1\nbell 1", "2: 1 needs chords"},
        {"length 1\nchords Csus", "2: Csus is no chord"},
        {"length 1\nbell repeat C5", "2: repeat needs every="},
        {"length long", "1: long is no number"},
        {"# nothing", "length"},
    };
    for (const auto& [score, complaint] : cases) {
        Write("score.txt", score);
        const std::string said = Run("sounds/soundgen score.txt out/score.ogg");
        EXPECT_EQ(said.empty(), *complaint == 0) << score << ": " << said;
        EXPECT_NE(said.find(complaint), said.npos) << score << ": " << said;
    }
}
