/*
 * Turns the cheats registered in DeveloperCheat into tabs, one for each group, with a row of
 * widgets for each item. The item's type selects the AddWidget overload: a plain cheat gets a
 * button and its text inputs, a ranged integer gets buttons that step through its values. The
 * callbacks keep references to the items, so DeveloperCheat must keep them in place while the
 * panel exists.
 */
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/developer_cheat.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/button.h"
#include "engine/gui/input_text.h"
#include "engine/text/text.h"

namespace velkor::devtools {
namespace {

constexpr float kButtonWidth = 440;

std::string ToUpper(std::string text) {
  // std::toupper is undefined for negative values, which a plain char may hold, hence the cast to
  // unsigned char.
  for (char& c : text) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  return text;
}

void AddWidget(CheatPanel& panel, DebugForm& form, const std::string& id, const DeveloperCheatItem& item) {
  const std::string path = "Layout/" + id;
  // The button is created before its inputs, so its callback shares this list and finds the fields
  // that are added below. The texts are read at the press, in the order of parameterNames.
  const auto fields = std::make_shared<std::vector<InputText*>>();
  const auto run = [&item, fields] {
    DeveloperCheatItem::Inputs inputs;
    for (const InputText* field : *fields) inputs.push_back(field->GetText());
    item.callback(inputs);
  };
  form.AddButton(item.parameterNames.empty() ? path : path + "/Button", item.buttonName, panel.Closing(run),
                 kButtonWidth);
  for (const std::string& name : item.parameterNames) {
    // The size is read before the field is added, so numbering starts at InputField1.
    fields->push_back(&form.AddInput(fmt::format("{}/InputField{}", path, fields->size() + 1), name));
  }
}

void AddWidget(CheatPanel& panel, DebugForm& form, const std::string& id, DeveloperCheatItemRangeInt& item) {
  const std::string path = "Layout/" + id;
  // The minimum is part of the range, the maximum is not. Both are asked for once, when the tab is
  // built.
  const int minValue = item.setMinValue(), maxValue = item.setMaxValue();
  Button& apply = form.AddButton(path + "/Button", item.buttonName,
                                 panel.Closing([&item] { item.callback(item.currentValue); }), kButtonWidth);
  Text& label = form.AddLabel(path + "/Label1", std::to_string(item.currentValue), 80);
  const auto update = [&item, &label, minValue, maxValue](int value) {
    // Values wrap around at both ends: for a range from 1 to 5, going below 1 gives 4 and going
    // above 4 gives 1.
    item.currentValue = value < minValue ? maxValue - 1 : value >= maxValue ? minValue : value;
    item.callbackUpdateValue(item.currentValue);
    label.SetText(item.setValueLabel(item.currentValue));
  };
  const std::array buttons{
      &apply,
      &form.AddButton(path + "/ButtonLess", item.buttonMinName, [&item, update] { update(item.currentValue - 1); }),
      &form.AddButton(path + "/ButtonMore", item.buttonMaxName, [&item, update] { update(item.currentValue + 1); }),
      &form.AddButton(path + "/ButtonReset", item.buttonResetName,
                      [&item, update, maxValue] { update(item.callbackResetValue() % maxValue); })};
  // An empty range has no value to wrap to, and a maximum of zero would make the reset divide by
  // zero. The row is still shown for such an item, but its four buttons are disabled.
  if (minValue < maxValue && maxValue > 0) return;
  for (Button* button : buttons) button->SetInteractable(false);
  CheatLog().Error("There is an error on cheat button with id: {}", id);
}

void SetupDeveloperCheat(Uses<DeveloperCheat> services, CheatPanel& panel) {
  for (auto& [name, tab] : services.Get<DeveloperCheat>().Cheats()) {
    DebugForm form = panel.AddTab(ToUpper(name));
    for (auto& [id, item] : tab) {
      std::visit([&](auto& kind) { AddWidget(panel, form, id, kind); }, item);
      form.NewLine();
    }
  }
}

}  // namespace

CheatTab DeveloperTab() { return &SetupDeveloperCheat; }

}  // namespace velkor::devtools
