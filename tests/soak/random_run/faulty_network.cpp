/*
 * `Answer` settles on a fault, prepares the outcome, compares the watched account's balances
 * before and after the server's work, and spoils the reply after its true content has been noted.
 * A changed balance goes to `NoteCharge`, which keeps it as `unconfirmed_` if the client got no
 * whole reply; a later change on the same path may then be a second charge. Faults come from the
 * failing route, an offline spell, an outage or a draw, in that order. Random draws must keep
 * their order, or a seed gives another run.
 */
#include "tests/soak/random_run/faulty_network.h"

#include "network/transport/request.h"
#include "tests/soak/checks/sum_check.h"
#include "tests/soak/journal.h"
#include "tests/soak/random_run/outcomes.h"

#include <functional>

namespace velkor::soak {

using server::Misbehaviour;
using server::Trouble;

static constexpr double kShortestTimeout = 10;  // seconds, of the client

/// A document's version depends on the server's port, which differs from run to run.
static std::string_view WithoutVersion(std::string_view path) {
  // "yendraconfig/Lobby/81" becomes "yendraconfig/Lobby". With just one slash, as in
  // "yendraconfig/batch", the second search finds nothing and the whole path stays.
  return path.starts_with("yendraconfig/") ? path.substr(0, path.find('/', path.find('/') + 1)) : path;
}

std::vector<std::string> FaultyNetwork::DispensableRoutes(std::string_view edition) {
  // Nobody can play without an account, a session, documents, bundles and the outcomes of spins.
  static const std::set<std::string, std::less<>> kNeeded{"POST users/device",
                                                          "POST session",
                                                          "POST login/brask",
                                                          "POST partner/connect",
                                                          "POST publisher/login",
                                                          "GET initial",
                                                          "GET yendraconfig/*/**",
                                                          "GET yendraconfig/batch",
                                                          "GET assets/*/AssetManifest.json",
                                                          "GET assets/**",
                                                          "POST Velkor/*/spin",
                                                          "POST Velkor/*/tumble",
                                                          "POST Velkor/*/bonus/BonusGame"};
  static const std::set<std::string, std::less<>> kUnused{"GET pages/*", "GET analytics/records",
                                                          "POST analytics/refuse", "POST social-network/next"};
  // The server exists just to list its routes. It uses the clock, which is therefore declared
  // first.
  const ManualClock clock;
  const server::GameServer server({.hasCheats = false}, clock);
  std::vector<std::string> names;
  for (const server::Routes::Route& route : server.GetRoutes().All()) {
    const bool isNeeded = kNeeded.contains(route.name) || (edition == "regional" && route.name == "POST auth");
    if (!isNeeded && !kUnused.contains(route.name)) names.push_back(route.name);
  }
  return names;
}

void FaultyNetwork::FailRoute(std::string route, int successes) {
  // Status is listed twice, so it has half of the chances.
  static const std::vector kTroubles{Trouble::Status, Trouble::Status, Trouble::Html, Trouble::NoAnswer};
  static const std::vector kStatuses{500, 503, 404, 403, 401, 418};
  failingRoute_ = std::move(route);
  routeSuccesses_ = successesLeft_ = successes;
  // Drawn once and then reused, so the route fails in the same way throughout.
  routeFailure_ = {.trouble = random_.Pick(kTroubles), .status = random_.Pick(kStatuses)};
}

// Call it once per request, since it uses up one of the successes. With 2 successes, the first two
// requests to the route pass and the third and later ones fail.
bool FaultyNetwork::IsFailingRoute(const server::HttpRequest& request) {
  if (failingRoute_.empty()) return false;
  try {
    if (server_.GetRoutes().Find(request.method, request.path).route->name != failingRoute_) return false;
  } catch (const server::Refusal&) {
    return false;
  }
  if (successesLeft_ == 0) return true;
  --successesLeft_;
  return false;
}

std::string FaultyNetwork::DescribeRouteFailure() const {
  const std::string status = routeFailure_.trouble == Trouble::Status ? fmt::format(" {}", routeFailure_.status) : "";
  return fmt::format("{}{} after {} successes, {} requests", EnumName(routeFailure_.trouble), status, routeSuccesses_,
                     routeFailures_);
}

// Also ends an outage or offline spell that is under way, so that 0 percent brings calm at once.
void FaultyNetwork::SetFaultPercent(int percent) {
  faultPercent_ = percent;
  outage_.reset();
  offlineUntil_ = 0;
}

void FaultyNetwork::GoOffline(double seconds) {
  journal_.Add(fmt::format("offline for {} s", seconds));
  offlineUntil_ = journal_.Now() + seconds;
  ++faults_;
}

bool FaultyNetwork::IsOffline() const { return journal_.Now() < offlineUntil_; }

void FaultyNetwork::Watch(std::string accountId) {
  // Watching the same account again must not wipe the unconfirmed charge.
  if (accountId == accountId_) return;
  accountId_ = std::move(accountId);
  hasOrderedNewAccount_ = false;
  // A charge to the former account says nothing about the new one.
  unconfirmed_.reset();
}

void FaultyNetwork::NoteTouch() {
  // After a touch, the next charge may be a new wish of the player and not a repetition by the
  // client.
  if (unconfirmed_) unconfirmed_->isFollowedByTouch = true;
}

server::HttpReply FaultyNetwork::Answer(const server::HttpRequest& request) {
  const bool isFailingRoute = IsFailingRoute(request);
  if (request.path.starts_with("analytics/") && !isFailingRoute) return server_.Answer(request);
  routeFailures_ += isFailingRoute;
  const std::optional<Misbehaviour> fault = isFailingRoute ? routeFailure_ : DrawFault();
  const std::string requestId(request.headers[network::kRequestIdHeader]);
  // A request whose id has been charged is a retry, and must not use up a forced outcome.
  if (!chargedIds_.contains(requestId)) outcomes_.Prepare(request, accountId_, faultPercent_ > 0);

  const Json before = Balances();
  std::optional<server::HttpReply> reply = fault ? ReplyInstead(*fault) : std::nullopt;
  // Some faults replace the server's work and others merely spoil its reply. In the second case
  // the server may charge although the client gets nothing usable.
  if (!reply) reply = server_.Answer(request);
  if (reply->body.find("can't give the outcome") != std::string::npos) reply = server_.Answer(request);  // unforced
  const auto names = [&](std::string_view key) { return reply->body.find(key) != std::string::npos; };
  // Read before `Spoil`, which may change the body.
  const bool hasBalances =
      request.path == "balances" || (reply->status == 200 && (names("\"Balances\"") || names("\"CreditsAwarded\"")));
  outcomes_.NoteReply(request, *reply);
  const bool isLost = fault && fault->trouble != Trouble::Delay;
  // A delay of 12 seconds exceeds the timeout of 10, so the client may have given up by then,
  // though the reply isn't counted as lost.
  const bool mayComeTooLate = fault && fault->seconds > kShortestTimeout;
  // A reply with wrong JSON still arrives, so it confirms a charge even though its numbers can't
  // be relied on.
  const bool isWhole = !isLost || fault->trouble == Trouble::WrongJson;
  sums_.NoteReply(request, *reply, isLost || mayComeTooLate);
  if (fault && fault->trouble == Trouble::WrongJson) sums_.NoteWrongReply();
  if (isSlow_ && !fault) reply->delay = FromSeconds(random_.Between(0.05f, 1.6f));
  if (fault) Spoil(*reply, *fault);
  journal_.Add(fmt::format("{} {} {} {}", request.method, WithoutVersion(request.path), reply->status,
                           fault ? EnumName(fault->trouble) : ""));

  using enum Trouble;
  if (fault && (fault->trouble == NoAnswer || fault->trouble == Stall || fault->trouble == Delay))
    lastWithheld_ = journal_.Now();
  if (fault && fault->trouble == Trouble::WrongJson && request.path.starts_with("yendraconfig/"))
    hasCorruptedADocument_ = true;

  // Settled before `NoteCharge`, which may replace or clear `unconfirmed_`.
  const bool isRetry =
      unconfirmed_ && reply->status == 200 && !requestId.empty() && unconfirmed_->requestId == requestId;
  // Must come before the reset below, which would wipe the earlier charge that this one is
  // compared with. If a spin's reply is lost and the same id comes again with balances unchanged,
  // nothing is noted here and the retry confirms the charge.
  if (Balances() != before) NoteCharge(request, !isWhole);
  // Even a mere delay counts as not knowing, until a reply with balances comes without a fault.
  if (hasBalances) clientKnowsBalances_ = !fault;
  if ((hasBalances || isRetry) && isWhole) unconfirmed_.reset();
  return *std::move(reply);
}

std::optional<Misbehaviour> FaultyNetwork::DrawFault() {
  if (IsOffline()) return Misbehaviour{.trouble = Trouble::Dropped};
  // Repeats the same fault without a new draw, and without adding to the count of faults.
  if (outage_ && journal_.Now() < outageEnds_) return outage_;
  // The draw is at least 0, so 0 percent gives no faults.
  if (random_.Between(0, 99) >= faultPercent_) return std::nullopt;
  // Repeated entries weigh the draw: wrong JSON has 3 chances in 13, a delay and a status 2 each.
  static const std::vector kTroubles{Trouble::Delay,     Trouble::Delay,      Trouble::NoAnswer,  Trouble::Dropped,
                                     Trouble::Stall,     Trouble::BrokenJson, Trouble::WrongJson, Trouble::WrongJson,
                                     Trouble::WrongJson, Trouble::Status,     Trouble::Status,    Trouble::Redirect,
                                     Trouble::Html};
  static const std::vector kStatuses{400, 401, 403, 404, 409, 418, 429, 500, 502, 503, 504};
  Misbehaviour fault{.trouble = random_.Pick(kTroubles),
                     .seconds = random_.Between(0.1f, 15.f),
                     .seed = static_cast<uint32_t>(random_.Between(0, 1'000'000)),
                     .status = random_.Pick(kStatuses)};
  if (fault.trouble == Trouble::Status && fault.status == 401) {
    // Rolls 0 to 2 report a session taken elsewhere, 3 orders a new account, and the rest leave a
    // bare 401. The order is remembered so that a change of account isn't taken for a violation.
    const int roll = random_.Between(0, 9);
    if (roll < 3) fault.body.Set("SessionAcquiredElsewhere", true);
    if (roll == 3) fault.body.Set("ShouldCreateNewAccount", hasOrderedNewAccount_ = true);
  }
  if (fault.trouble != Trouble::WrongJson && random_.Between(0, 9) == 0) {
    outage_ = fault;
    // A start takes about ten requests in a row. Were each 15 seconds late, no client could load within a minute.
    outage_->seconds = std::min(fault.seconds, 4.0);
    outageEnds_ = journal_.Now() + random_.Between(5, 60);
  }
  ++faults_;
  return fault;
}

void FaultyNetwork::NoteCharge(const server::HttpRequest& request, bool isReplyLost) {
  const Charge charge{request.path, std::string(request.headers[network::kRequestIdHeader]), request.body};
  const bool isReceipt = charge.path.starts_with("purchase/");  // the server credits each only once
  // Lets a new wish pass: a touch or a receipt lies between the two charges, and the body differs
  // or there is no id. Two receipts with different bodies are two purchases. The same body under a
  // new id still counts as a repetition.
  if (unconfirmed_ && unconfirmed_->path == charge.path && (unconfirmed_->isFollowedByTouch || isReceipt) &&
      (charge.requestId.empty() || charge.body != unconfirmed_->body))
    unconfirmed_.reset();
  // `insert` fails if the id has been charged before. Requests without an id skip this test and
  // rely on the next.
  if (!charge.requestId.empty() && !chargedIds_.insert(charge.requestId).second) {
    doubleCharge_ = fmt::format("The server charged {} twice under one request id.", charge.path);
  } else if (unconfirmed_ && unconfirmed_->path == charge.path) {
    doubleCharge_ = fmt::format("After a lost reply, the client repeated {} under a new request id.", charge.path);
  }
  if (isReplyLost) unconfirmed_ = charge;
}

Json FaultyNetwork::Balances() const {
  const server::Account* account = server_.GetWorld().accounts.Find(accountId_);
  // A snapshot, as the server changes the account in place. Without a watched account it is empty
  // both before and after, so no charge is noted.
  return account ? Write(account->balances) : Json();
}

}  // namespace velkor::soak
