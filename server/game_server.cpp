#include "server/game_server.h"

#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "network/transport/request.h"
#include "network/transport/secret_mask.h"

namespace velkor::server {

namespace {

constexpr size_t kRememberedAnswers = 1000;

/// Above the folder of this program.
std::filesystem::path BuildFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}

HttpReply ReplyOf(const Refusal& refusal) {
  return {refusal.status, {{"Content-Type", "application/json"}}, refusal.body.ToText()};
}

}  // namespace

GameServer::GameServer(const Options& options, const DeviceClock& clock)
    : world_{.clock = ServerClock(clock),
             .content = options.content,
             .bundles = options.bundles.empty() ? BuildFolder() / "bundles" : options.bundles,
             .url = {},
             .printsEvents = options.printsEvents,
             .random = options.seed ? Random(*options.seed) : Random(),
             .accounts = Accounts(options.data),
             .misbehaviours = {},
             .commonParts = {},
             .startUpParts = {}},
      listener_(options.port, clock, [this](const HttpRequest& request) { return Answer(request); }) {
  world_.url = fmt::format("http://127.0.0.1:{}/", listener_.Port());
  AddAllAreas(routes_, world_);
  if (!options.hasCheats) routes_.RemoveCheats();
}

HttpReply GameServer::Answer(const HttpRequest& request) {
  const bool isControl = request.path.starts_with("control/");
  const auto misbehaviour = isControl ? std::nullopt : world_.misbehaviours.Take(request.path);
  std::optional<HttpReply> reply;
  if (misbehaviour) reply = ReplyInstead(*misbehaviour);
  if (!reply) reply = Handle(request);
  if (misbehaviour) Spoil(*reply, *misbehaviour);

  const std::string trouble = misbehaviour ? fmt::format(", {}", EnumName(misbehaviour->trouble)) : "";
  log_.Info("{} {} {}{}", request.method, request.path, reply->status, trouble);
  log_.Debug("{}\n{}", network::MaskSecrets(request.body), network::MaskSecrets(reply->body));
  return *std::move(reply);
}

HttpReply GameServer::Handle(const HttpRequest& request) {
  try {
    return HandleOnce(routes_.Find(request.method, request.path), request);
  } catch (const Refusal& refusal) {
    return ReplyOf(refusal);
  } catch (const JsonError& error) {
    return ReplyOf(Refusal(400, error.what()));
  } catch (const std::exception& error) {
    log_.Error(error, "{} {} failed.", request.method, request.path);
    return ReplyOf(Refusal(500, "The server has failed."));
  }
}

/// A client that has lost the reply asks again with the same request id, and must not pay or win twice.
HttpReply GameServer::HandleOnce(const Routes::Match& match, const HttpRequest& request) {
  Call call{.request = request, .arguments = match.arguments, .query = {}, .body = {}, .player = {}, .reply = {}};
  if (match.route->access == Access::Session) call.player.emplace(world_, world_.sessions.Find(request.headers));

  const std::string_view id = request.method == "GET" ? std::string_view() : request.headers[network::kRequestIdHeader];
  const std::string key =
      fmt::format("{} {} {} {}", call.player ? call.player->Id() : "", id, request.method, request.path);
  if (const auto first = firstAnswers_.find(key); first != firstAnswers_.end()) return first->second;

  for (const auto& [name, value] : ParseQueryString("?" + request.query))
    call.query[name] = network::UnescapeUri(value);
  if (!request.body.empty()) call.body = Json::Parse(request.body);
  call.reply.headers.Set("Content-Type", "application/json");
  if (const Json json = match.route->handler(call); !json.IsMissing()) call.reply.body = json.ToText();
  world_.accounts.Save();

  if (!id.empty() && call.reply.status < 300) {
    firstAnswers_[key] = call.reply;
    answerAges_.push_back(key);
    if (answerAges_.size() > kRememberedAnswers) {
      firstAnswers_.erase(answerAges_.front());
      answerAges_.pop_front();
    }
  }
  return std::move(call.reply);
}

}  // namespace velkor::server
