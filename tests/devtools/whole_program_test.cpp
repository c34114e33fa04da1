// The whole game and its server, played through the automation.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/time/device_clock.h"
#include "config/documents/yendra_active_cache.h"
#include "devtools/automation/automation_server.h"
#include "framework/context.h"
#include "network/account/stored_credentials.h"
#include "network/transport/curl_transport.h"
#include "network/transport/request.h"
#include "onboarding/onboarding_feature.h"
#include "player/player_progress_manager.h"
#include "server/game_server.h"
#include "social/auth/social_auth_flow_controller.h"
#include "startup/engine.h"
#include "startup/program.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using testing::HasSubstr;

class WholeProgramTest : public testing::Test {
 protected:
  WholeProgramTest() {
    onboarding::SkipOnboarding(program_.Root());
    program_.Start();
    EXPECT_TRUE(WaitFor("/q/scene//LobbyView")) << Ask("/scene");
    Play(3);  // until the screen takes taps
  }

  void Play(double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 30) {
      server_.Poll();
      clock_.Advance(std::chrono::milliseconds(33));
      engine_.frames.Run(1.0 / 30);
    }
  }
  std::string Ask(std::string_view path, std::string body = {}) {
    auto request = network::Request::Get(root_ + std::string(path), {{"Authorization", "Bearer " + token_}});
    if (!body.empty()) {
      request.method = network::HttpMethod::Post;
      request.postData = std::move(body);
    }
    std::optional<network::HttpReply> answer;
    const Subscription call = transport_.Send(request, [&](auto reply) { answer = std::move(reply); });
    for (int frame = 0; frame < 300 && !answer; ++frame) Play(0.03);
    return answer ? answer->body : "no answer";
  }
  /// Whether the query finds anything within a minute.
  bool WaitFor(std::string_view query) {
    for (int i = 0; i < 120; ++i) {
      if (Ask(query).starts_with("[\n")) return true;
      Play(0.5);
    }
    return false;
  }

  LogCapture log_;
  ManualClock clock_{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  TemporaryFolder folder_;
  server::GameServer server_{{.seed = 1}, clock_};
  Workers workers_{0};
  startup::Engine engine_{workers_, nullptr, {1280, 720}};
  startup::Program program_{
      engine_, workers_, {.profile = folder_.Path(), .edition = "social", .configure = [this](AppConfig& config) {
                            config.networkEndpoint = server_.Url();
                          }}};
  AutomationServer automation_{engine_, program_.Root(), 0};
  network::CurlTransport transport_{engine_.frames};
  const std::string root_ = automation_.Url().substr(0, automation_.Url().find("/?"));
  const std::string token_ = automation_.Url().substr(automation_.Url().find('=') + 1);
};

TEST_F(WholeProgramTest, ADeepLinkKeepsItsQueryButNotTheToken) {
  log_.Take();
  Ask("/deeplink/dunmarrow://open?deeplink=Coupon&token=" + token_ + "&actionid=HEATHER");
  for (const LogCapture::Line& line : log_.Take()) EXPECT_THAT(line.text, testing::Not(HasSubstr(token_)));
  EXPECT_TRUE(WaitFor("/q/scene//CurrencyAwardsDialog"));
}

TEST_F(WholeProgramTest, ACardIsTappedAndItsGameOpens) {
  EXPECT_EQ(Ask("/q/scene//*%5BSpinButton%5D"), "[]\n");
  Play(1);  // the cards arrive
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
  const std::string file = page.substr(link, page.find('"', link) - link);
  EXPECT_THAT(Ask(file), HasSubstr("zh-Hant"));
  auto& documents = program_.Root().Get<config::YendraActiveCache>();
  ASSERT_TRUE(documents.Find("Languages"));
  EXPECT_EQ(Ask(file, "{}"), "");
  EXPECT_EQ(Ask(file), "{}");
  EXPECT_EQ(Ask("/yendra/update?key=Languages"), "");
  EXPECT_FALSE(documents.Find("Languages"));
}

TEST_F(WholeProgramTest, ThePlayerSignsInAndOutAndStandsBeforeTheHomeScreenEachTime) {
  auto& signIn = program_.Root().Get<social::ISocialAuthFlowController>();
  const auto& credentials = program_.Root().Get<network::StoredCredentials>();
  const auto& player = program_.Root().Get<player::PlayerProgressManager>();
  const std::string account = credentials.GetQvaId();
  const TaskHandle login = signIn.Login("6");
  for (int message = 0; message < 2; ++message) {
    EXPECT_TRUE(WaitFor("/q/scene//Ok"));
    Play(1);
    EXPECT_EQ(Ask("/touch/scene//Ok"), "");
    Play(1);
  }
  for (int i = 0; i < 60 && login.IsRunning(); ++i) Play(1);
  EXPECT_EQ(login.Outcome(), TaskOutcome::Finished);
  EXPECT_TRUE(signIn.IsLoggedIn());
  EXPECT_EQ(credentials.GetQvaId(), account);
  EXPECT_EQ(player.GetBalances().credits, 550'000) << "with the chips for signing in";
  EXPECT_TRUE(WaitFor("/q/scene//LobbyView"));

  signIn.Logout();
  Play(20);
  EXPECT_FALSE(signIn.IsLoggedIn());
  EXPECT_TRUE(credentials.HasAnonymousCredentials());
  EXPECT_NE(credentials.GetQvaId(), account);
  EXPECT_EQ(player.GetBalances().credits, 500'000);
  EXPECT_TRUE(WaitFor("/q/scene//LobbyView"));
  EXPECT_EQ(Ask("/q/scene//*%5BDialog%5D"), "[]\n") << Ask("/scene");
}

}  // namespace
}  // namespace velkor::devtools
