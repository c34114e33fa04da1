#pragma once

#include "base/async/started_task.h"

namespace velkor::social {

class ISagaMapMetaModel {
 public:
  virtual ~ISagaMapMetaModel() = default;
  virtual TaskHandle FetchAllZoneState() = 0;
};

// STUB: there is no saga map yet.
struct NoSagaMap final : ISagaMapMetaModel {
  TaskHandle FetchAllZoneState() override { return {}; }
};

}  // namespace velkor::social
