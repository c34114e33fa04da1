#pragma once

#include "base/async/started_task.h"
#include "base/reflect/enum_names.h"
#include "network/models/award_info.h"

#include <cstdint>
#include <functional>

namespace velkor::ui {

/// What caused an award. The document "CompositeDialogs" names the elements for each.
enum class AwardDialogType : int32_t {
  None,
  Gacha,
  SagaComplete,
  SagaZoneComplete,
  FelganAward,
  FelganInSagaAward,
  Inbox,
  IAPAward
};
ENUM_NAMES(AwardDialogType, None, Gacha, SagaComplete, SagaZoneComplete, FelganAward, FelganInSagaAward, Inbox,
           IAPAward)

/// Presents what the server has granted. The balances have it already.
class IFelganDialogDisplayer {
 public:
  virtual ~IFelganDialogDisplayer() = default;

  /// One dialog for each of the award's containers. One that hasn't opened when the screen changes follows to the next
  /// screen. The callback runs and the task ends when the last has closed, also when there was nothing to show or it
  /// couldn't be shown.
  virtual TaskHandle ShowAward(AwardDialogType type, network::AwardInfo award, std::function<void()> callback = {},
                               bool isUnasked = false) = 0;
};

}  // namespace velkor::ui
