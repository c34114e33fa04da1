/*
 * Answers the requests of game clients. Answer is the entry for each request: it applies a
 * misbehaviour if one is set for the path, and otherwise lets Handle do the work and turn
 * exceptions into replies. HandleOnce runs the route's handler within a transaction on the
 * accounts in `world_`, and keeps the answer so that a repeated request doesn't act twice.
 */
#include "server/game_server.h"

#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "network/transport/request.h"
#include "network/transport/secret_mask.h"
#include "server/areas.h"
#include "server/players/log_in.h"

namespace velkor::server {

namespace {

constexpr std::chrono::milliseconds kLookInterval(100);  // for changed files

HttpReply ReplyOf(const Refusal& refusal) {
  return {refusal.status, {{"Content-Type", "application/json"}}, refusal.body.ToText()};
}

}  // namespace

/// Beside this program's folder.
std::filesystem::path PackedBundles() {
  // The link leads to the running program, so the result doesn't depend on the working directory.
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "bundles";
}

GameServer::GameServer(const Options& options, const DeviceClock& clock)
    : world_{.clock = ServerClock(clock),
             .content = options.content,
             .bundles = options.bundles.empty() ? PackedBundles() : options.bundles,
             .data = options.data,
             .printsEvents = options.printsEvents,
             .random = options.seed ? Random(*options.seed) : Random(),
             .accounts = Accounts(options.data, world_.clock)},
      listener_(options.port, clock, [this](const HttpRequest& request) { return Answer(request); }) {
  // The port is asked of the listener, which therefore has to be constructed first.
  world_.url = fmt::format("http://127.0.0.1:{}/", listener_.Port());
  AddAllAreas(routes_, world_);
  // Only after all areas have added their routes, or theirs would remain.
  if (!options.hasCheats) routes_.RemoveCheats();
}

HttpReply GameServer::Answer(const HttpRequest& request) {
  const bool isControl = request.path.starts_with("control/");
  // Control requests never take a misbehaviour, so they neither suffer from one nor use it up.
  const auto misbehaviour = isControl ? std::nullopt : world_.misbehaviours.Take(request.path);
  std::optional<HttpReply> reply;
  // This may give no reply. The request is then handled as usual, and the misbehaviour only spoils
  // the finished answer.
  if (misbehaviour) reply = ReplyInstead(*misbehaviour);
  if (!reply) {
    reply = Handle(request);
    const std::string_view id = request.headers[network::kRequestIdHeader];
    if (!id.empty() && id.find('\t') == id.npos) reply->headers.Set(network::kAnsweredIdHeader, id);
  }
  if (misbehaviour) Spoil(*reply, *misbehaviour);

  const std::string trouble = misbehaviour ? fmt::format(", {}", EnumName(misbehaviour->trouble)) : "";
  log_.Info("{} {} {}{}", request.method, request.path, reply->status, trouble);
  if (log_.IsEnabled(LogLevel::Debug))
    log_.Debug("{}\n{}", network::MaskSecrets(request.body), network::MaskSecrets(reply->body));
  return *std::move(reply);
}

// Refusals carry their own status, and broken Json gives 400. The text of a content error reaches
// the caller, while other failures are only logged in detail and answered in general terms.
HttpReply GameServer::Handle(const HttpRequest& request) {
  try {
    return HandleOnce(routes_.Find(request.method, request.path), request);
  } catch (const Refusal& refusal) {
    return ReplyOf(refusal);
  } catch (const JsonError& error) {
    return ReplyOf(Refusal(400, error.what()));
  } catch (const ConfigException& error) {  // for those who write the content
    log_.Error("{} {} failed: {}", request.method, request.path, error.what());
    return ReplyOf(Refusal(500, error.what()));
  } catch (const std::exception& error) {
    log_.Error(error, "{} {} failed.", request.method, request.path);
    return ReplyOf(Refusal(500, "The server has failed."));
  }
}

/// Where the answers to a caller are kept, and under which name.
std::pair<Answers*, std::string> GameServer::FindAnswers(const Call& call) {
  // Callers are told apart by player if the route needs a session, else by member account, else by
  // device and authorization.
  if (call.player) return {&world_.accounts.AnswersToPlayers(), call.player->Id()};
  // Each provider has lists of its own, or what comes often, such as analytics, would push the others' orders out.
  const std::string provider(call.request.path.substr(0, call.request.path.find('/')));
  const HttpHeaders& headers = call.request.headers;
  if (const Account* member = FindMember(world_.accounts, headers))
    return {&world_.accounts.AnswersToPlayers(), fmt::format("{} {}", member->id, provider)};
  return {&world_.accounts.AnswersToOthers(),
          fmt::format("{} {} {}", headers["X-Device-ID"], headers["Authorization"], provider)};
}

/// In one transaction. A repeated request gets the first answer again.
HttpReply GameServer::HandleOnce(const Routes::Match& match, const HttpRequest& request) {
  // Changed files are looked for when a request comes in, at most once per interval.
  if (const TimeSpan now = world_.clock.Uptime(); now >= nextLook_) {
    world_.files.LookForChanges();
    nextLook_ = now + kLookInterval;
  }
  // An exception on the way out skips both Keep and Commit, so a failed request leaves no answer
  // and can be tried again.
  Accounts::Transaction transaction(world_.accounts);
  Call call{.request = request, .arguments = match.arguments, .query = {}, .body = {}, .player = {}, .reply = {}};
  call.reply.headers.Set("Content-Type", "application/json");
  if (match.route->access == Access::Session) call.player.emplace(world_, world_.sessions.Find(request.headers));

  // GET requests count as having no id, so their answers are neither kept nor repeated.
  const std::string_view id = request.method == "GET" ? std::string_view() : request.headers[network::kRequestIdHeader];
  const std::string key = fmt::format("{} {} {}", id, request.method, request.path);
  const auto [answers, caller] = FindAnswers(call);
  // Comes before the handler, so that a repeated order has no second effect. Only the body was
  // kept, so the reply has the default status and headers.
  if (std::optional<std::string> first = id.empty() ? std::nullopt : answers->Find(caller, key)) {
    call.reply.body = *std::move(first);
    return std::move(call.reply);
  }

  for (const auto& [name, value] : ParseQueryString("?" + request.query))
    call.query[name] = network::UnescapeUri(value);
  if (!request.body.empty()) call.body = Json::Parse(request.body);
  if (const Json json = match.route->handler(call); !json.IsMissing()) call.reply.body = json.ToText();
  // Before the commit, so that the answer is kept in the same transaction as the changes it
  // reports.
  if (!id.empty()) answers->Keep(caller, key, call.reply.body);
  transaction.Commit();
  return std::move(call.reply);
}

}  // namespace velkor::server
