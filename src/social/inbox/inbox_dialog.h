#pragma once

#include "social/forward.h"
#include "social/inbox/inbox_system.h"
#include "ui/dialogs/dialog.h"

#include <cstddef>
#include <string>
#include <vector>

namespace velkor::social {

/// Shows the inbox's rows in a list that scrolls, made of copies of "Row1". Each has "Title", "Text", "Button", the
/// icons "GiftSign" and "NewsSign", and "Settled". "Empty" is shown without any.
///
/// Once it is open, nothing moves under the player's finger: a row that the inbox no longer has keeps its place,
/// without its button, and new ones are added at the end. Presses are dealt with one after another.
class InboxDialog final : public With<ui::Dialog, ui::CurrencyFly> {
 public:
  void Show(InboxSystem& inbox);

 private:
  struct Line {
    std::string id;
    Ref<GameObject> view;
    InboxRow row = {};  // as the inbox last had it
    bool isPressed = false, isSettled = false;
    Decimal chips = 0, gems = 0;  // that it has brought
  };

  void ShowRows();
  void AddLine(const std::string& id);
  void ShowLine(const Line& line) const;
  void OnCollected(const std::string& rowId, network::MetaCurrencyTypes currency, const Decimal& amount);
  void OnPressed(size_t index);
  Task<> CoPress(size_t index, TaskHandle previous);

  InboxSystem* inbox_ = nullptr;
  std::vector<Line> lines_;
  TaskHandle pressing_;
};

}  // namespace velkor::social
