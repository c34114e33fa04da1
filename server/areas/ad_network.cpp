#include "network/transport/random_id.h"
#include "server/areas.h"

namespace velkor::server {
namespace {

constexpr std::string_view kTakenOffers = "TakenAdOffers";

}  // namespace

/// The regional edition's ad network. It pays once for each video that it has handed out and for each offer,
/// straight to the account.
void AddAdNetwork(Routes& routes, World& world) {
  const auto playerOf = [&world](const Call& call) {
    Account* account = world.accounts.Find(call.body["UserId"].AsText());
    return account ? Player(world, *account) : throw Refusal(404, "There is no such user.");
  };
  routes.OnOpen("POST ad-network/videos", [&world, playerOf](Call& call) {
    const std::string id = network::MakeRandomId();
    playerOf(call).Store("Video", id);
    return Json::Object({{"VideoId", id}, {"Seconds", world.ReadRules("Publisher")["VideoSeconds"]}});
  });
  routes.OnOpen("POST ad-network/rewards", [&world, playerOf](Call& call) {
    Player player = playerOf(call);
    const auto id = player.Load<std::string>("Video");
    if (id.empty() || id != call.body["VideoId"].AsText()) throw Refusal(409, "That video isn't playing.");
    const Decimal amount = world.ReadRules("Publisher")["CreditsForVideo"].AsDecimal();
    player.Store("Video", std::string());
    player.Add(Currency::Credits, amount, "VideoBonus");
    return Json::Object({{"Amount", amount}});
  });

  routes.OnOpen("POST ad-network/offers", [&world, playerOf](Call& call) {
    Json open = world.ReadRules("Publisher")["CreditsForOffers"];
    for (const std::string& id : playerOf(call).Load<std::vector<std::string>>(kTakenOffers)) open.Remove(id);
    return Json::Object({{"Offers", open}});
  });
  routes.OnOpen("POST ad-network/offers/*", [&world, playerOf](Call& call) {
    Player player = playerOf(call);
    const Json amount = world.ReadRules("Publisher")["CreditsForOffers"][call.arguments[0]];
    auto taken = player.Load<std::vector<std::string>>(kTakenOffers);
    if (!amount || std::ranges::count(taken, call.arguments[0]) > 0) throw Refusal(409, "That offer isn't open.");
    taken.push_back(call.arguments[0]);
    player.Store(kTakenOffers, taken);
    player.Add(Currency::Credits, amount.AsDecimal(), "VideoBonus");
    return Json::Object({{"Amount", amount}});
  });
}

}  // namespace velkor::server
