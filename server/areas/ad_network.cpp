#include "network/transport/random_id.h"
#include "server/areas.h"

namespace velkor::server {

/// The regional edition's ad network. It pays for each video that it has handed out once, straight to the account.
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
}

}  // namespace velkor::server
