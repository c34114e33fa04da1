#pragma once

namespace velkor {

/// While it exists, a `RecordCheck` on this thread lets a number break its rules if it is the member's default, which
/// means the same as leaving it out.
struct AcceptedDefaults {
  AcceptedDefaults();
  ~AcceptedDefaults();
  AcceptedDefaults(const AcceptedDefaults&) = delete;
  AcceptedDefaults& operator=(const AcceptedDefaults&) = delete;

 private:
  bool outer_;
};

}  // namespace velkor
