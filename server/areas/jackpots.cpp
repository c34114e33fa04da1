/*
 * Reports the jackpot pools to players and lets a control route change them. One function writes
 * the report, both as a part of the start-up reply and for the state route, so the two have the
 * same form.
 */
#include "server/world.h"

namespace velkor::server {

void AddJackpots(Routes& routes, World& world) {
  world.rulesTypes.Add<OrderedMap<std::string, JackpotRules>>("Jackpots", "jackpot pool");
  const auto report = [&world](Player& player, Json& reply) {
    // Needs an existing account for the player, as the result of `Find` is used directly.
    reply.Set("ProgressivePools", world.jackpots.Report(player.Id(), world.accounts.Find(player.Id())->socialUser,
                                                        world.levels.BetMultipliersAt(player.Level())));
  };
  world.startUpParts.push_back(report);

  // Always all pools: the client keeps only the latest state.
  routes.On("GET progressive/state", [report](Call& call) {
    Json reply = Json::Object();
    report(*call.player, reply);
    return reply;
  });

  routes.OnOpen("POST control/jackpots/*", [&world](Call& call) {
    const std::string& poolId = call.arguments[0];
    // Both fields are optional and may come together. The pool grows before the win, and the reply
    // reads its value after both.
    if (const Json& units = call.body["Grow"]) world.jackpots.Grow(poolId, units.AsDecimal());
    if (const Json& winner = call.body["Winner"]) world.jackpots.LetSomebodyWin(poolId, winner.AsText() == "Anonymous");
    return Json::Object({{"Value", world.jackpots.Value(poolId)}});
  });
}

}  // namespace velkor::server
