/*
 * Builds the "Dialog" tab, a searchable list of buttons that start the actions of a config.
 * SetupDialogCheat puts the search field into the header and starts CoFill, which loads the
 * config. From then on a change of the search text makes AddButtons clear the form and build the
 * matching buttons anew. The search field survives this because it belongs to the header's form.
 */
#include "base/text/letter_case.h"
#include "config/configs_map.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/cheat_trigger_config.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/button.h"
#include "engine/gui/input_text.h"
#include "engine/scene/game_object.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::devtools {
namespace {

bool Matches(std::string_view name, std::string_view search) {
  // Searching for an empty text yields an empty range, which would count as no match, so that case
  // is answered first.
  return search.empty() || !std::ranges::search(name, search, {}, ToLower, ToLower).empty();
}

using DialogTabServices = Uses<config::ConfigsMap, sequencer::PresetEventActionLoader>;

void AddButtons(DialogTabServices services, CheatPanel& panel, DebugForm form, const CheatTriggerConfig& triggers,
                std::string_view search) {
  form.Clear();
  for (const CheatTriggerConfig::Cheat& cheat : triggers.cheats) {
    if (!cheat.action || !Matches(cheat.name, search)) continue;
    // The action is copied into the callback, so the button doesn't depend on the config entry.
    const auto start = [services, &panel, action = *cheat.action] {
      panel.StartAction(services.Get<sequencer::PresetEventActionLoader>().CreateEventAction(action));
    };
    form.AddButton("Cheat", cheat.name, panel.Closing(start)).Object().SetName(cheat.name);
  }
}

Task<> CoFill(DialogTabServices services, CheatPanel& panel, DebugForm form, InputText& search) {
  auto& configs = services.Get<config::ConfigsMap>();
  const auto triggers = co_await configs.GetYendraConfig<CheatTriggerConfig>(config::ConfigKeys::CheatTrigger);
  if (!triggers) co_return;
  // Captures its own copies of the form and the config handle, since it runs long after this
  // coroutine has ended.
  const auto build = [services, &panel, form, triggers](const std::string& text) {
    AddButtons(services, panel, form, *triggers, text);
  };
  KeepWith(panel.Object(), search.Changed().AddListener(build));
  // Text typed while the config was loading came before the listener, so the first list is built
  // from what the field holds now.
  build(search.GetText());
}

void SetupDialogCheat(DialogTabServices services, CheatPanel& panel) {
  std::optional<DebugForm> header;
  const DebugForm form = panel.AddTab("Dialog", &header);
  panel.StartTask(CoFill(services, panel, form, header->AddInput("InputFieldSearch", "search", 500)));
}

}  // namespace

CheatTab DialogTab() { return &SetupDialogCheat; }

}  // namespace velkor::devtools
