#pragma once

#include "devtools/cheats/cheat_api_controllers.h"
#include "engine/scene/component.h"

#include <string>
#include <string_view>

namespace velkor::devtools {

/// Lists the server's counters of the game that was open when it was created. It stays when the panel closes.
class CheatMessageWidget final : public Component {
 public:
  /// Replaces the one that is shown.
  static CheatMessageWidget& Create(Services& services);
  /// False when none is shown.
  static bool Remove(Services& services);

  void OnRefresh();
  void CheatVelkorCounter(std::string_view counterId, const network::VelkorCounterCheatRequest& change);

 private:
  void Show(VelkorCounterCheatApiController::Call call);
  Task<> CoShow(VelkorCounterCheatApiController::Call call);

  VelkorCounterCheatApiController* api_ = nullptr;
  std::string gameId_;
};

}  // namespace velkor::devtools
