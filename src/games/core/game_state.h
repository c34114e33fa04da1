#pragma once

#include "base/async/task.h"
#include "network/models/common_response.h"

#include <optional>

namespace velkor::games {

/// Base of the replies to a game's state request.
struct BasicGameState {
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, BasicGameState& s);

/// The player's saved state of one game. Each kind of game binds its own.
class IGameStateSource {
 public:
  virtual ~IGameStateSource() = default;

  /// Requests the state and publishes it in the context. False, with nothing changed, when the request fails or the
  /// reply is unusable.
  virtual Task<bool> CoLoadState() = 0;
};

}  // namespace velkor::games
