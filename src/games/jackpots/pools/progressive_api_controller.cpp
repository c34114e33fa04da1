/*
 * Asks for the state of several pools in a single background request and reads the answer into
 * state data.
 */
#include "games/jackpots/pools/progressive_api_controller.h"

namespace velkor::jackpots {

Task<std::optional<ProgressivesStateData>> ProgressiveApiController::CoGetProgressivePoolsState(
    std::vector<std::string> poolIds) {
  if (poolIds.empty()) co_return std::nullopt;
  std::string path = GetPath("state");
  // The first id follows '?', later ones '&': "a" and "b" append "?pools=a&pools=b".
  char separator = '?';
  for (const std::string& id : poolIds)
    path += fmt::format("{}pools={}", std::exchange(separator, '&'), network::EscapeUri(id));
  const network::ApiReply<Json> reply = co_await Send<Json>(Background, MayBeEmpty, network::Request::Get(path));
  co_return reply ? ReadProgressivesState((*reply)["ProgressivePools"]) : std::nullopt;
}

}  // namespace velkor::jackpots
