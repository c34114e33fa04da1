/*
 * Steers a game server towards rare results and gives an account a past, with all chances drawn
 * from one seeded generator and the spin outcomes taken from the server's rules. Before a request
 * is answered, Prepare may send the same server a control request that settles what comes next;
 * afterwards NoteReply records a bonus game in the journal. AdvancePlayer changes the account
 * itself instead, and also decides whether Prepare helps with challenges until the next call.
 */
#include "tests/soak/random_run/outcomes.h"

#include "base/text/text.h"
#include "server/saga/journey.h"
#include "tests/soak/journal.h"

namespace velkor::soak {
namespace {

std::vector<std::string> KeysOf(const Json& object) {
  std::vector<std::string> keys;
  for (const auto& [key, value] : object.Members()) keys.emplace_back(key);
  return keys;
}

}  // namespace

Outcomes::Outcomes(uint32_t seed, server::GameServer& server, Journal& journal)
    : random_(seed), server_(server), world_(server.GetWorld()), journal_(journal) {
  const Json outcomes = world_.ReadRules("SlotOutcomes");
  // Outcomes marked as faults are kept apart, because ForceSpin may offer them only when faults
  // are allowed.
  for (const auto& [name, outcome] : outcomes.Members())
    (outcome["Fault"] ? faultySpinOutcomes_ : spinOutcomes_).emplace_back(name);
  if (OneIn(3)) world_.nextSignIn = Json::Object({{"User", "ben"}});
}

void Outcomes::Prepare(const server::HttpRequest& request, std::string_view accountId, bool hasFaults) {
  if (request.path.ends_with("/spin")) {
    ++spins_;
    const std::vector<std::string_view> segments = Split(request.path, '/');
    if (forcesSpins_ && OneIn(5)) ForceSpin(segments[segments.size() - 2], hasFaults);
    if (server::Account* account = world_.accounts.Find(accountId); account && helpsWithChallenges_ && OneIn(6)) {
      server::Player player(world_, *account);
      if (server::RunningChallenge(player)) server::FillChallengeTasks(player);
    }
  } else if (request.path == "partner/store/purchase" && OneIn(3)) {
    static const std::vector<std::string> kEndings{"Pending", "Cancelled", "Error"};
    // Without faults the purchase is left pending; with them, each of the three endings can come.
    Control("partner/purchase", Json::Object({{"Status", hasFaults ? random_.Pick(kEndings) : kEndings[0]},
                                              {"Seconds", random_.Between(10, 300)}}));
  }
}

void Outcomes::NoteReply(const server::HttpRequest& request, const server::HttpReply& reply) {
  if (reply.status != 200 || !request.path.ends_with("/bonus/BonusGame")) return;
  if (const Json id = Json::Parse(reply.body)["BonusGame"]["BonusId"]) journal_.AddReached("bonus", id.AsText());
}

// Goes straight to the server and not through the faulty network, so no injected fault can hit it.
// A control request that the server refuses leaves no line in the journal.
void Outcomes::Control(const std::string& path, const Json& body) {
  const server::HttpReply reply =
      server_.Answer({.method = "POST", .path = "control/" + path, .query = {}, .headers = {}, .body = body.ToText()});
  if (reply.status == 200) journal_.Add("forcing " + body.ToText());
}

void Outcomes::ForceSpin(std::string_view game, bool hasFaults) {
  const Json rules = world_.ReadRules(fmt::format("Slots/{}", game));
  std::vector<std::vector<std::string>> kinds{spinOutcomes_, KeysOf(rules["Outcomes"]),
                                              KeysOf(rules["Mechanisms"]["BonusGames"])};
  if (hasFaults && OneIn(2)) kinds.push_back(faultySpinOutcomes_);
  // A list is picked first and then a name in it, so short lists get an equal share: with three
  // lists, one of two bonus games comes up in one of six forced spins. Empty lists have to go,
  // since no name could be picked from them.
  std::erase(kinds, std::vector<std::string>());
  Control(fmt::format("slots/{}", game),
          Json::Object({{"Outcomes", Json::Array({random_.Pick(random_.Pick(kinds))})}}));
}

void Outcomes::AdvancePlayer(server::Account& account) {
  if (account.level < 10) account.level += random_.Between(0, 5);
  const bool isBroke = OneIn(8);
  account.balances["Credits"] = isBroke ? Decimal(random_.Between(0, 3000)) : account.balances["Credits"] + 200'000;
  for (const char* currency : {"Premium", "Loyalty"})
    account.balances[currency] = isBroke ? Decimal() : account.balances[currency] + random_.Between(0, 300);
  helpsWithChallenges_ = OneIn(2);
  server::Player player(world_, account);
  if (OneIn(3) && !server::RunningChallenge(player)) AdvanceSaga(player);
}

/// Mostly up to the last node of a zone.
void Outcomes::AdvanceSaga(server::Player& player) {
  const auto rules = world_.Rules<server::SagaRules>("Saga");
  const server::SagaRules::Zone& goal = random_.Pick(rules.zones);
  // The search runs backwards and so finds the last node without a parent. It relies on each zone
  // having one.
  const auto lastMainNode =
      std::ranges::find(goal.nodes.rbegin(), goal.nodes.rend(), "", &server::SagaRules::Node::parent);
  const std::string& next = OneIn(3) ? random_.Pick(goal.nodes).id : lastMainNode->id;
  server::Journey journey(player);
  for (const server::SagaRules::Zone& zone : rules.zones) {
    for (const server::SagaRules::Node& node : zone.nodes) {
      // Returning here leaves the goal open and everything before it done: with zones of nodes a,
      // b and c, d, the goal d completes a, b and c.
      if (node.id == next) return;
      journey.MarkCompleted({zone.id, node.id, node.challenges.begin()->first});
    }
  }
}

std::vector<std::string> Outcomes::CouponCodes() const {
  const Json coupons = world_.ReadRules("Coupons");
  std::vector<std::string> codes;
  for (const Json& coupon : coupons.Items()) codes.emplace_back(coupon["Code"].AsText());
  return codes;
}

}  // namespace velkor::soak
