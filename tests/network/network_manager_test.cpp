/*
 * Sends requests through a NetworkManager built from a written AppConfig.json and reads what the
 * fixture's server has received. An address is resolved against the configured endpoint, and the
 * Authorization header is expected just where the result stays with that endpoint. Requests to
 * other services keep the header they bring and get no configured one. The rest covers a reset
 * with a request in flight and headers with line breaks.
 */
#include "network/transport/network_manager.h"

#include "base/files.h"
#include "base/json/json.h"
#include "tests/network/network_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor::network {
namespace {

// Hands the reply out of the coroutine, as a Task<> has no result of its own. The pointer must
// stay valid until the task has ended.
Task<> CoKeep(Task<HttpReply> sending, HttpReply* reply) { *reply = co_await std::move(sending); }

// A relative address replaces what follows the last slash of the endpoint's path: "session" keeps
// "api" after ".../api/" but not after ".../api". With an empty endpoint, or plain http to a host
// that isn't the local machine, nothing is sent.
TEST_F(NetworkTest, CredentialsGoToTheConfiguredServerOnly) {
  const struct {
    std::string endpoint, uri, sentTo;  // nowhere when empty
    bool hasCredentials;
  } cases[] = {
      {"https://game.example/api/", "session", "https://game.example/api/session", true},
      {"https://game.example/api", "session", "https://game.example/session", true},
      {"https://game.example", "initial/?a=b/c", "https://game.example/initial/?a=b/c", true},
      {"https://game.example/api/?x=/y", "/session", "https://game.example/session", true},
      {"https://game.example/", "https://cdn.example/a", "https://cdn.example/a", false},
      {"https://game.example/", "http://game.example/a", "http://game.example/a", false},
      {"https://game.example/", "//other.example/a", "https://other.example/a", false},
      {"https://game.example/", "https://game.example.other/", "https://game.example.other/", false},
      {"https://game.example/", "https://game.example@other.example/", "https://game.example@other.example/", false},
      {"https://game.example/", "https://game.example\\@other.example/", "https://game.example\\@other.example/",
       false},
      {"http://127.0.0.1:8690/", "session", "http://127.0.0.1:8690/session", true},
      {"http://localhost/", "session", "http://localhost/session", true},
      {"http://[::1]:80/", "session", "http://[::1]:80/session", true},
      {"http://game.example/", "session", "", false},
      {"http://127.0.0.1.game.example/", "session", "", false},
      {"", "session", "", false},
  };
  TemporaryFolder content;
  for (const auto& [endpoint, uri, sentTo, hasCredentials] : cases) {
    SCOPED_TRACE(endpoint + " and " + uri);
    WriteFile(content / "AppConfig.json",
              Json::Object({{"NETWORK_ENDPOINT", endpoint}, {"NETWORK_HEADERS", Json::Object({{"x-game-id", "9"}})}})
                  .ToText());
    ConfigManager config(content.Path(), prefs);
    NetworkManager network(server, config, device, context->Runner(), Logger::Get("NETWORK"));
    server.requests.clear();
    HttpReply reply;
    // The call brings X-Game-ID 1 and the file x-game-id 9. Below, 9 is expected, so the
    // configured value wins whatever its capitals, even at addresses that get no Authorization.
    Run(CoKeep(network.CoSend(Request::Get(uri), {{"Authorization", "Token secret"}, {"X-Game-ID", "1"}}), &reply));
    if (sentTo.empty()) {
      EXPECT_TRUE(server.requests.empty());
      EXPECT_NE(reply.error, "");
      continue;
    }
    ASSERT_EQ(server.requests.size(), 1);
    EXPECT_EQ(server.requests[0].uri, sentTo);
    EXPECT_EQ(server.requests[0].headers["Authorization"], hasCredentials ? "Token secret" : "");
    EXPECT_EQ(server.requests[0].headers["X-Game-ID"], "9");
  }
}

TEST_F(NetworkTest, OtherServicesGetTheirOwnCredentialsOnly) {
  WriteFile(folder / "AppConfig.json", Json::Object({{"NETWORK_ENDPOINT", "https://game.example/"},
                                                     {"NETWORK_HEADERS", Json::Object({{"X-Key", "9"}})}})
                                           .ToText());
  ConfigManager config(folder.Path(), prefs);
  NetworkManager network(server, config, device, context->Runner(), Logger::Get("NETWORK"));
  HttpReply reply;
  // The http address comes last, so reply ends up with its error, and the one request received is
  // that of the https round.
  for (const char* scheme : {"https", "http"}) {
    Run(CoKeep(network.CoSendElsewhere(
                   Request::Get(fmt::format("{}://friends.example/me", scheme), {{"Authorization", "Bearer friend"}})),
               &reply));
  }
  EXPECT_THAT(reply.error, testing::HasSubstr("https"));
  ASSERT_EQ(server.requests.size(), 1);
  EXPECT_EQ(server.requests[0].headers["Authorization"], "Bearer friend");
  EXPECT_EQ(server.requests[0].headers["X-Key"], "");
}

TEST_F(NetworkTest, AResetEndsWhatIsInFlight) {
  // Without a reply the request stays in flight, so that it can end below through the reset.
  server.answers["heartbeat"] = [](auto&) { return std::nullopt; };
  NetworkManager& network = Get<NetworkManager>();
  HttpReply reply;
  TaskHandle sending = context->Runner().Start(CoKeep(network.CoSend(Request::Get("heartbeat"), {}), &reply));
  frames.RunFor(1);
  EXPECT_TRUE(sending.IsRunning());
  network.Reset();
  frames.RunFor(0.1);
  EXPECT_FALSE(sending.IsRunning());
  EXPECT_EQ(server.InFlight(), 0);
}

TEST(HttpHeadersTest, AValueCantBecomeAHeaderOfItsOwn) {
  HttpHeaders headers;
  // The line break would end the header early and make "X-Admin: yes" a line of its own, in the
  // value here and in the name below.
  EXPECT_THROW(headers.Set("X-QVA-ID", "1\r\nX-Admin: yes"), std::invalid_argument);
  EXPECT_THROW(headers.Set("X-Admin: yes\r\nX-QVA-ID", "1"), std::invalid_argument);
}

}  // namespace
}  // namespace velkor::network
