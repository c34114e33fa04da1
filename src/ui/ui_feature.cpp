/*
 * Registers the UI with the program's features: two binding modules, the scene components under
 * their names, and the action that waits for a tap.
 */
#include "ui/ui_feature.h"

#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "ui/edition_only.h"
#include "ui/sound/sound_controller.h"
#include "ui/transitions/loading_bar.h"
#include "ui/transitions/menu_transition.h"
#include "ui/ui_bindings.h"
#include "ui/view_bindings.h"
#include "ui/viewport/cover_screen.h"
#include "ui/viewport/hud_item.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/viewport/portrait_place.h"
#include "ui/widgets/wait_for_tap_action.h"

namespace velkor::ui {

void AddUi(FeatureRegistry& features) {
  features.AddRootModule<UiBindings>();
  // Comes after UiBindings, whose services it builds on: ViewManager takes the ViewportManager
  // bound there.
  features.AddRootModule<ViewBindings>();
  // The one component here whose registered name differs from its class.
  features.AddComponent<CameraNinePointAnchor>("NinePointAnchor");
  features.AddComponent<CoverScreen>("CoverScreen");
  features.AddComponent<HUDItem>("HUDItem");
  features.AddComponent<LoadingBar>("LoadingBar");
  features.AddComponent<MenuTransition>("MenuTransition");
  features.AddComponent<PortraitPlace>("PortraitPlace");
  features.AddComponent<SoundController>("SoundController");
  features.AddComponent<EditionOnly>("EditionOnly");
  features.Table<sequencer::CommonActions>().Add(&AddWaitForTapAction);
}

}  // namespace velkor::ui
