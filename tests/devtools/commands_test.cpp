// What programs ask of the automation: actions, cheats, files; also through a web socket.

#include "base/files.h"
#include "devtools/automation/file_route.h"
#include "devtools/automation/handler_commands.h"
#include "devtools/cheats/i_cheat_manager.h"
#include "network/transport/http_listener.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/happens_soon.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_services.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using testing::ElementsAre;

// Stands in for both services at once and writes their calls into one list, so that the order
// between actions and cheats can be checked as well.
struct Started final : sequencer::IActionRouter, ICheatManager {
  TaskHandle StartAction(const sequencer::EventAction& action) override {
    const Json bet = action.Param("Bet");
    all.push_back(fmt::format("{} {}", action.GetLoggingName(), bet.AsText()));
    return {};
  }
  TaskHandle StartAction(sequencer::EventActionPreset) override { return {}; }
  bool CanStart(const sequencer::EventAction&) override { return true; }
  Task<GameObject*> CoInitSubView(sequencer::EventAction) override { co_return nullptr; }
  void GoToPrevious(bool, const sequencer::EventAction&) override {}
  void ShowCheatPanel() override { all.emplace_back("open"); }
  void ClearCheatPanel() override { all.emplace_back("close"); }
  std::vector<std::string> all;
};

TEST(CommandsTest, ActionsAndCheatsReachTheirServices) {
  Started started;
  // The casts hand over the same object once under each interface, which is how the commands ask
  // for it.
  TestServices services(static_cast<sequencer::IActionRouter&>(started), static_cast<ICheatManager&>(started));
  const auto act = [&](std::string_view path) { return HandlerActionCommand(services).Execute({}, path).status; };
  // The route is accepted in mixed case and with another word than start. The comma inside the
  // quoted bet must not split the parameters, as "5, or 6" arrives whole in the list below.
  EXPECT_EQ(act(R"(/ActionRouter/x({"ActionParams": {"Bet": "5, or 6"}, "System": "Game", "ActionId": "Owls"}))"), 200);
  EXPECT_EQ(act("/home/start({})"), 405);
  // Empty parentheses and missing ones are both a bad request, whereas a system that doesn't exist
  // throws instead of giving a status.
  EXPECT_EQ(act("/actionrouter/start()"), 400);
  EXPECT_EQ(act("/actionrouter"), 400);
  EXPECT_ANY_THROW(act(R"(/actionrouter/start({"System": "Moon"}))"));

  const auto cheat = [&](std::string_view path) { return HandlerCheatCommand(services).Execute({}, path).status; };
  EXPECT_EQ(cheat("/cheatmenu/OPEN()"), 200);
  EXPECT_EQ(cheat("/cheatmenu/close()"), 200);
  EXPECT_EQ(cheat("/cheatmenu/dance()"), 404);
  EXPECT_EQ(cheat("/cheatmenu/open"), 400);
  // Three entries for all the calls above: none of the refused commands reached a service.
  EXPECT_THAT(started.all, ElementsAre("Game//Owls 5, or 6", "open", "close"));
}

TEST(FileRouteTest, OnlyFilesInFoldersOfTheProgramCanBeHad) {
  const TemporaryFolder folder;
  // This file lies directly in the root, where the route must not reach, while A.json lies in a
  // folder and may be read and replaced.
  WriteFile(folder / "credentials.json", "secret");
  WriteFile(folder / "yendra" / "A.json", "{}");
  const FileRoute route(folder.Path());
  network::HttpListener::Request get, post;
  post.method = "POST";
  post.body = "[1]";
  EXPECT_EQ(route.Serve(get, "/yendra/A.json").body, "{}");
  EXPECT_EQ(route.Serve(post, "/yendra/A.json").status, 200);
  EXPECT_EQ(ReadFile(folder / "yendra" / "A.json"), "[1]");
  // In turn: no name, the root, a file in the root, a folder, a missing file, a way out of the
  // folder through "..", and an absolute path. All get the same 404.
  for (const char* path :
       {"", "/", "/credentials.json", "/yendra", "/yendra/B.json", "/yendra/../credentials.json", "//etc/passwd"}) {
    EXPECT_EQ(route.Serve(get, path).status, 404) << path;
  }
}

TEST(HttpListenerTest, AWebSocketCarriesOneRequestAfterAnother) {
  namespace asio = boost::asio;
  namespace beast = boost::beast;
  ManualClock clock;
  // Port 0 lets the system choose a free port, which Port() tells below. The handler repeats path,
  // method and body, so the answer shows what the listener made of the message.
  network::HttpListener listener(0, clock, [](const auto& request) {
    return network::HttpListener::Reply{.body = request.path + " " + request.method + " " + request.body};
  });
  asio::io_context io;
  beast::websocket::stream<asio::ip::tcp::socket> socket(io);
  socket.next_layer().connect({asio::ip::address_v4::loopback(), listener.Port()});
  // Starts one asynchronous operation and drives both ends on this thread until it is done.
  // Waiting for the client alone would never end, as the listener answers only when it is polled.
  const auto play = [&](auto begin) {
    bool isDone = false;
    // The further arguments are ignored because a handshake reports just an error, while reading
    // and writing report a number of bytes, too.
    begin([&isDone](const boost::system::error_code& error, auto...) {
      EXPECT_FALSE(error) << error.message();
      isDone = true;
    });
    ASSERT_TRUE(HappensSoon([&] {
      listener.Poll();
      io.poll();
      // An io_context that has run out of work stops, and without restart the next poll would do
      // nothing.
      io.restart();
      return isDone;
    }));
  };

  play([&](auto done) { socket.async_handshake("localhost", "/open", done); });
  for (const std::string message : {"one", "two"}) {
    // asio::buffer doesn't copy the text; message outlives the write because play returns after
    // the operation has completed.
    play([&](auto done) { socket.async_write(asio::buffer(message), done); });
    beast::flat_buffer answer;
    play([&](auto done) { socket.async_read(answer, done); });
    // Each message becomes a request of its own, with the path of the handshake without its slash
    // and the method MESSAGE.
    EXPECT_EQ(beast::buffers_to_string(answer.data()), "open MESSAGE " + message);
  }
}

}  // namespace
}  // namespace velkor::devtools
