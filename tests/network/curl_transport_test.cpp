/*
 * Runs the curl transport against real loopback sockets, with servers that reply wrongly, partly,
 * late or not at all. RawServer accepts and writes on a thread of its own, while the test's thread
 * moves the transport by running frames. Callbacks store what arrived, and the Subscription from
 * Send has to be kept until then, since ending it takes the request back. Name lookups pass
 * through a replaced getaddrinfo, which lets one test hold a lookup open for as long as it likes.
 */
#include "network/transport/curl_transport.h"

#include "base/json/json.h"
#include "base/time/device_clock.h"
#include "engine/scene/frame_loop.h"
#include "network/transport/http_listener.h"
#include "network/transport/request.h"
#include "tests/support/happens_soon.h"

#include <arpa/inet.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <netdb.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <semaphore>
#include <thread>

namespace {

// Starts at zero, so a lookup of the slow name blocks until a test releases it. The counter is
// atomic because the lookup may run on another thread than the test that reads it.
std::binary_semaphore nameServer{0};
std::atomic<int> openQuestions = 0;

}  // namespace

/// Takes the system's place: nobody knows "slow.example" before the test lets `nameServer` speak.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  // The name may be null, which a string_view must not be made from.
  if (name && std::string_view(name) == "slow.example") {
    ++openQuestions;
    nameServer.acquire();
    --openQuestions;
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the definition after this one, which is the system's. Calling getaddrinfo by
  // its name here would call this function again without end.
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return system(name, service, hints, found);
}

namespace velkor::network {
namespace {

using namespace std::chrono_literals;
using testing::AllOf;
using testing::HasSubstr;

/// From now on what arrives is dropped, and never acknowledged. Some systems let only root do that.
bool DropArrivals(int socket) {
  // A filter program of one instruction that returns 0, the number of bytes to keep of a packet,
  // so the whole packet is dropped. Acknowledgements from the peer are lost as well.
  sock_filter nothing{BPF_RET | BPF_K, 0, 0, 0};
  const sock_fprog filter{1, &nothing};
  return setsockopt(socket, SOL_SOCKET, SO_ATTACH_FILTER, &filter, sizeof filter) == 0;
}

/// Writes some bytes on each connection, whatever was asked. It hangs up after the last one, and otherwise when
/// something else is asked.
class RawServer {
 public:
  /// With a context it speaks TLS. With last words, it says these on one more connection first, which is dead from then
  /// on, as after a change of network.
  explicit RawServer(std::string reply, SSL_CTX* secure = nullptr, int connections = 1,
                     std::optional<std::string> lastWords = {})
      : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
    // Port 0 lets the system choose a free port, which getsockname reads back below for the
    // address.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket_, 1) != 0)
      throw std::runtime_error("no socket");
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    // Has no scheme, so that a test can put http, https or ftp before it.
    uri = fmt::format("127.0.0.1:{}/", ntohs(address.sin_port));
    // Starts last, when the socket listens and the address is written. The arguments are copied,
    // since the thread outlives the constructor, but the TLS context is held by pointer and must
    // outlive this server.
    thread_ = std::jthread([=, this] {
      if (secure) return ServeSecurely(secure);
      if (lastWords) LoseConnection(*lastWords);
      for (int left = connections; left > 0; --left) Serve(reply, left == 1);
    });
  }
  // The shutdowns wake a thread that is blocked in accept or recv, without which join would wait
  // forever. The descriptors are closed after the join, so that the thread can't touch a number
  // that has been given to something else.
  ~RawServer() {
    shutdown(socket_, SHUT_RDWR);
    if (connection_ >= 0) shutdown(connection_, SHUT_RDWR);  // the client may keep it for later
    thread_.join();
    close(socket_);
    if (connection_ >= 0) close(connection_);
    if (lost_ >= 0) close(lost_);
  }

  // Shuts down without closing: the serving thread's recv then returns, and that thread goes on to
  // the next connection itself.
  void HangUp() { shutdown(connection_, SHUT_RDWR); }

  std::string uri, received;

 private:
  // Reads one block of the request, writes the reply and waits. On the last connection it ends its
  // own side and reads until the client leaves. On an earlier one it waits for a single further
  // recv, which is the next request or a hang-up, and closes without an answer.
  void Serve(std::string_view reply, bool isLast) {
    const int connection = connection_ = accept(socket_, nullptr, nullptr);
    // Reached when the destructor shuts the listening socket down.
    if (connection < 0) return;
    char bytes[4096];
    if (const ssize_t size = recv(connection, bytes, sizeof bytes, 0); size > 0) received.assign(bytes, size);
    // send may take just a part of a large reply, so the rest is offered again. MSG_NOSIGNAL turns
    // a client that has already left into an error instead of a SIGPIPE that would end the test
    // program.
    while (!reply.empty()) {
      const ssize_t sent = send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
      if (sent <= 0) break;
      reply.remove_prefix(sent);
    }
    if (isLast) shutdown(connection, SHUT_WR);
    while (recv(connection, bytes, sizeof bytes, 0) > 0 && isLast) continue;  // hanging up first could lose the reply
    // Taking the number out of the field first keeps the destructor from closing the same
    // descriptor again.
    if (!isLast) close(connection_.exchange(-1));
  }

  // The filter is set before the words are sent, so the client can get them but nothing it sends
  // afterwards arrives. The descriptor stays open until the destructor, so the client isn't told
  // that the connection has ended.
  void LoseConnection(std::string_view lastWords) {
    lost_ = accept(socket_, nullptr, nullptr);
    char bytes[4096];
    recv(lost_, bytes, sizeof bytes, 0);
    DropArrivals(lost_);
    send(lost_, lastWords.data(), lastWords.size(), MSG_NOSIGNAL);
  }

  void ServeSecurely(SSL_CTX* context) {
    connection_ = accept(socket_, nullptr, nullptr);
    SSL* connection = SSL_new(context);
    SSL_set_fd(connection, connection_);
    // 19 is the length of the text: 15 for the status line and 4 for the two line ends. It is
    // written only if the client accepted the handshake.
    if (SSL_accept(connection) == 1) SSL_write(connection, "HTTP/1.1 200 OK\r\n\r\n", 19);
    // Leaves the descriptor open, as SSL_set_fd doesn't hand over its ownership; the destructor
    // closes it.
    SSL_free(connection);
    shutdown(connection_, SHUT_WR);
  }

  int socket_, lost_ = -1;
  // Atomic, since the serving thread sets it while the test's thread reads it in HangUp and in the
  // destructor.
  std::atomic<int> connection_ = -1;
  std::jthread thread_;
};

struct CurlTransportTest : testing::Test {
  FrameLoop frames;
  CurlTransport transport{frames};

  // Sends a request and moves the transport until its reply is there. The subscription lives
  // through the loop, as the request would otherwise be taken back. Without a reply the
  // expectation fails and an empty HttpReply is returned, so the caller can still go on.
  HttpReply Get(const Request& request) {
    std::optional<HttpReply> reply;
    Subscription sending = transport.Send(request, [&](HttpReply arrived) { reply = std::move(arrived); });
    EXPECT_TRUE(HappensSoon([&] {
      transport.WaitForArrivals(1s);
      frames.Run(0.01);
      return reply.has_value();
    }));
    return std::move(reply).value_or(HttpReply());
  }
};

TEST_F(CurlTransportTest, SendsWhatItWasGiven) {
  // A redirect has to be handed to the caller as it is, not followed. Its header is written
  // "Location" and looked up as "location", so the lookup must ignore case.
  RawServer server("HTTP/1.1 302 Found\r\nLocation: http://elsewhere.example/\r\nContent-Length: 2\r\n\r\nhi");
  Request request = Request::Post("http://" + server.uri + "a/b?c=%20", Json::Object({{"Bet", 5}}));
  const HttpReply reply = Get(request);
  EXPECT_EQ(reply.status, 302);
  EXPECT_EQ(reply.headers["location"], "http://elsewhere.example/");
  EXPECT_EQ(reply.body, "hi");
  // The compact body {"Bet":5} has 9 bytes, which the Content-Length must match.
  EXPECT_THAT(server.received,
              AllOf(HasSubstr("POST /a/b?c=%20 HTTP/1.1\r\n"), HasSubstr("\r\nAccept-Type: application/json\r\n"),
                    HasSubstr("\r\nContent-Length: 9\r\n"), HasSubstr("\r\n\r\n{\"Bet\":5}")));
}

TEST_F(CurlTransportTest, RefusesWhatIsNoReply) {
  const std::string ok = "HTTP/1.1 200 OK\r\n";
  // The size limit is tested twice: by a Content-Length of 52428800, which is too large before any
  // body comes, and by 17 MiB without a stated length, where it shows only as bytes arrive.
  const struct {
    std::string scheme, reply, error = {};  // libcurl words the others
  } cases[] = {
      {"http://", ""},
      {"http://", ok + "Content-Length: 10\r\n\r\nhalf"},
      {"http://", "SSH-2.0-OpenSSH\r\n"},
      {"http://", ok + "Content-Length: 52428800\r\n\r\n", "larger than 16777216 bytes"},
      {"http://", ok + "\r\n" + std::string(17 << 20, ' '), "larger than 16777216 bytes"},
      {"http://", ok + "A: " + std::string(1 << 20, 'a') + "\r\n\r\n"},
      {"http://",
       ok +
           [] {
             std::string lines;
             // Each number is padded to 300 characters, so the 900 lines come to 279790 bytes:
             // above the transport's own limit of 262144, but below the one of libcurl, whose
             // error would read differently.
             for (int i = 0; i < 900; ++i) lines += fmt::format("Name{}: {:300}\r\n", i, i);  // libcurl takes 300 kB
             return lines;
           }() +
           "\r\n",
       "headers are larger than 262144 bytes"},
      {"https://", "no handshake"},
      {"ftp://", ""},
  };
  for (const auto& [scheme, bytes, error] : cases) {
    SCOPED_TRACE(scheme + bytes.substr(0, 50));
    RawServer server(bytes);
    const HttpReply reply = Get(Request::Get(scheme + server.uri));
    EXPECT_EQ(reply.status, 0);
    EXPECT_NE(reply.error, "");
    EXPECT_THAT(reply.error, HasSubstr(error));
    // What did arrive, such as "half" of the 10 promised bytes, must not reach the caller as a
    // body.
    EXPECT_EQ(reply.body, "");
  }
}

TEST_F(CurlTransportTest, SendsARequestAgainWhoseKeptConnectionBreaks) {
  // The first of the two connections answers once, then reads the second request and closes
  // without a reply. The second 200 can therefore come only from sending the POST again on a new
  // connection.
  RawServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", nullptr, 2);
  const Request request = Request::Post("http://" + server.uri);
  EXPECT_EQ(Get(request).status, 200);
  EXPECT_EQ(Get(request).status, 200);
}

/// In real time, since it is the system that gives up a dead connection after 8 seconds.
TEST_F(CurlTransportTest, AfterAChangeOfNetworkItAsksAgainAndStillWaitsForASlowServer) {
  // A spare socket shows whether filters are allowed here, before any server depends on them.
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  const bool canDrop = DropArrivals(socket);
  close(socket);
  if (!canDrop) GTEST_SKIP() << "Only root may cut connections here.";
  const std::string reply = "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nhere";
  // Each server's first connection dies in another state: after a whole reply, before any byte,
  // and two bytes short of the end, with "he" of "here".
  RawServer kept(reply, nullptr, 1, reply), unanswered(reply, nullptr, 1, ""),
      halfAnswered(reply, nullptr, 1, reply.substr(0, reply.size() - 2));
  ManualClock clock;
  int slowRequests = 0, replies = 0;
  // The delay runs on the manual clock, so this reply can't come before the test advances it,
  // however long the other requests take.
  HttpListener slow(0, clock, [&](auto&) {
    ++slowRequests;
    return HttpListener::Reply{.body = "here", .delay = 1s};
  });
  const auto post = [&](const std::string& address) {
    return transport.Send(Request::Post("http://" + address), [&](const HttpReply& arrived) {
      ++replies;
      EXPECT_EQ(arrived.body, "here") << arrived.error;
    });
  };
  const auto waitFor = [&](int count) {
    EXPECT_TRUE(HappensSoon([&] {
      slow.Poll();
      transport.WaitForArrivals(100ms);
      frames.Run(1);
      return replies == count;
    }));
  };
  // Leaves a connection in the transport's keeping that is dead by now, which the next request to
  // the same address then meets.
  const Subscription first = post(kept.uri);
  waitFor(1);
  const Subscription others[] = {post(kept.uri), post(unanswered.uri), post(halfAnswered.uri),
                                 post(fmt::format("127.0.0.1:{}/", slow.Port()))};
  waitFor(4);
  clock.Advance(1s);
  waitFor(5);
  // The slow server was silent while the dead connections were given up, yet its request must not
  // have been sent twice.
  EXPECT_EQ(slowRequests, 1);
}

TEST_F(CurlTransportTest, TellsAtOnceWhenAServerHangsUpAfterLongWork) {
  RawServer server("");
  std::string error;
  const Subscription request =
      transport.Send(Request::Post("http://" + server.uri), [&](const HttpReply& reply) { error = reply.error; });
  // One frame of five seconds stands for the long work. The frames after it pass no time, so the
  // error has to come from the hang-up and not from more frame time running out.
  frames.Run(5);
  EXPECT_TRUE(HappensSoon([&] {
    frames.Run(0);
    return !error.empty();
  }));
  EXPECT_THAT(error, HasSubstr("Empty reply"));
}

TEST_F(CurlTransportTest, GivesUpAReplyThatBreaksOffEachTimeAfterASilence) {
  // Every reply promises 10 bytes and brings 4. The progress callback then hangs up, which makes
  // the server take the next connection.
  RawServer server("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf", nullptr, 11);
  int replies = 0;
  Request request = Request::Get("http://" + server.uri);
  request.onProgress = [&](size_t, size_t) {
    ++replies;
    server.HangUp();
  };
  std::string error;
  const Subscription sending = transport.Send(request, [&](const HttpReply& reply) { error = reply.error; });
  EXPECT_TRUE(HappensSoon([&] {
    frames.Run(5);
    return !error.empty();
  }));
  // The server has 11 connections to offer, so fewer than 10 replies mean that the transport
  // stopped by itself.
  EXPECT_LT(replies, 10);
}

TEST_F(CurlTransportTest, TellsHowFarALargeReplyHasCome) {
  constexpr size_t kSize = 17 << 20;
  RawServer server(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", kSize) + std::string(kSize, ' '));
  size_t last = 0;
  Request request = Request::Get("http://" + server.uri);
  // 17 MiB is above the 16 MiB at which RefusesWhatIsNoReply sees a reply refused, so this request
  // has to raise its own limit.
  request.largestReply = kSize;
  request.onProgress = [&](size_t received, size_t total) {
    // exchange returns the previous amount while storing the new one, so each report must be
    // larger than the one before.
    EXPECT_GT(received, std::exchange(last, received));
    EXPECT_EQ(total, kSize);
  };
  EXPECT_EQ(Get(request).body.size(), kSize);
  EXPECT_EQ(last, kSize);
}

TEST_F(CurlTransportTest, RefusesAServerThatNobodyVouchesFor) {
  const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
  const std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), &X509_free);
  const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free);
  // Valid from a minute ago until a minute from now, so its dates can't be why it is refused. It
  // is signed with its own key, and no known authority stands behind it.
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 60);
  X509_set_pubkey(certificate.get(), key.get());
  ASSERT_GT(X509_sign(certificate.get(), key.get(), EVP_sha256()), 0);
  ASSERT_EQ(SSL_CTX_use_certificate(context.get(), certificate.get()), 1);
  ASSERT_EQ(SSL_CTX_use_PrivateKey(context.get(), key.get()), 1);
  // Declared after the context, so that its thread has ended before the context is freed.
  RawServer server("", context.get());
  const HttpReply reply = Get(Request::Get("https://" + server.uri));
  EXPECT_EQ(reply.status, 0);
  EXPECT_THAT(reply.error, HasSubstr("certificate"));
}

TEST_F(CurlTransportTest, NoFrameWaitsForASlowNameServer) {
  setenv("no_proxy", "slow.example", 1);  // a proxy would look the name up
  Subscription request = transport.Send(Request::Get("http://slow.example/"), [](auto&&) {});
  EXPECT_TRUE(HappensSoon([&] {
    frames.Run(0.01);
    return openQuestions > 0;
  }));
  // Must return while the lookup is still blocked. The count of 1 below shows that the lookup was
  // neither finished nor waited for.
  request.End();
  EXPECT_EQ(openQuestions, 1);
  nameServer.release();
  // Waits until the lookup has left the replaced function, so that it doesn't reach into the next
  // test.
  EXPECT_TRUE(HappensSoon([] { return openQuestions == 0; }));
}

TEST_F(CurlTransportTest, AnEndedRequestIsNeverHeardOfAgain) {
  int replies = 0;
  Subscription requests[2];
  for (size_t i = 0; i < 2; ++i) {
    // Each callback ends the other request, so whichever fails first must silence the second, even
    // if that has failed too. A callback made inside Send would find no second request to end yet,
    // and both would reply.
    requests[i] = transport.Send(Request::Get("ftp://127.0.0.1/"), [&, i](auto&&) {  // fails at once
      ++replies;
      requests[1 - i].End();
    });
  }
  for (int frame = 0; frame < 10; ++frame) frames.Run(0.01);
  EXPECT_EQ(replies, 1);
}

}  // namespace
}  // namespace velkor::network
