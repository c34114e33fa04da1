/*
 * Registers this module's components by name, so that they can be looked up by that name.
 */
#include "ui/components.h"

#include "engine/components.h"
#include "ui/dialogs/dialog.h"
#include "ui/hud_item.h"
#include "ui/loading/loading_bar.h"
#include "ui/loading/menu_transition.h"
#include "ui/sound/sound_controller.h"
#include "ui/viewport/cover_screen.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/viewport/portrait_place.h"

namespace velkor::ui {

void AddComponents(Components& components) {
  // The name is separate from the class: CameraNinePointAnchor is registered as "NinePointAnchor",
  // so renaming a class needn't change the name it is found by.
  components.Add<CameraNinePointAnchor>("NinePointAnchor");
  components.Add<CoverScreen>("CoverScreen");
  components.Add<Dialog>("Dialog");
  components.Add<HudItem>("HudItem");
  components.Add<LoadingBar>("LoadingBar");
  components.Add<MenuTransition>("MenuTransition");
  components.Add<PortraitPlace>("PortraitPlace");
  components.Add<SoundController>("SoundController");
}

}  // namespace velkor::ui
