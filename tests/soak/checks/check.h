#pragma once

#include "engine/forward.h"
#include "framework/forward.h"

#include <string>
#include <vector>

namespace velkor::soak {

/// What the checks look at, once a frame.
struct CheckedFrame {
  Context& client;  // its root
  Scene& scene;
  double now;              // in seconds of the virtual clock
  bool hasFaults = false;  // replies may be late, wrong or missing
  bool checksLayout = true;
};

struct Problem {
  enum class Kind { Rule, Layout, Button };  // a broken rule ends a random run; the others are counted

  std::string what;      // a sentence, or what follows the object's name: "is covered by Body/Image"
  std::string object{};  // its path or the key of its text, which leads to its file; empty for a rule
  Kind kind = Kind::Rule;
};

/// Something that holds whoever plays, and whatever the content is.
class Check {
 public:
  virtual ~Check() = default;
  /// Returns what is wrong, each problem once.
  virtual std::vector<Problem> Update(const CheckedFrame& frame) = 0;
};

}  // namespace velkor::soak
