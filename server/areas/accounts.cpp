#include "network/transport/random_id.h"
#include "server/areas.h"

namespace velkor::server {

void AddAccounts(Routes& routes, World& world) {
  routes.OnOpen("POST users/device", [&world](Call& call) {
    const std::string_view deviceId = call.body["DeviceId"].AsText("");
    if (deviceId.empty()) throw Refusal(400, "An account needs a DeviceId.");
    const std::string password = network::MakeRandomId();
    Account& account = world.accounts.Create(deviceId, password);
    account.balances[EnumName(Currency::Credits)] = 1'000'000;
    account.balances[EnumName(Currency::Premium)] = 20;
    return Json::Object({{"Id", account.id}, {"Password", password}, {"QvaId", account.id}});
  });
}

}  // namespace velkor::server
