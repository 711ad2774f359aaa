// Frames, and the connection that carries them over a real port.
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/device/Threads.h"
#include "engine/net/Http.h"
#include "tests/net/NetClient.h"

namespace {

TEST(Frames, AnySplitGivesTheSamePayloads) {
    EXPECT_EQ(NetworkEncoder::Encode("\x01\x02\x03"), std::string("\0\0\0\3\1\2\3", 7));
    EXPECT_EQ(NetworkEncoder::Encode(std::string(300, 'a')).substr(0, 4), std::string("\0\0\1\x2C", 4));
    const std::vector<std::string> payloads{"one", "", std::string(300, 'b'), "end"};
    std::string stream;
    for (const std::string& payload : payloads) stream += NetworkEncoder::Encode(payload);
    for (size_t split = 1; split < stream.size(); ++split) {
        NetworkDecoder decoder;
        std::vector<std::string> read;
        for (size_t at = 0; at < stream.size(); at += split) {
            decoder.Add(std::string_view(stream).substr(at, split));
            for (std::string payload; decoder.Next(payload);) read.push_back(payload);
        }
        ASSERT_EQ(read, payloads) << "in parts of " << split;
        EXPECT_FALSE(decoder.IsInsideFrame());
    }
    NetworkDecoder decoder;
    decoder.Add("\x80\0\0\0");
    std::string payload;
    decoder.Add(std::string_view("\0\0\0", 3));
    EXPECT_THROW(decoder.Next(payload), std::length_error);
}

class TransportTest : public testing::Test, protected ConnectionListener {
protected:
    void OnConnectingFailure(ConnectingFailure failure) override {
        told += failure == ConnectingFailure::SSLFailed ? "mistrust " : "failure ";
    }
    void OnConnected() override { told += "connected "; }
    void OnDisconnected() override { told += "disconnected "; }
    void OnReceived(const std::string& payload) override { told += payload.empty() ? "end " : "answer "; }
    void OnReceiveError(const std::string&) override { told += "error "; }

    std::string WaitFor(const std::string& last) {
        for (int i = 0; i < 20'000 && !told.ends_with(last + " "); ++i) {
            std::this_thread::sleep_for(std::chrono::microseconds(500));
            for (const auto& work : MainThread::TakePosted()) work();
        }
        return std::exchange(told, {});
    }

    const std::string folder = testing::TempDir() + "transport" + std::to_string(getpid());
    NetClient resources{"transport"};
    GameServer server;
    std::string told;
};

TEST_F(TransportTest, ItTellsWhatHappensOnceAndInOrder) {
    auto tcp = std::make_unique<TcpServer>(server);
    NetworkConfig config;
    config.port = tcp->Port();
    NetworkClient client(config, *this);
    client.SendAsync("lost");
    client.ConnectAsync(false);
    client.ConnectAsync(false);
    EXPECT_EQ(WaitFor("connected"), "connected ");
    client.SendAsync({});
    EXPECT_EQ(WaitFor("answer"), "answer ");
    client.ConnectAsync(true);  // nobody hears of the old one's end
    EXPECT_EQ(WaitFor("connected"), "connected ");
    client.Close(false);
    EXPECT_EQ(client.GetNetworkState(), NetworkState::Closed);
    client.Close(true);
    EXPECT_EQ(WaitFor("disconnected"), "disconnected ");
    client.ConnectAsync(false);
    WaitFor("connected");
    client.SendAsync({});
    WaitFor("answer");
    tcp.reset();
    EXPECT_EQ(WaitFor("disconnected"), "end disconnected ");
    client.ConnectAsync(false);
    EXPECT_EQ(WaitFor("failure"), "failure ");
}

TEST_F(TransportTest, WhoeverSpeaksAnotherLanguageEndsNothingButTheirOwnConnection) {
    const TcpServer tcp(server);
    NetworkConfig config;
    config.port = tcp.Port();
    NetworkClient client(config, *this);
    client.ConnectAsync(false);
    EXPECT_EQ(WaitFor("connected"), "connected ");
    HttpRequest browser("http://localhost:" + std::to_string(tcp.Port()));
    browser.Send(Unowned([this] { told += "browser "; }));
    EXPECT_EQ(WaitFor("browser"), "browser ");
    EXPECT_EQ(browser.Result(), HttpResult::ConnectionError);
    client.SendAsync({});
    EXPECT_EQ(WaitFor("answer"), "answer ");
}

TEST_F(TransportTest, TheBackupHostIsTriedAndOnlyACertificateForTheHostWillDo) {
    std::filesystem::create_directories(folder);
    const TcpServer::Certificate files{folder + "/certificate.pem", folder + "/key.pem"};
    const std::string make =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj "
        "/CN=localhost -addext subjectAltName=DNS:localhost -keyout " +
        files.key + " -out " + files.certificate + " 2>/dev/null";
    ASSERT_EQ(std::system(make.c_str()), 0);
    const TcpServer plain(server), secure(server, 0, files);
    const struct {
        const char *host, *backupHost;
        bool useSsl;
        std::string trusted;
        const char* told;
    } rows[] = {{"127.0.0.1", "", false, "", "connected answer "},
                {"127.0.0.99.invalid", "localhost", false, "", "connected answer "},
                {"localhost", "", true, files.certificate, "connected answer "},
                {"nowhere.invalid", "localhost", true, files.certificate, "connected answer "},
                {"127.0.0.1", "localhost", true, files.certificate, "mistrust "},
                {"localhost", "", true, "", "mistrust "}};
    for (const auto& row : rows) {
        SCOPED_TRACE(std::string(row.host) + " or " + row.backupHost);
        Http::SetCertificates(row.trusted);
        NetworkConfig config;
        config.host = row.host;
        config.backupHost = row.backupHost;
        config.useSsl = row.useSsl;
        config.port = row.useSsl ? secure.Port() : plain.Port();
        NetworkClient client(config, *this);
        client.ConnectAsync(false);
        std::string heard;
        for (int i = 0; i < 20'000 && heard.empty(); ++i) {
            std::this_thread::sleep_for(std::chrono::microseconds(500));
            for (const auto& work : MainThread::TakePosted()) work();
            heard = told;
        }
        if (client.IsConnected()) {
            client.SendAsync({});
            heard = WaitFor("answer");
        }
        told.clear();
        EXPECT_EQ(heard, row.told);
    }
    Http::SetCertificates("");
    std::filesystem::remove_all(folder);
}

}  // namespace
