/*
 * Makes cards outside the lobby show a game and start it when tapped. CoInitGameCard fills the
 * card's view from the catalogue, and LaunchGameOnPress adds the component that listens to the
 * button. The sequencer action runs both for its targets, one after another, and adds no tap
 * handling where the first finds no view or no entry.
 */
#include "lobby/menu_cards/game_card_button.h"

#include "framework/config_manager.h"
#include "lobby/cards/lobby_item_bindings.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/menu_cards/progress_card.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::lobby {

namespace {

class GameCardButton final : public With<Component, ConfigManager, sequencer::IActionRouter, ui::IDialogQueueManager,
                                         sequencer::PresetEventActionLoader, ui::SoundManager> {
 public:
  void OnCreated() override {
    auto& button = Object().GetOrAddComponent<ui::BaseButton>();
    Keep(button.ButtonPressedEvent().AddListener([this, &button] { OnPress(button); }));
  }

 private:
  void OnPress(ui::BaseButton& button) {
    auto* card = GetComponent<ProgressCard>();
    if (!card) return;
    if (!card->IsLaunchable()) return card->DownloadIfRequired();
    // Input goes off only on the launch path, so a second tap can't start the action twice, while
    // a card that had to download can be tapped again.
    button.SetAcceptingInput(false);
    // Closing the dialog may destroy this card and its context.
    const std::optional<sequencer::EventActionConfig> action = card->Config().action;
    // The references are fetched while this component still exists; after the dialog closes, only
    // locals may be used.
    auto& router = services_.Get<sequencer::IActionRouter>();
    const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
    services_.Get<ui::SoundManager>().PlaySoundEffect(
        {LobbyBundle(services_.Get<ConfigManager>().Config()), ui::SoundList::SFX_game_card_click});
    services_.Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
    if (action) router.StartAction(presets.CreateEventAction(*action));
  }
};

Task<> CoInjectGameNameLegacy(GameNameInjectionParams p, GameCardButtonServices services) {
  for (const sequencer::TargetGameObject& target : p.targets) {
    const Ref<GameObject> card = target.Get();
    if (co_await CoInitGameCard(services, card, p.type)) LaunchGameOnPress(*card);
  }
}

}  // namespace

Task<bool> CoInitGameCard(GameCardButtonServices services, Ref<GameObject> card, std::string gameName) {
  const LobbyCatalogue catalogue = co_await LobbyCatalogue::CoLoad(services);
  const LobbyCard* config = catalogue.FindGameCard(gameName);
  // Looked up after the catalogue has loaded, because the card may be destroyed during that wait.
  auto* view = card ? card->GetComponent<ILobbyCardView>() : nullptr;
  if (view && config) view->Init(*config);
  co_return view != nullptr&& config != nullptr;
}

// GetOrAddComponent keeps a second call from adding a second listener, which would handle each tap
// twice.
void LaunchGameOnPress(GameObject& card) { card.GetOrAddComponent<GameCardButton>(); }

void AddInjectGameNameLegacyAction(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("InjectGameNameLegacy", &CoInjectGameNameLegacy);
}

}  // namespace velkor::lobby
