#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The buttons that sequence actions have made in one element. A button is disabled while the task of its press runs.
/// An action that is run again for the same button replaces its earlier handler, so that a press never counts twice.
class ActionButtons {
 public:
  struct Role {
    std::string_view action;  // a constant
    std::string subject = {};
    bool isLockable = false;
  };
  using OnPressed = std::function<TaskHandle()>;

  INJECT(ActionButtons(CoroutineRunner& runner));
  ~ActionButtons();

  void Add(const sequencer::TargetsParams& targets, const Role& role, const OnPressed& onPressed);
  /// The first that was added; null if there is none.
  ui::BaseButton* Find(std::string_view action, std::string_view subject) const;
  /// Disconnects its buttons.
  void Remove(std::string_view subject);
  void SetLocked(bool isLocked);

 private:
  struct Entry;

  Task<> CoPress(std::shared_ptr<Entry> entry, OnPressed onPressed);
  void UpdateEnabled(const Entry& entry) const;

  bool isLocked_ = false;
  std::vector<std::shared_ptr<Entry>> entries_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
