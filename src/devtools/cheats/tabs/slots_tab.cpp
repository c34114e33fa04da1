/*
 * Builds a tab with a button and a lock for each cheat of the games that are open. Both go through
 * one function that writes the cheat into the game's resolver: the button for a single outcome,
 * the lock until it is turned off. The resolver is also where the tab reads its initial state, so
 * a reopened panel shows what is still pending.
 */
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/button.h"
#include "engine/gui/toggle.h"
#include "engine/scene/scene.h"
#include "games/core/game_cheat_resolver.h"

namespace velkor::devtools {
namespace {

using games::GameCheatResolver;
using games::ViewSpecificCheat;
using games::ViewSpecificCheats;

/// The game may have closed since the panel opened.
void SetCheat(const ViewSpecificCheats& open, GameCheatResolver* resolver, std::optional<std::string> cheat,
              bool isLocked) {
  // The pointer is only compared here, not followed, because it may point to a resolver that no
  // longer exists.
  if (std::ranges::find(open.All(), resolver, &ViewSpecificCheat::resolver) == open.All().end()) return;
  resolver->upcomingCheat = std::move(cheat);
  resolver->isLocked = isLocked;
}

void SetViewSpecificCheats(Uses<games::ViewSpecificCheats> services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("Slots");
  const auto& open = services.Get<ViewSpecificCheats>();
  form.AddLabel("Hint", open.All().empty() ? "No game with cheats is open."
                                           : "A button forces the next outcome; Lock forces all that follow.");
  int number = 0;
  for (const ViewSpecificCheat& game : open.All()) {
    form.NewLine();
    GameCheatResolver* resolver = game.resolver;
    auto& group = panel.GetScene().Create("ToggleGroup", &panel.Object()).AddComponent<ToggleGroup>();
    group.SetAllowsNone(true);
    for (const auto& [menuText, cheat] : game.cheats) {
      // The number runs on across games, so two games with three cheats each get the paths 0 to 5
      // without a clash.
      const std::string path = fmt::format("CheatBtn_{}", number++);
      const auto use = [&open, resolver, cheat] { SetCheat(open, resolver, cheat, false); };
      Button& button = form.AddButton(path + "/Button", menuText, panel.Closing(use), 330);
      Toggle& lock = form.AddToggle(path + "/Toggle", "Lock", 100);
      lock.SetGroup(&group);
      // Restores the state before the listener is added below, so SetOn does not write the cheat
      // back through it.
      if (resolver->upcomingCheat == cheat) {
        button.SetInteractable(false);
        lock.SetOn(resolver->isLocked);
      }
      // Turning the lock off passes no cheat, which also clears the pending one and makes the
      // button usable again.
      KeepWith(lock.Object(), lock.Changed().AddListener([&open, &button, resolver, cheat](bool isOn) {
        SetCheat(open, resolver, isOn ? std::optional(cheat) : std::nullopt, isOn);
        button.SetInteractable(!isOn);
      }));
    }
  }
}

}  // namespace

CheatTab SlotsTab() { return &SetViewSpecificCheats; }

}  // namespace velkor::devtools
