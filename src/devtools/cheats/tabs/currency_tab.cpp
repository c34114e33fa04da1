/*
 * Builds the "Currencies" tab, with one row for each of four balances and a last row for the step
 * size. The row buttons act on BalanceCheats directly. Halving or doubling changes the steps
 * there, after which displayValue reads them back into the labels, so BalanceCheats remains the
 * one place that holds them.
 */
#include "base/text/number_format.h"
#include "base/text/text.h"
#include "devtools/cheats/balance_cheats.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/input_text.h"
#include "engine/text/text.h"

namespace velkor::devtools {
namespace {

/// Returns the label of the row's step.
Text& SetupCurrencyItem(DebugForm& form, BalanceCheats& cheats, const std::string& name, BalanceEnum currency) {
  const std::string row = "Layout/" + name;
  form.AddLabel(row + "/Name", name, 160);
  form.AddButton(
      row + "/Controls/Increment/Down", "-", [&cheats, currency] { cheats.ChangeBalance(currency, -1); }, 100);
  form.AddButton(row + "/Controls/Increment/Up", "+", [&cheats, currency] { cheats.ChangeBalance(currency, 1); }, 100);
  Text& step = form.AddLabel(row + "/ValueText", {}, 300);
  form.AddButton(row + "/Controls/Increment/Zero", "Zero", [&cheats, currency] { cheats.SetBalance(currency, 0); });
  InputText& input = form.AddInput(row + "/Controls/Value/InputValue", "new balance", 340);
  form.AddButton(row + "/Controls/Value/Set", "Set", [&cheats, &input, currency] {
    // Text that isn't a number, a negative value or one above kLargestValue is ignored without a
    // message, and the balance stays as it is. Zero is accepted.
    const std::optional<Decimal> value = Decimal::Parse(Trim(input.GetText()));
    if (value && value->Sign() >= 0 && *value <= BalanceCheats::kLargestValue) cheats.SetBalance(currency, *value);
  });
  form.NewLine();
  return step;
}

void SetupCurrencyCheat(Uses<BalanceCheats> services, CheatPanel& panel) {
  using enum BalanceEnum;
  DebugForm form = panel.AddTab("Currencies");
  auto& cheats = services.Get<BalanceCheats>();
  std::vector<std::pair<BalanceEnum, Text*>> steps;
  for (const auto& [name, currency] :
       {std::pair{"Chip", Chips}, {"Premium", Premium}, {"Loyalty", Loyalty}, {"LIP", Lip}}) {
    steps.emplace_back(currency, &SetupCurrencyItem(form, cheats, name, currency));
  }

  form.AddLabel("Value/Name", "Steps", 160);
  Text& shared = form.AddLabel("Value/ValueText", {}, 100);
  // The list of labels is copied into the closure, because the local vector is gone by the time a
  // button is pressed. The labels themselves are held by address and must live as long as the
  // buttons.
  const auto displayValue = [&cheats, &shared, steps] {
    shared.SetText(FormatNumberToCharacters(cheats.Step(Chips), 4));
    for (const auto& [currency, label] : steps) label->SetText(std::to_string(cheats.Step(currency)));
  };
  form.AddButton("Value/Controls/Down", "Halve", [&cheats, displayValue] {
    cheats.HalveSteps();
    displayValue();
  });
  form.AddButton("Value/Controls/Up", "Double", [&cheats, displayValue] {
    cheats.DoubleSteps();
    displayValue();
  });
  // The step labels were created empty, so this first call fills them.
  displayValue();
}

}  // namespace

CheatTab CurrencyTab() { return &SetupCurrencyCheat; }

}  // namespace velkor::devtools
