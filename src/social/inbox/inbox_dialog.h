#pragma once

#include "ui/dialogs/dialog.h"

#include <functional>

namespace velkor::social {

struct InboxRow;
class InboxSystem;

/// Shows as many of the inbox's rows as "Rows" has children, each with "Title", "Text", "Button" and the icons
/// "GiftSign" and "NewsSign". "More" counts the rest, which move up as rows are collected, and "Empty" is shown without
/// any.
class InboxDialog final : public ui::Dialog {
 public:
  void Show(InboxSystem& inbox);

 private:
  void ShowRows();
  Task<> CoPress(std::function<TaskHandle()> press);

  InboxSystem* inbox_ = nullptr;
  bool isBusy_ = false;
  Subscriptions presses_;
};

}  // namespace velkor::social
