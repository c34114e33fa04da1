/*
 * Answers HTTP requests and messages on a local port by passing them to the first route that fits.
 * The listener is polled in the Network step of the frame loop and calls Answer, which checks the
 * token and lets Find choose the handler. Handlers get their services from `root` at each call.
 * Replies can be held back for some frames, which gives the program time to act on what was asked.
 */
#include "devtools/automation/automation_server.h"

#include "base/exceptions.h"
#include "base/json/json.h"
#include "base/text/text.h"
#include "devtools/automation/device_routes.h"
#include "devtools/automation/file_route.h"
#include "devtools/automation/handler_commands.h"
#include "devtools/automation/handler_localize.h"
#include "devtools/automation/handler_yendra.h"
#include "devtools/automation/scene_routes.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "network/transport/random_id.h"
#include "network/transport/request.h"
#include "startup/engine.h"

namespace velkor::devtools {
namespace {

// Runs while the arguments for listener_ are made, so that other builds throw before a port is
// opened.
uint16_t CheckBuild(Uses<ConfigManager> root, uint16_t port) {
  if (root.Get<ConfigManager>().Config().hasCheats) return port;
  throw std::runtime_error("Only developer builds can be automated: \"hasCheats\" is off in AppConfig.json.");
}

}  // namespace

// Members are initialized in the order of their declaration: listener_ needs frames_, and polling_
// needs listener_. The handler of "/localize" holds `engine` by reference, so the engine must
// outlive the server.
AutomationServer::AutomationServer(startup::Engine& engine, Dependencies root, uint16_t port)
    : token_(network::MakeRandomId()),
      frames_(engine.frames.Clock()),
      listener_(CheckBuild(root, port), frames_, [this](const Request& request) { return Answer(request); }),
      polling_(engine.frames.At(FrameStep::Network).AddListener([this] { listener_.Poll(); })) {
  AddSceneRoutes(*this, engine);
  AddDeviceRoutes(*this, root);
  // Takes "/" alone: of "/cheat" it would leave "cheat", which begins with neither '/' nor '.', so
  // Find goes on.
  AddRoute("/", [](const Request&, std::string_view) { return Text("See docs/automation.md.\n"); });
  AddRoute("/persistent", [root](const Request& request, std::string_view path) {
    return FileRoute(root.Get<Device>().Folder()).Serve(request, path);
  });
  AddRoute("/yendra", [root](const auto&... call) { return HandlerYendra(root).Serve(call...); });
  AddRoute("/localize",
           [root, &engine](const auto&... call) { return HandlerLocalize(root, engine.scene).Serve(call...); });
  AddRoute("/action", [root](const auto&... call) { return HandlerActionCommand(root).Execute(call...); });
  AddRoute("/cheat", [root](const auto&... call) { return HandlerCheatCommand(root).Execute(call...); });
}

std::string AutomationServer::Url() const {
  return fmt::format("http://127.0.0.1:{}/?token={}", listener_.Port(), token_);
}

void AutomationServer::AddRoute(std::string path, Handler handler) {
  routes_.push_back({std::move(path), std::move(handler)});
}

AutomationServer::Reply AutomationServer::After(int frames, Reply reply) {
  // The span counts frames here, because FrameCount gives the frame number as the uptime: 1 means
  // one frame later.
  reply.delay = TimeSpan(frames);
  return reply;
}

AutomationServer::Reply AutomationServer::Text(std::string text, int status) {
  return {.status = status, .headers = {{"Content-Type", "text/plain; charset=utf-8"}}, .body = std::move(text)};
}

AutomationServer::Reply AutomationServer::Html(std::string page) {
  return {.headers = {{"Content-Type", "text/html; charset=utf-8"}}, .body = std::move(page)};
}

AutomationServer::Reply AutomationServer::OfJson(const Json& json) {
  return {.headers = {{"Content-Type", "application/json"}}, .body = json.ToText(2) + "\n"};
}

/// Browsers send a host's cookies to all its ports.
std::string AutomationServer::CookieName() const { return fmt::format("automation-{}", listener_.Port()); }

bool AutomationServer::IsAllowed(const Request& request) const {
  if (ParseQueryString("?" + request.query)["token"] == token_) return true;
  if (request.headers["Authorization"] == "Bearer " + token_) return true;
  const std::string cookie = CookieName() + "=" + token_;
  // Cookies come in one header, as in "a=1; automation-8080=abc", so each is trimmed of the blank
  // after the semicolon before it is compared whole.
  return std::ranges::any_of(Split(request.headers["Cookie"], ';'),
                             [&cookie](std::string_view one) { return Trim(one) == cookie; });
}

AutomationServer::Reply AutomationServer::Answer(const Request& request) const {
  if (!IsAllowed(request)) return Text("This needs the token that the program printed at its start.\n", 401);
  if (request.method == network::HttpListener::kMessage) {
    // A message has its path in the body, with the leading slash and without URI escapes.
    Reply reply = Find(request, request.body);
    // Puts the status into the text, as in "404 There is no /x", so that whoever reads only the
    // body sees the failure.
    if (reply.status != 200) reply.body = fmt::format("{} {}", reply.status, reply.body);
    return reply;
  }
  Reply reply = Find(request, "/" + network::UnescapeUri(request.path));
  // So that a browser needs the token only once, and other sites can't use it.
  reply.headers.Set("Set-Cookie", fmt::format("{}={}; Path=/; HttpOnly; SameSite=Strict", CookieName(), token_));
  return reply;
}

// What a handler throws ends in the catch below as status 400, so handlers needn't catch their own
// errors. The path and the rest are views that may end with this call; a handler that needs them
// later must copy them.
AutomationServer::Reply AutomationServer::Find(const Request& request, std::string_view path) const try {
  for (const Route& route : routes_) {
    if (!path.starts_with(route.path)) continue;
    const std::string_view rest = path.substr(route.path.size());
    // The route must end where a name ends: "/cheat" takes "/cheat/cheatmenu/open()" but not
    // "/cheats". The handler gets the rest with its separator, here "/cheatmenu/open()".
    if (rest.empty() || rest[0] == '/' || rest[0] == '.') return route.handler(request, rest);
  }
  return Text(fmt::format("There is no {}. See docs/automation.md.\n", path), 404);
} catch (const std::exception& error) {
  return Text(MessageOf(error) + "\n", 400);
}

}  // namespace velkor::devtools
