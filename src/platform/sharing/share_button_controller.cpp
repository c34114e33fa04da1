/*
 * Starts the native share action when the button is pressed, and shows or hides the whole object
 * by two independent permissions. `Inject` must run before a press, since the handler uses the
 * pointers that it sets.
 */
#include "platform/sharing/share_button_controller.h"

#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::platform {

void ShareButtonController::Inject(sequencer::IActionRouter& router, ui::SoundManager& sounds) {
  router_ = &router;
  sounds_ = &sounds;
}

void ShareButtonController::OnFirstFrame() {
  auto* button = ui::FindComponent<ui::BaseButton>(Object(), "Share");
  // Without the child there is nothing to press, but the visibility setters still work.
  if (!button) return;
  Keep(button->ButtonPressedEvent().AddListener([this] {
    router_->StartAction(sequencer::EventAction(sequencer::EventActionSystem::Social, "NativeShare"));
    sounds_->PlaySoundEffect({"main", ui::SoundList::SFX_share_button_click});
  }));
}

void ShareButtonController::SetAllowShowFromConfig(bool isAllowed) {
  allowShowFromConfig_ = isAllowed;
  UpdateVisibility();
}

void ShareButtonController::SetAllowShowFromQuestWidget(bool isAllowed) {
  allowShowFromQuestWidget_ = isAllowed;
  UpdateVisibility();
}

void ShareButtonController::UpdateVisibility() const {
  // Both permissions are needed. The one from the configuration starts as false, so calling only
  // `SetAllowShowFromQuestWidget(true)` hides the object.
  Object().SetActive(allowShowFromConfig_ && allowShowFromQuestWidget_);
}

}  // namespace velkor::platform
