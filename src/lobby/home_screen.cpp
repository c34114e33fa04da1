/*
 * Runs the home screen and the system that leads to it. `StartAction` asks the main controller for
 * a transition with a manifest refresh attached, and `CoInitSubView` supplies the screen's object.
 * On the screen, `PrepareView` wires up the cards, and `PlayOpeningAnimation` makes them pop up
 * one after another.
 */
#include "lobby/home_screen.h"

#include "config/documents/yendra_manifest_loader.h"
#include "engine/animation/tween.h"
#include "engine/gui/button.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::lobby {

TaskHandle HomeScreen::PrepareView() {
  for (GameObject* card : cards_->Children()) {
    // `Keep` holds the subscription, which would otherwise be a discarded temporary. Every card
    // opens the same notice.
    Keep(card->GetComponent<Button>()->Clicked().AddListener([this] {
      ui::GenericDialog soon;
      soon.title = "META/GAME_OPENS_SOON_TITLE";
      soon.message = "META/GAME_OPENS_SOON";
      soon.messageWrapText = true;
      soon.ok = "META/UI_OK_BUTTON";
      dialogs_->ShowDialog(ui::DialogPriority::DEFAULT, soon);
    }));
  }
  InitializationHasCompleted();
  return {};
}

TaskHandle HomeScreen::PlayOpeningAnimation() { return StartTask(CoDealCards()); }

Task<> HomeScreen::CoDealCards() {
  const AppConfig& config = config_->Config();
  const float arrival = config.MasterAnimationTuner(0.3f), pause = config.MasterAnimationTuner(0.05f);
  std::vector<Tween> arrivals;
  for (GameObject* card : cards_->Children()) {
    // Read before the scale is zeroed, since it is the size to which the tween must return.
    const Vector3 size = card->LocalScale();
    card->SetLocalScale({});
    arrivals.push_back(Tween(*card, arrival, Ease::BackOut).ScaleTo(size));
  }
  // Starts only after the loop above has shrunk all the cards, so none shows at full size while it
  // waits for its turn.
  for (Tween& tween : arrivals) {
    tween.Start();
    if (pause > 0) co_await Seconds(pause);
  }
  co_await arrivals.back();
}

void Describe(Fields& f, HomeScreen& screen) { f("Cards", screen.cards_); }

TaskHandle HomeSystem::StartAction(const sequencer::EventAction& action) {
  // Documents that have changed are fetched behind the loading screen.
  const auto refresh = [&services = services_] {
    return services.Get<config::YendraManifestLoader>().TryManualRefresh(
        [&events = services.Get<EventManager>()] { return events.refreshedManifest.Dispatch(); });
  };
  return services_.Get<ui::IMainController>().Transition(action, {.type = sequencer::TransitionType::Menu}, refresh);
}

Task<GameObject*> HomeSystem::CoInitSubView(sequencer::EventAction) {
  const Shared<Template> original = resources_.Load<Template>("Screens/Lobby");
  // Gives null if the template can't be loaded. Otherwise the screen is created inactive.
  co_return original ? &scene_.InstantiateInactive(*original, nullptr, &services_) : nullptr;
}

}  // namespace velkor::lobby
