#pragma once

namespace velkor::slots {

/// The features that run after the win celebration.
class IPostWinFeatures {
 public:
  virtual ~IPostWinFeatures() = default;

  /// Whether they would be done at once for the latest spin.
  virtual bool PostWinCelebrationIsInstant() = 0;
};

}  // namespace velkor::slots
