#pragma once

#include "base/async/started_task.h"

namespace velkor::social {

/// What signing out needs of the saga. The default body serves a program without it.
class ISagaProgress {
 public:
  virtual ~ISagaProgress() = default;
  virtual TaskHandle FetchAllZoneState() { return {}; }
};

}  // namespace velkor::social
