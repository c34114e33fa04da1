/*
 * Searches the visible texts of the scene twice a second for two defects: a placeholder that was
 * never filled in, and, in the current dialog, an amount of nothing. Each is reported as a layout
 * problem, once per name, as known_ remembers the names.
 */
#include "tests/soak/checks/text_check.h"

#include "config/texts/localized_text.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <regex>

namespace velkor::soak {
namespace {

constexpr double kSecondsBetweenLooks = 0.5;

/// Its key, or the path of one that has none.
std::string NameOf(const Text& text) {
  const auto* localized = text.GetComponent<config::LocalizedText>();
  // Texts with the same key share a name, and so a single report.
  return localized && !localized->Key().empty() ? localized->Key() : text.Object().Path();
}

}  // namespace

std::vector<Problem> TextCheck::Update(const CheckedFrame& frame) {
  // kPlaceholder may occur anywhere, as in "{0} chips"; kNothing must match the whole text, so "0
  // chips" counts but "100 chips" doesn't.
  static const std::regex kPlaceholder(R"(\{\d)"),
      kNothing(R"((\+|×)0|(\$|€|¥)0(\.00)?|0 ?(chips|Chips|gems|Edelsteine|チップ|籌碼|筹码))");
  if (frame.hasFaults || frame.now < next_) return {};
  next_ = frame.now + kSecondsBetweenLooks;
  const ui::IActiveDialog* dialog = frame.client.Get<ui::IDialogQueueManager>().CurrentDialog();
  std::vector<Problem> problems;
  for (const GameObject* root : frame.scene.Roots()) {
    for (const Text* text : root->GetComponentsInChildren<Text>()) {
      const std::string& wording = text->GetText();
      if (!text->IsEnabled() || text->GetColor().a < 0.5f) continue;
      const bool isUnfinished = std::regex_search(wording, kPlaceholder);
      const bool isNothing = dialog && text->Object().IsBelow(dialog->Object()) && std::regex_match(wording, kNothing);
      // Only a text with a defect gets as far as the insertion.
      if (!(isUnfinished || isNothing) || !known_.insert(NameOf(*text)).second) continue;
      problems.push_back({fmt::format("says \"{}\"", wording), NameOf(*text), Problem::Kind::Layout});
    }
  }
  return problems;
}

}  // namespace velkor::soak
