#pragma once

#include "engine/scene/ref.h"
#include "lobby/cards/card_actions.h"
#include "lobby/forward.h"

#include <string_view>

namespace velkor::lobby {

/// The widget whose four buttons lead to the saga, the capsule draw, the inbox and the collections. It raises
/// "WidgetButtonLocked", "WidgetButtonReady" and "WidgetButtonLockPressed".
class ElementLobbyNavigationController {
 public:
  struct Buttons {
    Ref<ui::BaseButton> saga, gacha, inbox, collections;
  };

  using Dependencies = Uses<ui::ClientConfigLoader, sequencer::GameManifestModel, sequencer::IActionRouter,
                            sequencer::PresetEventActionLoader, Resources, ui::ViewLockerManager>;

  INJECT(ElementLobbyNavigationController(Dependencies services, CardActions& card))
      : services_(services), card_(card) {}
  /// Replaces earlier buttons.
  void NavigationWidgetButtonCreate(Buttons buttons);

 private:
  void SetState();
  void SetEnabled(bool isEnabled) const;
  void OnFeaturePressed(std::string_view name);
  void OnInboxPressed();
  void ToggleInboxTooltip();

  Dependencies services_;
  CardActions& card_;
  Buttons buttons_;
  Ref<ui::Tooltip> tooltip_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::lobby
