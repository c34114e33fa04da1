// Drives a small scene through the automation's own port.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/log/log_capture.h"
#include "devtools/automation/automation_server.h"
#include "engine/content.h"
#include "engine/draw/camera.h"
#include "engine/gui/button.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/transport/curl_transport.h"
#include "network/transport/request.h"
#include "startup/engine.h"
#include "tests/support/happens_soon.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_services.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using network::HttpReply;
using network::Request;
using testing::HasSubstr;
using testing::StartsWith;

// Runs the engine, the automation server and an HTTP client in one process, so both ends of a
// request depend on the frames that the test runs. The members are built in the order of their
// declaration: the server needs the engine and services, and the address and token are cut from
// the server's URL.
class AutomationTest : public testing::Test {
 protected:
  AutomationTest() {
    GameObject& camera = engine_.scene.Create("Camera");
    camera.SetLocalPosition({0, 0, -1000});
    camera.AddComponent<Camera>();
    engine_.frames.Run(0.01);
  }

  GameObject& AddButton(const char* name, Vector3 place) {
    GameObject& object = engine_.scene.Create(name);
    object.SetLocalPosition(place);
    object.AddComponent<BoxCollider>().SetSize({200, 100, 0});
    object.AddComponent<Button>();
    return object;
  }

  // Runs frames until the reply arrives, because blocking here would stop the engine that has to
  // answer. If none comes in time, the test fails and an empty reply is returned, so callers can
  // still look at it.
  HttpReply Send(Request request) {
    std::optional<HttpReply> answer;
    const Subscription call = transport_.Send(request, [&](HttpReply reply) { answer = std::move(reply); });
    EXPECT_TRUE(HappensSoon([&] {
      engine_.frames.Run(0.01);
      return answer.has_value();
    })) << request.uri;
    return answer.value_or(HttpReply{});
  }
  HttpReply Get(std::string_view path) {
    return Send(Request::Get(root_ + std::string(path), {{"Authorization", "Bearer " + token_}}));
  }
  /// The reply's status, and what it says on one line.
  std::string Ask(std::string_view path) {
    // Errors come back as status and text, such as "400 Collect is inactive." with its line break.
    // Good replies are parsed and written again, so their spacing doesn't matter in comparisons.
    const HttpReply reply = Get(path);
    if (reply.status != 200) return fmt::format("{} {}", reply.status, reply.body);
    return reply.body.empty() ? "" : Json::Parse(reply.body).ToText();
  }

  LogCapture log_;
  Workers workers_{1};
  startup::Engine engine_{workers_, nullptr, {1280, 720}};
  PlayerPrefs prefs_{engine_.frames.Tasks()};
  ConfigManager config_{ContentFolder(), prefs_};
  TestServices services_{config_};
  AutomationServer server_{engine_, services_, 0};
  network::CurlTransport transport_{engine_.frames};
  // The URL is read from the server because it was given port 0. What precedes "/?" is the root,
  // and what follows the first equals sign is the token.
  const std::string root_ = server_.Url().substr(0, server_.Url().find("/?"));
  const std::string token_ = server_.Url().substr(server_.Url().find('=') + 1);
};

TEST_F(AutomationTest, OnlyThoseWithTheTokenGetIn) {
  EXPECT_EQ(Send(Request::Get(root_ + "/scene")).status, 401);
  // The right token doesn't help a request that another site's page has sent.
  EXPECT_EQ(Send(Request::Get(root_ + "/scene?token=" + token_, {{"Origin", "https://example.com"}})).status, 403);
  EXPECT_EQ(Send(Request::Get(root_ + "/scene?token=" + std::string(32, '0'))).status, 401);
  // The token itself, put into a cookie of this name, is not accepted.
  EXPECT_EQ(Send(Request::Get(root_ + "/scene", {{"Cookie", "automation=" + token_}})).status, 401);

  const HttpReply reply = Send(Request::Get(root_ + "/scene?token=" + token_));
  EXPECT_EQ(reply.status, 200);
  const std::string cookie(reply.headers["Set-Cookie"]);
  EXPECT_THAT(cookie, HasSubstr("HttpOnly; SameSite=Strict"));
  // Returns just the name and value, without the attributes, as a browser would, and behind
  // another cookie, so the server has to search the header.
  const std::string sent = "other=1; " + cookie.substr(0, cookie.find(';'));
  EXPECT_EQ(Send(Request::Get(root_ + "/scene", {{"Cookie", sent}})).status, 200);
}

// The dot follows "/q" directly, so there is no object whose property could be meant.
TEST_F(AutomationTest, AQueryThatBeginsWithAnAttributeIsRefused) { EXPECT_EQ(Get("/q.scene").status, 400); }

TEST_F(AutomationTest, PlayersBuildsHaveNone) {
  const TemporaryFolder folder;
  WriteFile(folder.Path() / "AppConfig.json", R"({"hasCheats": false})");
  ConfigManager config(folder.Path(), prefs_);
  TestServices services(config);
  EXPECT_THROW(AutomationServer(engine_, services, 0), std::runtime_error);
}

TEST_F(AutomationTest, QueriesFindObjectsAndReadTheirProperties) {
  GameObject& card = engine_.scene.Create("Card");
  engine_.scene.Create("Title", &card).AddComponent<Text>().SetText("Owls");
  GameObject& hidden = engine_.scene.Create("Card");
  engine_.scene.Create("Title", &hidden).AddComponent<Text>().SetText("Foxes");
  // Queries find inactive objects too, so this card still shows up in the answers below.
  hidden.SetActive(false);

  // A single slash looks among direct children and a double one at any depth, which is why
  // "/q/scene/Title" finds nothing. Brackets filter by position, component or property value, and
  // property names ignore case. An unknown property gives an empty list, not an error.
  const std::pair<std::string_view, std::string_view> kCases[] = {
      {"/q/scene/Card.Active", "[true,false]"},
      {"/q/scene//Title.Text.Text", R"(["Owls","Foxes"])"},
      {"/q/scene//Title[1].Path", R"(["Card/Title"])"},
      {"/q/scene//*[Text.Text=Foxes].text.text", R"(["Foxes"])"},
      {"/q/scene/*[Text].Name", "[]"},
      {"/q/scene/Title.Name", "[]"},
      {"/q/scene//*[Camera].Position", "[[0,0,-1000]]"},
      {"/q/scene//Title.Text.Colour", "[]"},
      {"/q/server//Title", "400 Scene objects are found below \"/scene\".\n"},
  };
  for (const auto& [path, answer] : kCases) EXPECT_EQ(Ask(path), answer) << path;
  // Both cards have the same name, but the creation number picks out one.
  EXPECT_EQ(Ask(fmt::format("/q/scene//*%5Biid={}%5D.Name", card.CreationNumber())), R"(["Card"])");
}

TEST_F(AutomationTest, QueriesChangePropertiesAndCallMessages) {
  GameObject& title = engine_.scene.Create("Title");
  auto& text = title.AddComponent<Text>();
  // The escaped slash, equals sign and question mark belong to the value and must not be taken for
  // parts of the query.
  EXPECT_EQ(Ask("/q/scene/Title.Text.Text=Is%201%2F2%20%3D%2050%25%3F"), R"(["Is 1/2 = 50%?"])");
  EXPECT_EQ(text.GetText(), "Is 1/2 = 50%?");
  // This looks like a JSON list, but a text property takes it literally.
  Ask("/q/scene/Title.Text.Text=%5B12%5D");
  EXPECT_EQ(text.GetText(), "[12]");
  Ask("/q/scene/Title.Text.Size=80");
  EXPECT_EQ(text.Size(), 80);
  Ask("/q/scene/Title.Position=%5B10,20%5D");
  EXPECT_EQ(title.Position(), Vector3(10, 20, 0));
  Ask("/q/scene/Title.Active=false");
  EXPECT_FALSE(title.IsActive());

  // Reading from objects that don't exist gives an empty list, but changing them is an error, as
  // are a value of the wrong type and an unknown message.
  EXPECT_THAT(Ask("/q/scene/Title.Text.Size=large"), StartsWith("400 expected a number"));
  EXPECT_THAT(Ask("/q/scene/Title.iid=3"), StartsWith("400"));
  EXPECT_THAT(Ask("/q/scene/Nobody.Active=true"), StartsWith("400"));
  EXPECT_THAT(Ask("/q/scene/Title.Dance()"), StartsWith("400"));
}

TEST_F(AutomationTest, TouchesByPathReachWhatThePlayerWouldTouch) {
  int clicks = 0;
  // At two thirds of a pixel per unit, this place is 200 pixels right of the middle of the screen
  // and 133 above it: 640 + 200 = 840 across and 360 - 133 = 227 down.
  GameObject& button = AddButton("Collect", {300, 200, 0});
  const Subscription clicked = button.GetComponent<Button>()->Clicked().AddListener([&] { ++clicks; });

  EXPECT_EQ(Ask("/touch/scene//Collect"), "");
  EXPECT_EQ(clicks, 1);  // by the time of the reply
  // A unit is two thirds of a pixel here, and screenshots count from their upper left corner.
  EXPECT_EQ(Ask("/touch?x=840&y=227"), "");
  EXPECT_EQ(clicks, 2);

  // The camera stands at z = -1000, so an object at -10 is nearer to it and takes the touch.
  AddButton("Shade", {300, 200, -10});
  EXPECT_EQ(Ask("/touch/scene//Collect"), "400 Collect is covered by Shade.\n");
  // 3000 units are 2000 pixels, far beyond the 640 between the middle and the edge.
  button.SetLocalPosition({3000, 0, 0});
  EXPECT_EQ(Ask("/touch/scene//Collect"), "400 Collect is outside the screen.\n");
  // The button is still outside the screen, so this also shows that being inactive is reported
  // first.
  button.SetActive(false);
  EXPECT_EQ(Ask("/touch/scene//Collect"), "400 Collect is inactive.\n");
  EXPECT_THAT(Ask("/touch/scene//Nobody"), StartsWith("404"));
  // None of the refused touches has clicked anything.
  EXPECT_EQ(clicks, 2);
}

TEST_F(AutomationTest, ADragIsAPressMovesAndALift) {
  auto& input = engine_.scene.System<Input>();
  Ask("/touch?x=10&y=20&gesture=press");
  // Requests count y from the top and the input from the bottom: 720 - 20 = 700.
  EXPECT_EQ(input.Touches()[0].position, Vector2(10, 700));
  Ask("/touch?x=15&y=20&gesture=move");
  EXPECT_EQ(input.Touches()[0].position, Vector2(15, 700));
  EXPECT_TRUE(input.Touches()[0].IsDown());
  // A lift needs no place, unlike the other gestures; a touch with x alone is refused below.
  Ask("/touch?gesture=lift");
  EXPECT_TRUE(input.Touches().empty());
  EXPECT_THAT(Ask("/touch?x=10"), StartsWith("400"));
}

TEST_F(AutomationTest, AScreenshotShowsTheWholeScreen) {
  const HttpReply reply = Get("/picture");
  EXPECT_EQ(reply.headers["Content-Type"], "image/png");
  // The size is read from the picture itself and has to equal the screen given to the engine.
  EXPECT_EQ(ReadImageSize(reply.body), (ImageSize{1280, 720}));
}

}  // namespace
}  // namespace velkor::devtools
