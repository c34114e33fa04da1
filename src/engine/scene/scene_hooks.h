#pragma once

#include "engine/scene/scene.h"

#include <cstddef>
#include <vector>

namespace velkor::detail {

/// Components of a tree whose hooks are about to run. They are listed first, since hooks may change the tree; the
/// lists of all changes under way share one stack.
class SceneHooks {
 public:
  explicit SceneHooks(Scene& scene) : stack_(scene.hooksToRun_), begin_(stack_.size()) {}
  SceneHooks(const SceneHooks&) = delete;
  SceneHooks& operator=(const SceneHooks&) = delete;
  ~SceneHooks() { stack_.resize(begin_); }

  void Add(Component& component) { stack_.push_back(&component); }
  template <class Visit>
  void ForEach(Visit visit) {
    for (size_t i = begin_, end = stack_.size(); i < end; ++i) visit(*stack_[i]);
  }
  template <class Visit>
  void ForEachFromLast(Visit visit) {
    for (size_t i = stack_.size(); i > begin_; --i) visit(*stack_[i - 1]);
  }

 private:
  std::vector<Component*>& stack_;
  size_t begin_;
};

}  // namespace velkor::detail
