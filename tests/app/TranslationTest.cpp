#include <atomic>

#include "app/LocalisationRepository.h"
#include "engine/device/Resources.h"
#include "engine/draw/Markup.h"
#include "model/CurrencyHelper.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/headers.h"
#include "tests/device/DeviceTest.h"
#include "tests/device/TestServer.h"

namespace {

using Labels = std::vector<std::pair<const char*, std::string>>;

std::string Table(Language language, const std::string& version, const Labels& labels) {
    auto table = protobuf::Make<TranslationConfiguration>();
    table->version = version;
    table->language = language;
    table->languageCode = language == Language::German ? "de-DE" : "en-US";
    for (const auto& [id, text] : labels) {
        auto label = protobuf::Make<TranslationString>();
        label->id = id;
        label->translation = text;
        table->label.Put(id, label);
    }
    return protobuf::MessageWriter::ToBytes(*table);
}
std::string Table(Language language, const std::string& version, const std::string& greeting) {
    return Table(language, version, Labels{{"Greeting", greeting}});
}

// The build has English and German texts of version 1. Each test has a content server whose answers it writes down.
class TranslationTest : public DeviceTest {
protected:
    TranslationTest() : cache(folder + "/dev/") {
        BuildIn("English", Table(Language::English, "1", "Hello"));
        BuildIn("German", Table(Language::German, "1", "Hallo"));
        Resources::SetFolder(folder + "/assets");
    }
    ~TranslationTest() override {
        Resources::SetFolder(ASSETS_FOLDER);
        CultureInfo::SetCurrent({});
    }

    void BuildIn(const std::string& language, const std::string& bytes) const {
        DeviceFiles::CreateFolder(folder + "/assets");
        DeviceFiles::Write(folder + "/assets/localisation-" + language + ".bytes", bytes);
        Background::Finish();  // the game reads its own files from the disk, so it must be there by now
    }
    void Cache(const std::string& language, const std::string& bytes) const {
        DeviceFiles::CreateFolder(cache);
        DeviceFiles::Write(cache + language + ".bytes", bytes);
    }
    std::string GreetingAtStart(Language language) const {
        return LocalisationRepository(language, cache).GetTranslation("Greeting");
    }
    // Counts the downloads.
    void Serve(const std::string& version, const std::string& status, const std::string& body) {
        server.On("/texts/config-" + version + ".bytes", [=, this](auto&, const auto& send) {
            ++downloads;
            send("HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
        });
    }
    RoutineHandle Begin(LocalisationRepository& texts, const std::string& version) {
        auto info = protobuf::Make<ConfigInfo>();
        info->version = version;
        info->urlToDownload = server.Url("/texts");
        return runner.StartRoutine(texts.OnNewLocalisationReceived(info));
    }
    void Announce(LocalisationRepository& texts, const std::string& version) {
        const RoutineHandle routine = Begin(texts, version);
        EXPECT_TRUE(StepUntil([&] { return !routine.Running(); }));
    }

    const std::string cache;
    std::atomic<int> downloads = 0;
    TestServer server;
    RoutineOwner runner;
};

TEST_F(TranslationTest, ADamagedCachedTableIsReplaced) {
    const std::string good = Table(Language::German, "2", "Moin");
    Cache("German", good);
    EXPECT_EQ(GreetingAtStart(Language::German), "Moin");
    EXPECT_EQ(GreetingAtStart(Language::English), "Hello");
    for (const std::string& damaged : {good.substr(0, good.size() / 2), std::string("\xff\xff"), std::string()}) {
        Cache("German", damaged);
        LocalisationRepository texts(Language::German, cache);
        EXPECT_EQ(texts.GetTranslation("Greeting"), "Hallo");
        EXPECT_FALSE(DeviceFiles::Exists(cache + "German.bytes"));
        Serve("2", "200 OK", good);
        Announce(texts, "2");
        EXPECT_EQ(GreetingAtStart(Language::German), "Moin");
    }
}

TEST_F(TranslationTest, ATableOfAnOlderGameHidesNoTextOfANewerOne) {
    BuildIn("German", Table(Language::German, "5", Labels{{"Greeting", "Hallo"}, {"NewScreen", "Neu"}}));
    Cache("German", Table(Language::German, "3", "Moin"));
    LocalisationRepository texts(Language::German, cache);
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Moin");
    EXPECT_EQ(texts.GetTranslation("NewScreen"), "Neu");
    Serve("4", "200 OK", Table(Language::German, "4", "Tach"));
    Announce(texts, "4");
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Tach");
    EXPECT_EQ(texts.GetTranslation("NewScreen"), "Neu");
}

TEST_F(TranslationTest, WithoutItsTextsALanguageIsEnglish) {
    LocalisationRepository texts(Language::Thai, cache);
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Hello");
    EXPECT_EQ(texts.GetLanguage(), Language::Thai);  // so that the server announces those
}

TEST_F(TranslationTest, AnAnnouncedTableIsUsedAndKept) {
    BuildIn("MultiLanguage", Table(Language::MultiLanguage, "1", Labels{{"Greeting", "Hi"}, {"Name", "Tallowbay"}}));
    Serve("2.beta", "200 OK", Table(Language::German, "2.beta", "Moin"));
    LocalisationRepository texts(Language::English, cache);
    Announce(texts, "1.other");  // the same number: nothing new
    EXPECT_EQ(downloads, 0);
    Announce(texts, "2.beta");
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Moin");
    EXPECT_EQ(texts.GetTranslation("Name"), "Tallowbay");
    EXPECT_EQ(texts.GetLanguage(), Language::German);  // that of the table
    EXPECT_EQ(texts.GetCultureInfo().Format(int64_t{1234567}, "N0"), "1.234.567");
    Announce(texts, "2.beta");
    EXPECT_EQ(downloads, 1);

    const auto cached =
        protobuf::MessageReader::Read<TranslationConfiguration>(*DeviceFiles::Read(cache + "German.bytes"));
    EXPECT_EQ(cached->label.size(), 1u);  // without those of all languages
}

TEST_F(TranslationTest, WhatIsNotTheTableAnnouncedIsRefused) {
    const std::string good = Table(Language::English, "2", "Good day");
    const struct {
        const char *what, *status;
        std::string body;
    } cases[] = {
        {"an error with a table", "500 Internal Server Error", good},
        {"an error page", "200 OK", "<html>gone</html>"},
        {"nothing", "200 OK", ""},
        {"half", "200 OK", good.substr(0, good.size() - 3)},
        {"no version", "200 OK", Table(Language::English, "", "Bye")},
        {"no language of players", "200 OK", Table(Language::MultiLanguage, "2", "Bye")},
    };
    for (const auto& refused : cases) {
        SCOPED_TRACE(refused.what);
        Serve("2", refused.status, refused.body);
        LocalisationRepository texts(Language::English, cache);
        downloads = 0;
        Announce(texts, "2");
        EXPECT_EQ(texts.GetTranslation("Greeting"), "Hello");
        EXPECT_EQ(texts.GetVersion().num, 1);
        Announce(texts, "2");
        EXPECT_EQ(downloads, 1);  // not again in this run
        EXPECT_EQ(GreetingAtStart(Language::English), "Hello");
    }
}

TEST_F(TranslationTest, AnotherLanguageHasItsOwnTableOfTheSameVersion) {
    LocalisationRepository texts(Language::English, cache);
    Serve("2", "200 OK", Table(Language::English, "2", "Good day"));
    Announce(texts, "2");
    texts.SetLanguage(Language::German);
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Hallo");
    Serve("2", "200 OK", Table(Language::German, "2", "Moin"));
    Announce(texts, "2");
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Moin");
    texts.SetLanguage(Language::English);
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Good day");
}

TEST_F(TranslationTest, ATableAnnouncedAgainMeanwhileIsFetchedOnce) {
    Serve("2", "200 OK", Table(Language::English, "2", "Good day"));
    LocalisationRepository texts(Language::English, cache);
    const RoutineHandle first = Begin(texts, "2"), second = Begin(texts, "2");
    EXPECT_TRUE(StepUntil([&] { return !first.Running() && !second.Running(); }));
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Good day");
    EXPECT_EQ(downloads, 1);
}

TEST_F(TranslationTest, AChoiceDuringADownloadHolds) {
    std::atomic<bool> isAsked = false, mayAnswer = false;
    const std::string english = Table(Language::English, "2", "Good day");
    server.On("/texts/config-2.bytes", [&](auto&, const auto& send) {
        isAsked = true;
        while (!mayAnswer) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(english.size()) + "\r\n\r\n" + english);
    });
    LocalisationRepository texts(Language::English, cache);
    const RoutineHandle routine = Begin(texts, "2"), waiting = Begin(texts, "2");
    EXPECT_TRUE(StepUntil([&] { return isAsked.load(); }));
    texts.SetLanguage(Language::German);
    mayAnswer = true;
    EXPECT_TRUE(StepUntil([&] { return !routine.Running() && !waiting.Running(); }));
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Hallo");
    texts.SetLanguage(Language::English);
    Announce(texts, "2");
    EXPECT_EQ(texts.GetTranslation("Greeting"), "Good day");
}

// ---- Formats

TEST_F(TranslationTest, NumbersInTheWayOfTheLanguage) {
    const struct {
        double number;
        const char *format, *english, *german;
    } cases[] = {
        {1234567, "", "1234567", "1234567"},        {0.5, "", "0.5", "0,5"},
        {1234567, "N0", "1,234,567", "1.234.567"},  {-123456, "N0", "-123,456", "-123.456"},
        {1234.5, "N2", "1,234.50", "1.234,50"},     {-7.5, "00.0", "-07.5", "-07,5"},
        {1234.5, "#,##0.##", "1,234.5", "1.234,5"}, {7, "0.#", "7", "7"},
        {1234.5, "N", "1,234.50", "1.234,50"},      {1234.5, "F1", "1234.5", "1234,5"},
        {12.5, "P0", "1,250%", "1.250\xC2\xA0%"},
    };
    const CultureInfo english("en-US"), german("de-DE");
    for (const auto& one : cases) {
        EXPECT_EQ(english.Format(one.number, one.format), one.english) << one.format;
        EXPECT_EQ(german.Format(one.number, one.format), one.german) << one.format;
    }
    EXPECT_EQ(german.Format(std::numeric_limits<int64_t>::min(), "N0"), "-9.223.372.036.854.775.808");
    EXPECT_EQ(english.Format(int64_t{-5}, "D3"), "-005");
    for (const char* wrong : {"quite", "N99", "Nx", "D2"}) EXPECT_THROW(english.Format(1.5, wrong), NumberFormatError);
}

TEST_F(TranslationTest, AmountsInTheWayOfTheLanguage) {
    const struct {
        int64_t amount;
        const char *english, *german;
    } cases[] = {
        {9'999'999, "9,999,999", "9.999.999"},
        {12'399'999, "12.3M", "12,3M"},
        {-1'230'000'000, "-1.23B", "-1,23B"},
        {9'200'000'000'000'000'000, "9200000T", "9200000T"},
        {10'000'000, "10M", "10M"},
    };
    for (const Language language : {Language::English, Language::German}) {
        const LocalisationRepository texts(language);
        for (const auto& one : cases) {
            const char* expected = language == Language::English ? one.english : one.german;
            EXPECT_EQ(CurrencyHelper::FormatCurrencyAmount(one.amount), expected);
        }
    }
}

TEST_F(TranslationTest, ArgumentsStandWhereTheTextWantsThem) {
    const struct {
        const char *format, *text;
    } cases[] = {
        {"{1} of {0}", "7 of Ann"}, {"{0}{0}", "AnnAnn"}, {"{{{1}}}", "{7}"},     {"[{0,5}]", "[  Ann]"},
        {"[{0,-5}]", "[Ann  ]"},    {"{1:N1}", "7.0"},    {"{1,4:N1}!", " 7.0!"}, {"no argument", "no argument"},
    };
    for (const auto& one : cases) EXPECT_EQ(FormatText(one.format, {"Ann", 7}), one.text);
    EXPECT_EQ(FormatText("1 of {0}", {99999}), "1 of 99,999");
}

TEST_F(TranslationTest, AMistakeInATextIsReportedAndNotShown) {
    const struct {
        const char *format, *text;
    } cases[] = {
        {"{0} and {1}", "A and "},
        {"<color={1}>{0}</color>", "A"},
        {"<b>{0}</b> {1}", "<b>A</b> "},
        {"{0} {", "A {"},
        {"{0} } {}", "A } "},
        {"{0} {99999999999}", "A "},
        {"{0} {0,-2147483648}", "A {0,-2147483648}"},
        {"{0} {0:", "A {0:"},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(FormatText(one.format, {"A"}), one.text);
        ASSERT_EQ(errors.size(), 1u) << one.format;
        EXPECT_EQ(errors[0], "Incorrectly formatted string: \"" + std::string(one.format) + "\". Received 1: A, ");
        errors.clear();
    }
}

TEST_F(TranslationTest, PlayersChooseTheirNamesButNotTheLookOfTheText) {
    const auto shown = [](const std::string& text) {
        std::string letters;
        const MarkedText marked = ReadMarkup({.text = text, .style = std::make_shared<TextStyle>()});
        EXPECT_EQ(marked.allLooks.size() > 1, text.find("<size=90>") != text.npos);
        for (const char32_t letter : marked.characters) letters += static_cast<char>(letter);
        return letters;
    };
    for (const std::string name : {"<size=90>Ann", "</color>", "<", "a<b>c", "\xE2\x81\xA0<\xE2\x81\xA0<i>", "~{0}~"}) {
        std::string visible = name;
        for (size_t at; (at = visible.find("\xE2\x81\xA0")) != visible.npos;) visible.erase(at, 3);
        EXPECT_EQ(shown(FormatText("{0}{1}> won", {name, "color=red"})), visible + "color=red> won");
    }
    EXPECT_EQ(shown(FormatText("{0}!", {Markup{"<size=90>Ann"}})), "Ann!");

    const auto x = [](const TextItem& item) { return item.origin.x; };
    for (const char* name : {"דני", "\u202EBob", "Bob\u2067"}) {  // the marks turn what is behind them
        const std::string greeting = FormatText("{0} says ahoy!", {name});
        const TextRequest inChat{.text = greeting, .tags = false};
        const TextLayout layout = Fonts::LayOut(*Fonts::Shape(inChat), inChat);
        const auto words = layout.items.end() - 11;
        EXPECT_LT(x(layout.items[1]), x(*words)) << name;
        EXPECT_TRUE(std::ranges::is_sorted(words, layout.items.end(), {}, x)) << name;
    }
}

// ---- The game's own texts

TEST_F(TranslationTest, FormsForAmounts) {
    Resources::SetFolder(ASSETS_FOLDER);
    const LocalisationRepository english(Language::English), german(Language::German);
    const struct {
        int64_t amount;
        const char *english, *german;
    } cases[] = {
        {1, "Bingo Ball", "Bingokugel"}, {0, "Bingo Balls", "Bingokugeln"}, {25, "Bingo Balls", "Bingokugeln"}};
    for (const auto& one : cases) {
        EXPECT_EQ(english.GetCurrencyName(CurrencyType::BingoBall, one.amount), one.english) << one.amount;
        EXPECT_EQ(german.GetCurrencyName(CurrencyType::BingoBall, one.amount), one.german) << one.amount;
    }
    EXPECT_EQ(english.GetCurrencyName(CurrencyType::BingoBall), "Bingo Balls");
    EXPECT_EQ(english.GetQuantityDependentTranslation("Standard_All", 1), LocalisationRepository::INVALID);
    EXPECT_EQ(LocalisationRepository::GetEnum(CurrencyType::Energy), "CurrencyType_Energy_enum");
}

TEST_F(TranslationTest, ARangeHoldsItsEndsAndTheFirstOneWins) {
    auto table = protobuf::MessageReader::Read<TranslationConfiguration>(Table(Language::English, "1", ""));
    auto forms = protobuf::Make<QuantityDependentTranslationString>();
    forms->id = "Greeting";
    forms->defaultTranslation = "many";
    for (const auto& [first, last, text] : {std::tuple{1, 1, "one"}, {1, 4, "few"}, {10, 99, "some"}}) {
        TranslationQuantity& form = forms->quantities.Add();
        form.minValue = first;
        form.maxValue = last;
        form.translation = text;
    }
    table->quantityDependentTranslations.Put("Greeting", forms);
    BuildIn("English", protobuf::MessageWriter::ToBytes(*table));
    const LocalisationRepository texts(Language::English);
    const std::pair<int64_t, const char*> cases[] = {{0, "many"}, {1, "one"},   {2, "few"},   {4, "few"},
                                                     {5, "many"}, {10, "some"}, {99, "some"}, {100, "many"}};
    for (const auto& [amount, text] : cases) {
        EXPECT_EQ(texts.GetQuantityDependentTranslation("Greeting", amount), text) << amount;
    }
    EXPECT_EQ(texts.GetTranslation("Greeting"), "many");  // an empty label counts as none
}

}  // namespace
