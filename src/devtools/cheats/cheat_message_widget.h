#pragma once

#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/forward.h"
#include "engine/scene/component.h"

#include <string>
#include <string_view>

namespace velkor::devtools {

using CheatMessageWidgetServices = Uses<ui::IMainController, VelkorCounterCheatApiController, ui::ViewportManager>;

/// Lists the server's counters of the game that was open when it was created. It stays when the panel closes.
class CheatMessageWidget final : public Component {
 public:
  /// Replaces the one that is shown.
  static CheatMessageWidget& Create(CheatMessageWidgetServices services);
  /// False when none is shown.
  static bool Remove(CheatMessageWidgetServices services);

  void OnRefresh();
  void CheatVelkorCounter(std::string_view counterId, const network::VelkorCounterCheatRequest& change);

 private:
  void Show(VelkorCounterCheatApiController::Call call);
  Task<> CoShow(VelkorCounterCheatApiController::Call call);

  VelkorCounterCheatApiController* api_ = nullptr;
  std::string gameId_;
};

}  // namespace velkor::devtools
