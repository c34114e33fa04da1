/*
 * Ties the slot's surroundings to its screen: appearing locks the spin loop's UI and takes over
 * the back button, and disappearing undoes both after saving the session. Looping effects and
 * music are silenced on another path, when the context is destroyed.
 */
#include "games/slots/machine/basic_slots_sub_view_hooks.h"

#include "analytics/events/event_action_context.h"
#include "framework/context.h"
#include "framework/prefs/player_prefs.h"
#include "games/core/server_game_id.h"
#include "games/slots/machine/basic_slots_controller.h"
#include "games/slots/model/slot_options.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/hud/i_main_view.h"
#include "ui/sound/sound_manager.h"

namespace velkor::slots {

namespace {
constexpr double kMusicFadeSeconds = 0.5;
}

bool BasicSlotsSubViewHooks::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const {
  const bool isLocal = services_.Get<SlotOptions>().isLocal;
  // Of the two chip counters exactly one is visible: a local slot shows LOCALCHIPS and hides
  // CHIPS, any other slot the reverse.
  if (type == ui::MainViewHudItemType::LOCALCHIPS) return isLocal;
  if (type == ui::MainViewHudItemType::CHIPS) return !isLocal;
  return GameSubViewHooks::IsMainViewHudItemVisible(type);
}

void BasicSlotsSubViewHooks::OnViewWillAppear() {
  // The sound manager is fetched now and captured, so the callback needs no lookup while the
  // context is going away.
  closing_ = services_.Get<ContextDestroyedSignal>().AddOnce([this, &sounds = services_.Get<ui::SoundManager>()] {
    backButton_.End();
    sounds.StopAllLoopingSoundEffects();
    sounds.FadeMusic(0, kMusicFadeSeconds);
  });
  services_.Get<SpinLoop>().SetUiLocked(true);

  auto& hud = services_.Get<ui::IMainView>();
  // Holds the undo step, so that both the disappearing and the context's end can cancel the
  // override through End().
  backButton_ = Subscription([&hud] { hud.CancelBackButtonOverride(); });
  hud.SetBackButtonOverride([this] { GoBack(); });

  // A local slot leaves the last remembered game as it was.
  if (services_.Get<SlotOptions>().isLocal) return;
  services_.Get<PlayerPrefs>().SetString(PlayerPrefsKey::last_slot_game_name,
                                         services_.Get<games::ServerGameId>().Get());
}

void BasicSlotsSubViewHooks::OnViewWillDisappear() {
  services_.Get<BasicSlotsController>().SaveSession();
  backButton_.End();
  services_.Get<SpinLoop>().SetUiLocked(false);
}

void BasicSlotsSubViewHooks::GoBack() const {
  const std::string origin = services_.Get<ISource<sequencer::EventAction>>().Get().GetLoggingName();
  const sequencer::EventAction games =
      services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Games);
  services_.Get<sequencer::IActionRouter>().StartAction(
      games.WithTriggeringContext(std::make_shared<analytics::EventActionContext>(origin)));
}

}  // namespace velkor::slots
