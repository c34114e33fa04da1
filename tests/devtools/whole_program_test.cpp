// The whole game and its server, played through the automation.

#include "base/files.h"
#include "config/documents/yendra_active_cache.h"
#include "devtools/automation/automation_server.h"
#include "network/account/stored_credentials.h"
#include "network/transport/curl_transport.h"
#include "network/transport/request.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_auth_flow_controller.h"
#include "tests/support/happens_soon.h"
#include "tests/support/simulated_program.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using testing::HasSubstr;

// Plays the game only through HTTP requests to its automation server. The constructor needs this
// order: the server takes the running program's root, and the first WaitFor needs both the server
// and the connection.
struct WholeProgramTest : testing::Test, SimulatedProgram {
  WholeProgramTest() : SimulatedProgram({.seed = 1}) {
    edition = "social";
    StartProgram();
    automation.emplace(*engine, program->Root(), 0);
    connection.emplace(engine->frames);
    EXPECT_TRUE(WaitFor("/q/scene//LobbyView")) << Ask("/scene");
    Play(3);  // until the screen takes taps
  }

  void Play(double seconds) {
    // Counts in thirtieths of a second but advances 33 ms a step, so half a second is about 15
    // steps, or 495 ms of game time.
    for (double time = 0; time < seconds; time += 1.0 / 30) Advance(std::chrono::milliseconds(33));
  }
  /// Takes frames but no time, however late the system delivers the reply.
  std::string Ask(std::string_view path, std::string body = {}) {
    const std::string url = automation->Url();
    // The address ends in "/?" and a query with the token. The path replaces that ending, and the
    // token travels in the header instead.
    auto request = network::Request::Get(url.substr(0, url.find("/?")) + std::string(path),
                                         {{"Authorization", "Bearer " + Token()}});
    // An empty body means a GET, so a POST without content cannot be sent this way.
    if (!body.empty()) {
      request.method = network::HttpMethod::Post;
      request.postData = std::move(body);
    }
    std::optional<network::HttpReply> answer;
    // The subscription has to be held until the wait is over. Declared after the answer, it is
    // also destroyed before the variable that its callback writes to.
    const Subscription call = connection->Send(request, [&](auto reply) { answer = std::move(reply); });
    const bool isAnswered = HappensSoon([&] {
      engine->frames.Run(0);
      return answer.has_value();
    });
    // This text is neither empty nor the start of a list, so a lost reply fails the comparisons
    // below and counts as not found in WaitFor.
    return isAnswered ? answer->body : "no answer";
  }
  std::string Token() const { return automation->Url().substr(automation->Url().find('=') + 1); }
  /// Whether the query finds anything within a minute.
  bool WaitFor(std::string_view query) {
    // 120 tries half a second apart make a minute of game time. A list with entries starts with a
    // bracket and a line break, while an empty one is "[]" and a line break.
    for (int i = 0; i < 120; ++i) {
      if (Ask(query).starts_with("[\n")) return true;
      Play(0.5);
    }
    return false;
  }

  std::optional<AutomationServer> automation;
  std::optional<network::CurlTransport> connection;
};

TEST_F(WholeProgramTest, ADeepLinkKeepsItsQueryButNotTheToken) {
  const std::string token = Token();
  // Drops the lines logged so far, so that only those caused by the link are searched for the
  // token.
  log.Take();
  Ask("/deeplink/dunmarrow://open?deeplink=Coupon&token=" + token + "&actionid=HEATHER");
  for (const LogCapture::Line& line : log.Take()) EXPECT_THAT(line.text, testing::Not(HasSubstr(token)));
  EXPECT_TRUE(WaitFor("/q/scene//CurrencyAwardsDialog"));
}

TEST_F(WholeProgramTest, ACardIsTappedAndItsGameOpens) {
  // The escapes %5B and %5D are square brackets. Finding no spin button now makes the same query
  // further down a proof that the game has opened.
  EXPECT_EQ(Ask("/q/scene//*%5BSpinButton%5D"), "[]\n");
  Play(1);  // the cards arrive
  // The JSON argument has quotes, braces and spaces, which must be escaped to travel in a URL.
  Ask("/action/actionrouter/start(" + network::EscapeUri(R"({"System": "Lobby2", "SystemType": "Lobby"})") + ")");
  EXPECT_TRUE(WaitFor("/q/scene//LanternMoor"));
  Play(3);
  EXPECT_EQ(Ask("/touch/scene//LanternMoor"), "");
  EXPECT_TRUE(WaitFor("/q/scene//*%5BSpinButton%5D"));
  EXPECT_THAT(Ask("/localize"), HasSubstr("SLOT/SPIN_BUTTON_NORMAL"));
}

TEST_F(WholeProgramTest, AReplacedDocumentIsReadAgain) {
  const std::string page = Ask("/yendra");
  const size_t link = page.find("/persistent/yendra/cache/Languages");
  ASSERT_NE(link, page.npos) << page;
  // The path runs up to the closing quote of the link. The assertion above must come first, since
  // substr throws when the link was not found.
  const std::string file = page.substr(link, page.find('"', link) - link);
  EXPECT_THAT(Ask(file), HasSubstr("zh-Hant"));
  auto& documents = program->Root().Get<config::YendraActiveCache>();
  // The document has to be in the cache before the update, or its absence at the end would say
  // nothing about the update.
  ASSERT_TRUE(documents.Find("Languages"));
  EXPECT_EQ(Ask(file, "{}"), "");
  EXPECT_EQ(Ask(file), "{}");
  EXPECT_EQ(Ask("/yendra/update?key=Languages"), "");
  EXPECT_FALSE(documents.Find("Languages"));
}

TEST_F(WholeProgramTest, ThePlayerSignsInAndOutAndStandsBeforeTheHomeScreenEachTime) {
  auto& signIn = program->Root().Get<social::ISocialAuthFlowController>();
  const auto& credentials = program->Root().Get<network::StoredCredentials>();
  const auto& player = program->Root().Get<player::PlayerProgressManager>();
  const std::string account = credentials.GetQvaId();
  const TaskHandle login = signIn.Login("6");
  for (int message = 0; message < 2; ++message) {
    EXPECT_TRUE(WaitFor("/q/scene//Ok"));
    // The first second lets the message take taps. The one after the touch lets it go away, so
    // that the next round does not find the same Ok button again.
    Play(1);
    EXPECT_EQ(Ask("/touch/scene//Ok"), "");
    Play(1);
  }
  for (int i = 0; i < 60 && login.IsRunning(); ++i) Play(1);
  EXPECT_EQ(login.Outcome(), TaskOutcome::Finished);
  EXPECT_TRUE(signIn.IsLoggedIn());
  EXPECT_EQ(credentials.GetQvaId(), account);
  // What a new account starts with. Signing in keeps the account and adds to it, whereas signing
  // out leads to a different account with exactly this amount.
  const Decimal first = server.GetWorld().levels.firstCredits;
  EXPECT_GT(player.GetBalances().credits, first) << "with the chips for signing in";
  EXPECT_TRUE(WaitFor("/q/scene//LobbyView"));

  signIn.Logout();
  Play(20);
  EXPECT_FALSE(signIn.IsLoggedIn());
  EXPECT_TRUE(credentials.HasAnonymousCredentials());
  EXPECT_NE(credentials.GetQvaId(), account);
  EXPECT_EQ(player.GetBalances().credits, first);
  EXPECT_TRUE(WaitFor("/q/scene//LobbyView"));
  EXPECT_EQ(Ask("/q/scene//*%5BDialog%5D"), "[]\n") << Ask("/scene");
}

}  // namespace
}  // namespace velkor::devtools
