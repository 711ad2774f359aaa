#include "engine/net/Http.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include <jpeglib.h>

#include "engine/draw/Sprite.h"
#include "tests/device/DeviceTest.h"
#include "tests/device/TestServer.h"

namespace {

struct Owner : Tracked, RoutineOwner {};

class HttpTest : public DeviceTest {
protected:
    HttpTest() { setenv("no_proxy", "*", 1); }
    static void Wait(HttpRequest& request) {
        ASSERT_TRUE(StepUntil([&] { return request.IsDone(); }));
    }
};

TEST_F(HttpTest, EveryWayToEndIsToldApart) {
    TestServer server;
    server.On("/good", "200 OK", "whole");
    server.On("/missing", "404 Not Found", "no such page");
    server.On("/broken", "500 Oops", "");
    server.On("/cut", [](auto&, const auto& send) { send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this"); });
    server.On("/cut-at-once", [](auto&, const auto& send) { send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n"); });
    server.On("/silent", [](auto&, const auto&) {});
    server.On("/moved", [](auto&, const auto& send) {
        send("HTTP/1.1 302 Found\r\nLocation: /good\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    });
    const std::string secret = folder + "/secret";
    DeviceFiles::Write(secret, "nobody may read this");
    server.On("/to-a-file", [&](auto&, const auto& send) {
        send("HTTP/1.1 302 Found\r\nLocation: file://" + secret + "\r\nContent-Length: 0\r\n\r\n");
    });
    server.On("/for-ever", [](auto&, const auto& send) {
        send("HTTP/1.1 302 Found\r\nLocation: /for-ever\r\nContent-Length: 0\r\n\r\n");
    });
    int refused = 0;
    { refused = TestServer().Port(); }  // nobody listens there any more

    const struct {
        std::string url;
        HttpResult result;
        int status;
        std::string body;
    } cases[] = {
        {server.Url("/good"), HttpResult::Success, 200, "whole"},
        {server.Url("/moved"), HttpResult::Success, 200, "whole"},
        {server.Url("/missing"), HttpResult::ProtocolError, 404, "no such page"},
        {server.Url("/broken"), HttpResult::ProtocolError, 500, ""},
        {server.Url("/cut"), HttpResult::DataError, 200, "only this"},
        {server.Url("/cut-at-once"), HttpResult::DataError, 200, ""},
        {server.Url("/silent"), HttpResult::ConnectionError, 0, ""},
        {server.Url("/to-a-file"), HttpResult::ConnectionError, 302, ""},
        {server.Url("/for-ever"), HttpResult::ConnectionError, 302, ""},
        {"http://127.0.0.1:" + std::to_string(refused) + "/", HttpResult::ConnectionError, 0, ""},
        {"http://no-such-host.invalid/", HttpResult::ConnectionError, 0, ""},
        {"file://" + secret, HttpResult::ConnectionError, 0, ""},
        {"", HttpResult::ConnectionError, 0, ""},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.url);
        HttpRequest request(expected.url);
        request.Send();
        EXPECT_FALSE(request.IsDone());  // never in the frame that asks
        Wait(request);
        EXPECT_EQ(NameOf(request.Result()), std::string(NameOf(expected.result))) << request.Error();
        EXPECT_EQ(request.Status(), expected.status);
        EXPECT_EQ(request.Body(), expected.body);
        EXPECT_EQ(request.Error().empty(), expected.result == HttpResult::Success);
    }
}

// With and without a length told before.
TEST_F(HttpTest, AnAnswerThatIsTooLongBreaksOff) {
    TestServer server;
    std::atomic<int> brokenOff = 0;
    for (const char* head : {"", "Content-Length: 999999999\r\n"}) {
        server.On("/endless", [&, head](auto&, const auto& send) {
            send("HTTP/1.1 200 OK\r\n" + std::string(head) + "\r\n");
            while (send(std::string(1000, 'x'))) continue;
            ++brokenOff;
        });
        HttpRequest request(server.Url("/endless"));
        request.SetLimit(100'000);
        request.Send();
        Wait(request);
        EXPECT_EQ(NameOf(request.Result()), std::string("DataError"));
        EXPECT_EQ(request.Error(), "the answer is longer than 100000 bytes");
    }
    EXPECT_TRUE(StepUntil([&] { return brokenOff == 2; }));
    server.On("/just", "200 OK", std::string(100'000, 'x'));
    HttpRequest request(server.Url("/just"));
    request.SetLimit(100'000);
    request.Send();
    Wait(request);
    EXPECT_EQ(request.Body().size(), 100'000u);
}

TEST_F(HttpTest, ASlowAnswerShowsItsProgressAndStopsNoFrame) {
    TestServer server;
    std::atomic<int> wanted = 0;  // quarters
    server.On("/slow", [&](auto&, const auto& send) {
        send("HTTP/1.1 200 OK\r\nContent-Length: 4000\r\n\r\n");
        for (int sent = 0; sent < 4; ++sent) {
            while (wanted <= sent) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            send(std::string(1000, 'x'));
        }
    });
    HttpRequest request(server.Url("/slow"));
    request.Send();
    for (int quarter = 1; quarter <= 3; ++quarter) {
        wanted = quarter;
        EXPECT_TRUE(StepUntil([&] { return request.Progress() == static_cast<float>(quarter) / 4; }));
        const auto before = std::chrono::steady_clock::now();
        Frame();
        EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::milliseconds(50));
        EXPECT_FALSE(request.IsDone());
    }
    wanted = 4;
    Wait(request);
    EXPECT_EQ(request.TakeBody().size(), 4000u);
}

Routine Fetch(std::string url, std::vector<std::string>* seen) {
    HttpRequest request(url);
    request.Send();
    const HttpResult result = co_await request;
    seen->push_back(NameOf(result) + request.Body());
}

// Whoever has gone hears nothing, and a transfer that nobody wants breaks off.
TEST_F(HttpTest, NobodyIsCalledAfterItsEnd) {
    TestServer server;
    std::atomic<int> held = 0, brokenOff = 0;
    server.On("/good", "200 OK", "!");
    server.On("/endless", [&](auto&, const auto& send) {
        ++held;
        send("HTTP/1.1 200 OK\r\n\r\n");
        while (send(std::string(1000, 'x'))) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        ++brokenOff;
    });
    std::vector<std::string> seen;
    auto owner = std::make_unique<Owner>();
    Owner other;
    owner->StartRoutine(Fetch(server.Url("/endless"), &seen));
    other.StartRoutine(Fetch(server.Url("/good"), &seen));
    auto request = std::make_unique<HttpRequest>(server.Url("/endless"));
    request->Send(Unowned([&] { seen.push_back("called back"); }));
    HttpRequest ofTheOwner(server.Url("/good"));
    ofTheOwner.Send(Action(owner.get(), [&] { seen.push_back("called its owner"); }));
    while (held < 2) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    owner.reset();
    request.reset();
    EXPECT_TRUE(StepUntil([&] { return brokenOff == 2 && ofTheOwner.IsDone() && !seen.empty(); }));
    EXPECT_EQ(seen, std::vector<std::string>{"Success!"});
}

// With a transfer under way, a host being looked up, and a file still to be written.
TEST_F(HttpTest, TheProgramEndsAtOnceAndCleanly) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a process of its own, which runs this test up to here
    setenv("LAST_WORDS", (folder + "/last-words").c_str(), 0);
    const std::string file = std::getenv("LAST_WORDS");
    const auto before = std::chrono::steady_clock::now();
    const auto end = [&] {
        static TestServer& server = *new TestServer;
        static HttpRequest request(server.Url("/silent")), unknown("http://no-such-host.invalid/");
        server.On("/silent", [](auto&, const auto&) { std::this_thread::sleep_for(std::chrono::hours(1)); });
        request.Send();
        unknown.Send();
        DeviceFiles::WriteSoon({{file, std::string(20'000'000, 'x')}});
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        std::filesystem::remove_all(folder);  // its own one; the file goes to that of the test
        std::exit(7);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(7), "");
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(10));
    EXPECT_EQ(DeviceFiles::Read(file)->size(), 20'000'000u);
    unsetenv("LAST_WORDS");
}

TEST_F(HttpTest, AFormArrivesAsItWasWritten) {
    TestServer server;
    std::mutex lock;
    std::string received;
    server.On("/form", [&](const std::string& request, const auto& send) {
        std::lock_guard guard(lock);
        received = request;
        send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });
    Http::PostForm(server.Url("/form"), {{"name", "Åse & co"}, {"a=b", "1+1"}});
    ASSERT_TRUE(StepUntil([&] {
        std::lock_guard guard(lock);
        return !received.empty();
    }));
    EXPECT_TRUE(received.starts_with("POST "));
    EXPECT_TRUE(received.ends_with("\r\n\r\nname=%C3%85se%20%26%20co&a%3Db=1%2B1")) << received;
}

std::string MakeJpeg() {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = jpeg.image_height = 100;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<unsigned char> row(300);
    for (unsigned line = 0; line < 100; ++line) {
        for (unsigned i = 0; i < row.size(); ++i) row[i] = static_cast<unsigned char>(i * line);
        unsigned char* first = row.data();
        jpeg_write_scanlines(&jpeg, &first, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::string file(reinterpret_cast<char*>(bytes), size);
    free(bytes);
    return file;
}

TEST_F(HttpTest, APictureIsWholeOrADataError) {
    std::ifstream file(std::string(ASSETS_FOLDER) + "/../drawings/SlotMachine-0.png", std::ios::binary);
    const std::string png(std::istreambuf_iterator<char>(file), {});
    ASSERT_FALSE(png.empty());
    const std::string jpeg = MakeJpeg();
    TestServer server;
    const struct {
        std::string bytes;
        HttpResult result;
    } cases[] = {
        {png, HttpResult::Success},
        {jpeg, HttpResult::Success},
        {png.substr(0, png.size() / 2), HttpResult::DataError},
        {jpeg.substr(0, jpeg.size() / 2), HttpResult::DataError},
        {jpeg.substr(0, 20), HttpResult::DataError},
        {"<html>", HttpResult::DataError},
        {"", HttpResult::DataError},
    };
    for (const auto& expected : cases) {
        server.On("/picture", "200 OK", expected.bytes);
        HttpRequest request(server.Url("/picture"));
        request.SendForPicture();
        Wait(request);
        EXPECT_EQ(NameOf(request.Result()), std::string(NameOf(expected.result))) << request.Error();
        EXPECT_EQ(bool(request.Picture()), expected.result == HttpResult::Success);
    }
}

TEST_F(HttpTest, IPv6AndPing) {
    std::unique_ptr<TestServer> server;
    try {
        server = std::make_unique<TestServer>(true);
    } catch (const std::exception&) {
        GTEST_SKIP() << "this machine has no IPv6";
    }
    server->On("/six", "200 OK", "6");
    HttpRequest request(server->Url("/six"));
    request.Send();
    Wait(request);
    EXPECT_EQ(request.Body(), "6");

    const std::string port = std::to_string(server->Port());
    std::optional<int> reached, refused;
    Http::Ping("[::1]:" + port, Unowned([&](int milliseconds) { reached = milliseconds; }));
    Http::Ping("127.0.0.1:" + port, Unowned([&](int milliseconds) { refused = milliseconds; }));
    ASSERT_TRUE(StepUntil([&] { return reached && refused; }));
    EXPECT_GE(*reached, 0);
    EXPECT_LT(*reached, 1000);
    EXPECT_EQ(*refused, -1);
}

// A server with a certificate of its own making, for "localhost" only.
class TlsServer {
public:
    explicit TlsServer(const std::string& folder) : certificate(folder + "/certificate.pem") {
        const std::string key = folder + "/key.pem";
        Run({"openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:prime256v1", "-nodes", "-days",
             "2", "-subj", "/CN=localhost", "-addext", "subjectAltName=DNS:localhost", "-keyout", key, "-out",
             certificate});
        int status = 0;
        waitpid(process, &status, 0);
        Run({"openssl", "s_server", "-www", "-accept", "0", "-key", key, "-cert", certificate}, folder + "/log");
        for (int tries = 0; port.empty() && tries < 500; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            std::ifstream log(folder + "/log");
            for (std::string line; std::getline(log, line);) {
                if (line.starts_with("ACCEPT ") && !log.eof()) port = line.substr(line.rfind(':') + 1);
            }
        }
    }
    ~TlsServer() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }
    const std::string certificate;
    std::string port;

private:
    void Run(std::vector<std::string> words, const std::string& output = "/dev/null") {
        std::vector<char*> arguments;
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
        posix_spawn_file_actions_addopen(&files, 1, output.c_str(), O_WRONLY | O_CREAT, 0600);
        posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
        if (posix_spawnp(&process, "openssl", &files, nullptr, arguments.data(), environ) != 0) process = -1;
        posix_spawn_file_actions_destroy(&files);
    }
    pid_t process = -1;
};

TEST_F(HttpTest, OnlyATrustedCertificateForTheRightHostWillDo) {
    const TlsServer server(folder);
    ASSERT_FALSE(server.port.empty());
    const struct {
        std::string host, trusted;
        HttpResult result;
    } cases[] = {
        {"localhost", "", HttpResult::ConnectionError},
        {"localhost", server.certificate, HttpResult::Success},
        {"127.0.0.1", server.certificate, HttpResult::ConnectionError},
    };
    for (const auto& expected : cases) {
        Http::SetCertificates(expected.trusted);
        HttpRequest request("https://" + expected.host + ":" + server.port + "/");
        request.Send();
        Wait(request);
        EXPECT_EQ(NameOf(request.Result()), std::string(NameOf(expected.result))) << request.Error();
    }
    Http::SetCertificates("");
}

}  // namespace
