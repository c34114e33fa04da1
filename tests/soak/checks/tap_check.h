#pragma once

#include "engine/forward.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "tests/soak/checks/check.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace velkor::soak {

/// Finds buttons that look enabled and do nothing. Within two seconds of a tap there must be a request, or something on
/// the screen must appear, leave, move or read differently. What changes all the time doesn't count, such as a clock or
/// the reels, nor does how the button itself moves under the finger.
class TapCheck final : public Check {
 public:
  /// Follows a tap on this control, unless it has been tried several times. Whoever `hasWaited` for six seconds has
  /// seen what else changes now and then.
  void NoteTap(const GameObject& control, double now, bool hasWaited = false);
  void NoteEffect() { watched_ = {}; }
  /// While this holds, another touch would hide what the tap does.
  bool IsWatching() const { return bool(watched_); }

  /// Faults can leave buttons without a use.
  std::vector<Problem> Update(const CheckedFrame& frame) override;

 private:
  struct Seen {
    size_t look = 0;
    int number = 0;        // of the latest look that has found it
    uint32_t changes = 0;  // a bit for each of the last seconds
    int second = 0;
  };

  /// Of the tapped button, as it was before.
  struct Part {
    size_t look, placeOfText;
    bool isRestless;
  };
  using Parts = std::unordered_map<uint32_t, Part>;

  void Collect(const GameObject& object, Parts& parts) const;
  bool HasButtonChanged() const;
  void LookAtScene(const Scene& scene, double now);
  void Look(const GameObject& object);
  bool IsRestless(const Seen& seen) const;
  void NoteChange(const Seen& seen);

  std::unordered_map<uint32_t, Seen> seen_;  // by creation number
  int looks_ = 0, second_ = 0;
  double nextLook_ = 0;
  bool hasWaited_ = false;

  Ref<const GameObject> watched_, tappedControl_;
  Vector3 position_;  // where it was tapped
  std::string path_;
  double tapped_ = 0;
  Parts before_;
  std::unordered_map<std::string, int> tries_;
};

}  // namespace velkor::soak
