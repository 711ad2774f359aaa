#include "engine/net/Http.h"

#include <curl/curl.h>

#include "engine/device/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/net/Transfers.h"

const char* NameOf(HttpResult result) {
    constexpr const char* kNames[] = {"InProgress", "Success", "ConnectionError", "ProtocolError", "DataError"};
    return kNames[static_cast<int>(result)];
}

HttpRequest::HttpRequest(std::string url) : transfer(std::make_shared<HttpTransfer>()) {
    transfer->url = std::move(url);
}

HttpRequest& HttpRequest::operator=(HttpRequest&& other) noexcept {
    if (this != &other) {
        Cancel();
        transfer = std::move(other.transfer);
    }
    return *this;
}

HttpRequest::~HttpRequest() {
    Cancel();
}

void HttpRequest::Cancel() {
    if (!transfer) return;
    transfer->whenDone = {};
    transfer->cancelled = true;
    if (transfer->sent && !transfer->done) Transfers::Wake();
    transfer.reset();
}

void HttpRequest::AcceptOnlyHttps() {
    if (transfer) transfer->acceptsOnlyHttps = true;
}
void HttpRequest::SetLimit(size_t bytes) {
    if (transfer) transfer->limit = bytes;
}
void HttpRequest::Start(Action whenDone) {
    if (!transfer || transfer->sent) throw std::logic_error("an HTTP request is sent once");
    transfer->sent = true;
    transfer->whenDone = std::move(whenDone);
    Transfers::Start(transfer);
}
void HttpRequest::Send(Action whenDone) {
    Start(std::move(whenDone));
}
void HttpRequest::SendForPicture(Action whenDone) {
    if (transfer) transfer->kind = HttpTransfer::Picture;
    Start(std::move(whenDone));
}

HttpResult HttpRequest::Result() const {
    if (!transfer) return HttpResult::ConnectionError;
    return transfer->done ? transfer->result : HttpResult::InProgress;
}
float HttpRequest::Progress() const {
    return transfer ? transfer->progress.load() : 0;
}
int HttpRequest::Status() const {
    return IsDone() && transfer ? transfer->status : 0;
}
const std::string& HttpRequest::Error() const {
    static const std::string nothingAsked = "no request was sent", noEnd = "it takes too long";
    if (!transfer) return nothingAsked;
    return transfer->done ? transfer->error : noEnd;
}
const std::string& HttpRequest::Body() const {
    static const std::string none;
    return IsDone() && transfer ? transfer->body : none;
}
std::string HttpRequest::TakeBody() {
    return IsDone() && transfer ? std::exchange(transfer->body, {}) : std::string();
}
Sprite HttpRequest::Picture() const {
    if (Result() != HttpResult::Success || transfer->kind != HttpTransfer::Picture) return {};
    return Sprites::FromPng(transfer->body);
}

bool HttpRequest::Arrival::IsOver(void* arrival) {
    const auto& [request, endTime] = *static_cast<Arrival*>(arrival);
    return !request || request->IsDone() || Routines::Now() >= endTime;
}

std::string Http::Query(const Form& fields) {
    const auto escaped = [](const std::string& text) {
        const std::unique_ptr<char, void (*)(void*)> code(
            curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
        return std::string(code.get());
    };
    std::string query;
    for (const auto& [name, value] : fields) query += (query.empty() ? "" : "&") + escaped(name) + "=" + escaped(value);
    return query;
}

void Http::PostForm(const std::string& url, const Form& fields) {
    auto transfer = std::make_shared<HttpTransfer>();
    transfer->url = url;
    transfer->kind = HttpTransfer::Post;
    transfer->form = Query(fields);
    transfer->whenDone = Unowned([answer = transfer.get()] {  // the address may hold keys: it is not logged
        if (answer->result == HttpResult::Success) return;
        Log::Write(Log::Warning, "a form could not be posted: " + answer->error);
    });
    Transfers::Start(std::move(transfer));
}

void Http::Ping(const std::string& host, Callback<int> milliseconds) {
    const bool isBareIpv6 = std::count(host.begin(), host.end(), ':') > 1 && host.front() != '[';
    const bool hasPort = !isBareIpv6 && host.find(':', host.find(']') == host.npos ? 0 : host.find(']')) != host.npos;
    auto transfer = std::make_shared<HttpTransfer>();
    transfer->url = "http://" + (isBareIpv6 ? "[" + host + "]" : host) + (hasPort ? "" : ":443");
    transfer->kind = HttpTransfer::Ping;
    transfer->whenDone =
        Unowned([answer = transfer.get(), milliseconds] { milliseconds(answer->connectMilliseconds); });
    Transfers::Start(std::move(transfer));
}

bool Http::IsBusy() {
    return Transfers::AreUnderway();
}

void Http::SetCertificates(std::string pemFile) {
    Transfers::SetCertificates(std::move(pemFile));
}
