#include "engine/net/TcpLink.h"

#include <curl/curl.h>

#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/net/Transfers.h"

namespace {

constexpr int kPollMilliseconds = 1000;  // whatever matters wakes the thread at once
constexpr size_t kChunk = 65536;

bool IsMistrust(CURLcode code) {
    return code == CURLE_SSL_CONNECT_ERROR || code == CURLE_PEER_FAILED_VERIFICATION || code == CURLE_SSL_CERTPROBLEM ||
           code == CURLE_SSL_CACERT_BADFILE || code == CURLE_SSL_ISSUER_ERROR || code == CURLE_SSL_CIPHER;
}

// The HTTP library does what is hard in connecting: names, both kinds of addresses, TLS and whom to trust.
class TcpLink final : public NetworkLink {
public:
    TcpLink(const NetworkConfig& config, const NetworkClient::Events& events)
        : config(config),
          certificates(Transfers::Certificates()),
          events(events),
          multi(curl_multi_init()),
          thread([this] { Run(); }) {}
    ~TcpLink() override {
        closing = true;
        curl_multi_wakeup(multi);
        thread.join();
        Disconnect();
        curl_multi_cleanup(multi);
    }

    void Send(std::string bytes) override {
        {
            std::lock_guard guard(lock);
            arriving.push_back(std::move(bytes));
        }
        curl_multi_wakeup(multi);
    }

private:
    void Run() {
        const std::string hosts[] = {config.host, config.backupHost.empty() ? config.host : config.backupHost};
        for (const std::string& host : hosts) {
            const CURLcode code = Connect(host);
            if (closing) return;
            if (code == CURLE_OK) {
                events.Connected();
                return Exchange();
            }
            Disconnect();
            if (IsMistrust(code)) return events.Failed(ConnectingFailure::SSLFailed, Describe(code));
        }
        events.Failed(ConnectingFailure::TimeOut, Describe(CURLE_COULDNT_CONNECT));
    }

    CURLcode Connect(const std::string& host) {
        const bool isBareIpv6 = std::count(host.begin(), host.end(), ':') > 1 && host.front() != '[';
        const std::string url = (config.useSsl ? "https://" : "http://") + (isBareIpv6 ? "[" + host + "]" : host) +
                                ":" + std::to_string(config.port);
        easy = curl_easy_init();
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        set(CURLOPT_URL, url.c_str());
        set(CURLOPT_CONNECT_ONLY, 1L);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(config.tcpConnectingTimeoutSeconds));
        set(CURLOPT_TCP_NODELAY, config.tcpNoDelay ? 1L : 0L);
        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        set(CURLOPT_SSL_ENABLE_ALPN, 0L);  // this is no HTTP
        if (!certificates.empty()) set(CURLOPT_CAINFO, certificates.c_str());
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // a name that is still being looked up holds nobody up
        set(CURLOPT_ERRORBUFFER, error);
        curl_multi_add_handle(multi, easy);
        while (!closing) {
            int count = 0;
            curl_multi_perform(multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
                if (message->msg == CURLMSG_DONE) return message->data.result;
            }
            curl_multi_poll(multi, nullptr, 0, kPollMilliseconds, nullptr);
        }
        return CURLE_ABORTED_BY_CALLBACK;
    }

    void Exchange() {
        curl_socket_t socket = CURL_SOCKET_BAD;
        curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
        std::string chunk(kChunk, '\0');
        while (!closing) {
            size_t count = 0;
            CURLcode code = curl_easy_recv(easy, chunk.data(), chunk.size(), &count);
            if (code == CURLE_OK && count == 0) return events.Ended({});
            if (code == CURLE_OK) {
                events.Received(chunk.substr(0, count));
                continue;
            }
            if (code == CURLE_AGAIN) code = SendArriving();
            if (code != CURLE_OK && code != CURLE_AGAIN) return events.Ended(Describe(code));
            curl_waitfd wait{socket, CURL_WAIT_POLLIN, 0};
            if (code == CURLE_AGAIN) wait.events |= CURL_WAIT_POLLOUT;
            curl_multi_poll(multi, &wait, 1, kPollMilliseconds, nullptr);
        }
        SendArriving();  // the last words, as far as the network takes them at once
    }

    // CURLE_AGAIN: the network takes no more at the moment.
    CURLcode SendArriving() {
        while (true) {
            if (sent == sending.size()) {
                std::lock_guard guard(lock);
                sending.clear();
                sent = 0;
                if (arriving.empty()) return CURLE_OK;
                sending = std::move(arriving.front());
                arriving.pop_front();
                lastProgress = std::chrono::steady_clock::now();
            }
            size_t count = 0;
            const CURLcode code = curl_easy_send(easy, sending.data() + sent, sending.size() - sent, &count);
            const auto now = std::chrono::steady_clock::now();
            if (code == CURLE_AGAIN) {
                const bool isStuck = now - lastProgress > std::chrono::seconds(config.tcpSendTimeoutSeconds);
                return isStuck ? CURLE_OPERATION_TIMEDOUT : code;
            }
            if (code != CURLE_OK) return code;
            sent += count;
            lastProgress = now;
        }
    }

    void Disconnect() {
        if (!easy) return;
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(std::exchange(easy, nullptr));
    }

    std::string Describe(CURLcode code) const { return *error ? error : curl_easy_strerror(code); }

    const NetworkConfig config;
    const std::string certificates;
    const NetworkClient::Events events;
    CURLM* const multi;
    CURL* easy = nullptr;  // the thread's own, as the next four
    char error[CURL_ERROR_SIZE] = "";
    std::string sending;
    size_t sent = 0;
    std::chrono::steady_clock::time_point lastProgress;

    std::mutex lock;
    std::deque<std::string> arriving;
    std::atomic<bool> closing = false;
    std::thread thread;  // last: it uses all the others
};

}  // namespace

std::unique_ptr<NetworkLink> MakeTcpLink(const NetworkConfig& config, const NetworkClient::Events& events) {
    return std::make_unique<TcpLink>(config, events);
}
