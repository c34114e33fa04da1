#pragma once

#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "games/forward.h"
#include "games/slots/model/config/win_config.h"

#include <string>

namespace velkor::slots {

/// One payline on the screen, with the label of what it paid. Derived classes draw the line below its object.
class IPaylineView {
 public:
  IPaylineView(CoroutineRunner& runner, WinViews& views, GameObject& object, std::string id);
  virtual ~IPaylineView() = default;

  const std::string& Id() const { return id_; }
  /// Null once the slot's views are gone.
  GameObject* GetGameObject() const { return object_.Get(); }

  void Show(Vector3 localPosition);
  /// Removes the amount too, also one that is still loading.
  void HideInstant();
  /// Replaces the amount that is shown. The position is in the line's space.
  TaskHandle ShowWinAmount(const WinningAmountTextInfo& textInfo, const Decimal& winnings, Vector3 lastSymbolPosition);

 protected:
  WinViews& views_;

 private:
  Task<> CoShowWinAmount(WinningAmountTextInfo textInfo, Decimal winnings, Vector3 position);
  void ClearWinAmount();

  const std::string id_;
  Ref<GameObject> object_, amount_;
  TaskScope amountTask_;
};

}  // namespace velkor::slots
