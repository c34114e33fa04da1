#include "network/transport/curl_transport.h"

#include "base/text/text.h"
#include "engine/scene/frame_loop.h"
#include "network/transport/request.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <cstdlib>

namespace velkor::network {

namespace {

/// A connection on which the other side acknowledges nothing for so long is dead: the device has changed its network,
/// or slept. By itself the system notices that after 16 minutes.
constexpr unsigned kLongestSilence = 8000;  // milliseconds
/// A request that has heard nothing for longer may be on a dead connection, so others to that server take a new one. If
/// it fails then without reaching the server, the network has gone and may come back, so it is sent again for as long
/// as its caller waits.
constexpr double kUsualSilence = 4;  // seconds
/// A reply that breaks off more often after such a silence does so each time, whatever the network.
constexpr int kMostBrokenReplies = 3;

constexpr size_t kLongestScheme = std::string_view("https://").size();

/// Whether a request can only end so when it has reached a server or a gateway, even if that has hung up without a
/// word.
bool IsOfServer(CURLcode result) {
  return result == CURLE_OK || result == CURLE_GOT_NOTHING || result == CURLE_HTTP2_STREAM ||
         result == CURLE_PEER_FAILED_VERIFICATION;
}

}  // namespace

/// All requests in flight. It stays for as long as somebody holds one of them.
class CurlTransport::Connections final : public RefCounted {
 public:
  explicit Connections(const FrameClock& clock) : clock_(clock), multi_(curl_multi_init()) {}
  ~Connections() override { curl_multi_cleanup(multi_); }

  void Add(Shared<Exchange> exchange);
  void Remove(const Exchange& exchange);
  void Poll();
  void Wait(int milliseconds);
  void Close();
  double Now() const { return clock_.RealTime(); }

 private:
  const FrameClock& clock_;
  CURLM* multi_;
  double nextAttempt_ = 0;
  std::vector<Shared<Exchange>> active_;
};

class CurlTransport::Exchange final : public Endable {
 public:
  Exchange(Shared<Connections> connections, const Request& request, std::function<void(HttpReply)> done)
      : connections_(std::move(connections)),
        lastSign_(connections_->Now()),
        server_(request.uri.substr(0, request.uri.find('/', kLongestScheme))),
        body_(request.postData.value_or("")),
        largestReply_(request.largestReply),
        onProgress_(request.onProgress),
        done_(std::move(done)) {
    SetRequest(request);
    SetLimits();
    curl_easy_setopt(easy_, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy_, CURLOPT_ERRORBUFFER, errorText_);
    curl_easy_setopt(easy_, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy_, CURLOPT_WRITEFUNCTION, &TakeBody);
    curl_easy_setopt(easy_, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(easy_, CURLOPT_HEADERFUNCTION, &TakeHeader);
  }
  ~Exchange() override {
    curl_easy_cleanup(easy_);
    curl_slist_free_all(headerLines_);
  }

  CURL* Easy() const { return easy_; }

  void End() override {
    if (!done_) return;
    done_ = nullptr;
    connections_->Remove(*this);
  }

  /// Not while the library calls back: then nobody may end a request.
  void TellProgress() {
    if (!done_ || !onProgress_ || received_.size() == told_) return;
    told_ = received_.size();
    curl_off_t total = 0;
    curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    onProgress_(told_, static_cast<size_t>(std::max<curl_off_t>(total, 0)));
  }

  /// Only requests to the same server may share a connection.
  const std::string& Server() const { return server_; }
  bool IsSilent() const { return connections_->Now() - lastSign_ > kUsualSilence; }
  /// False if that would go on for ever.
  bool BeginAgain() {
    if (!received_.empty() && ++brokenReplies_ > kMostBrokenReplies) return false;
    headers_.clear();
    headerSize_ = 0;
    received_.clear();
    told_ = 0;
    return true;
  }

  void Finish(CURLcode result) {
    if (!done_) return;
    HttpReply reply;
    if (result == CURLE_OK) {
      long status = 0;
      curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
      reply.status = static_cast<int>(status);
      reply.headers = HttpHeaders(std::move(headers_));
      reply.body = std::move(received_);
    } else if (result == CURLE_FILESIZE_EXCEEDED || received_.size() > largestReply_) {
      reply.error = fmt::format("the reply is larger than {} bytes", largestReply_);
    } else if (headerSize_ > kLargestHeaders) {
      reply.error = fmt::format("the reply's headers are larger than {} bytes", kLargestHeaders);
    } else if (result == CURLE_OUT_OF_MEMORY) {
      reply.error = "a header of the reply is too long";  // or memory is short, but then little else would run
    } else {
      reply.error = errorText_[0] ? errorText_ : curl_easy_strerror(result);
    }
    std::exchange(done_, nullptr)(std::move(reply));
  }

 private:
  void SetRequest(const Request& request) {
    curl_easy_setopt(easy_, CURLOPT_URL, request.uri.c_str());
    if (request.postData || request.method == HttpMethod::Post || request.method == HttpMethod::Put) {
      curl_easy_setopt(easy_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body_.size()));
      curl_easy_setopt(easy_, CURLOPT_POSTFIELDS, body_.c_str());
    }
    if (request.method == HttpMethod::Put) curl_easy_setopt(easy_, CURLOPT_CUSTOMREQUEST, "PUT");
    if (request.method == HttpMethod::Delete) curl_easy_setopt(easy_, CURLOPT_CUSTOMREQUEST, "DELETE");
    AddHeaderLine("Expect:");  // no 100-continue handshake
    for (const auto& [name, value] : request.headers) AddHeaderLine(value.empty() ? name + ";" : name + ": " + value);
    curl_easy_setopt(easy_, CURLOPT_HTTPHEADER, headerLines_);
  }
  void AddHeaderLine(const std::string& line) { headerLines_ = curl_slist_append(headerLines_, line.c_str()); }

  void SetLimits() {
    curl_easy_setopt(easy_, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy_, CURLOPT_QUICK_EXIT, 1L);          // ending a request doesn't wait for a slow name server
    curl_easy_setopt(easy_, CURLOPT_BUFFERSIZE, 512L << 10);  // a frame takes a hundred times that at most
    curl_easy_setopt(easy_, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy_, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(largestReply_));
    curl_easy_setopt(easy_, CURLOPT_ACCEPT_ENCODING, "");  // all encodings that the library supports
    curl_easy_setopt(easy_, CURLOPT_SOCKOPTFUNCTION, &LimitSilence);
    curl_easy_setopt(easy_, CURLOPT_TCP_KEEPALIVE, 1L);  // has something to acknowledge while a slow server works
    curl_easy_setopt(easy_, CURLOPT_TCP_KEEPIDLE, 2L);
    curl_easy_setopt(easy_, CURLOPT_TCP_KEEPINTVL, 1L);
    const char* others = std::getenv("no_proxy");
    const std::string noProxy = std::string("localhost,127.0.0.0/8,::1,") + (others ? others : "");
    curl_easy_setopt(easy_, CURLOPT_NOPROXY, noProxy.c_str());
  }

  static int LimitSilence(void*, curl_socket_t socket, curlsocktype) {
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &kLongestSilence, sizeof kLongestSilence);
    return CURL_SOCKOPT_OK;
  }

  static size_t TakeBody(const char* data, size_t, size_t size, Exchange* self) {
    self->lastSign_ = self->connections_->Now();
    self->received_.append(data, size);
    return self->received_.size() > self->largestReply_ ? 0 : size;  // 0 ends the transfer
  }

  static size_t TakeHeader(const char* data, size_t, size_t size, Exchange* self) {
    const std::string_view line(data, size);
    self->lastSign_ = self->connections_->Now();
    self->headerSize_ += size;
    if (line.starts_with("HTTP/")) {
      self->headers_.clear();  // those before belong to an interim reply
    } else if (const size_t colon = line.find(':'); colon != line.npos) {
      self->headers_.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
    }
    return self->headerSize_ > kLargestHeaders ? 0 : size;
  }

  Shared<Connections> connections_;
  double lastSign_;  // of the server
  const std::string server_;
  CURL* easy_ = curl_easy_init();
  curl_slist* headerLines_ = nullptr;
  const std::string body_;
  const size_t largestReply_;
  const std::function<void(size_t, size_t)> onProgress_;
  std::function<void(HttpReply)> done_;
  std::vector<HttpHeaders::Entry> headers_;
  size_t headerSize_ = 0;
  std::string received_;
  size_t told_ = 0;  // of these bytes
  int brokenReplies_ = 0;
  char errorText_[CURL_ERROR_SIZE] = {};
};

void CurlTransport::Connections::Add(Shared<Exchange> exchange) {
  const bool isConnectionInDoubt = std::ranges::any_of(active_, [&](const Shared<Exchange>& active) {
    return active->IsSilent() && active->Server() == exchange->Server();
  });
  curl_easy_setopt(exchange->Easy(), CURLOPT_FRESH_CONNECT, isConnectionInDoubt ? 1L : 0L);
  curl_multi_add_handle(multi_, exchange->Easy());
  active_.push_back(std::move(exchange));
  int running = 0;
  curl_multi_perform(multi_, &running);  // the request goes out now, so the reply may be there in the next frame
}

void CurlTransport::Connections::Remove(const Exchange& exchange) {
  curl_multi_remove_handle(multi_, exchange.Easy());
  std::erase_if(active_, [&](const Shared<Exchange>& active) { return active.Get() == &exchange; });
}

void CurlTransport::Connections::Poll() {
  if (active_.empty()) return;
  if (Now() >= nextAttempt_) {
    nextAttempt_ = Now() + 1;
    // Those whose network had gone. The others are under way, and the library ignores them.
    for (const auto& exchange : active_) curl_multi_add_handle(multi_, exchange->Easy());
  }
  int running = 0;
  curl_multi_perform(multi_, &running);
  for (const auto& exchange : std::vector(active_)) exchange->TellProgress();
  std::vector<std::pair<Shared<Exchange>, CURLcode>> finished;
  for (int left = 0; const CURLMsg* message = curl_multi_info_read(multi_, &left);) {
    Exchange* exchange = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
    const CURLcode result = message->data.result;
    if (!IsOfServer(result) && exchange->IsSilent() && exchange->BeginAgain()) {
      curl_multi_remove_handle(multi_, exchange->Easy());
      curl_easy_setopt(exchange->Easy(), CURLOPT_FRESH_CONNECT, 1L);  // kept ones may be dead, too
    } else {
      finished.emplace_back(exchange, result);
    }
  }
  for (const auto& [exchange, result] : finished) Remove(*exchange);
  for (const auto& [exchange, result] : finished) exchange->Finish(result);  // may send others or end them
}

void CurlTransport::Connections::Wait(int milliseconds) {
  int running = 0;
  curl_multi_perform(multi_, &running);
  const bool hasFinishedOnes = static_cast<size_t>(running) < active_.size();
  if (!hasFinishedOnes) curl_multi_poll(multi_, nullptr, 0, milliseconds, nullptr);
}

void CurlTransport::Connections::Close() {
  while (!active_.empty()) Shared<Exchange>(active_.back())->End();
}

CurlTransport::CurlTransport(FrameLoop& frames) {
  static const CURLcode kReady = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (kReady != CURLE_OK) throw std::runtime_error(curl_easy_strerror(kReady));
  connections_ = Shared(new Connections(frames.Clock()));
  polling_ = frames.At(FrameStep::Network).AddListener([this] { connections_->Poll(); });
}

CurlTransport::~CurlTransport() { connections_->Close(); }

Subscription CurlTransport::Send(const Request& request, std::function<void(HttpReply)> done) {
  Shared exchange(new Exchange(connections_, request, std::move(done)));
  connections_->Add(exchange);
  return Subscription(Shared<Endable>(exchange));
}

void CurlTransport::WaitForArrivals(std::chrono::milliseconds longest) {
  connections_->Wait(static_cast<int>(longest.count()));
}

}  // namespace velkor::network
