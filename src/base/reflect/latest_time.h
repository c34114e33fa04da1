#pragma once

#include "base/reflect/field_type.h"
#include "base/time/date_time.h"

namespace velkor {

/// For reading records in which no time lies after `latest`. Where one does, read again with its excess as the shift:
/// all such times then move back together.
struct LatestTime : FieldContext {
  explicit LatestTime(DateTime latest) : latest(latest) {}

  void Apply(DateTime& time);

  DateTime latest;
  TimeSpan shift{0};
  TimeSpan excess{0};  // by how much the last time that was read lies after `latest`
};

}  // namespace velkor
