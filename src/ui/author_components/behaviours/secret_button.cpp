/*
 * Counts clicks on a hidden trigger and, when enough of them fall into one time window, starts two
 * preset actions through the router. The window is fixed by its first click and doesn't slide
 * along with later ones. The router must have been injected before the last click arrives.
 */
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/author_components/behaviours/behaviours.h"

namespace velkor::ui {

namespace {

/// Ten "OnClick" messages within five seconds close the current dialog and open the coupon dialog.
class SecretButton final : public Component {
 public:
  void Inject(sequencer::IActionRouter& router) { router_ = &router; }
  void OnClick() {
    const double now = GetScene().Clock().Time();
    // If the first click comes at 0 s, the tenth counts up to just before 5 s; a click at 5 s
    // starts a new window as its first.
    if (clicks_ == 0 || now - firstClick_ >= kWindow) {
      clicks_ = 0;
      firstClick_ = now;
    }
    if (++clicks_ < kClicks) return;
    clicks_ = 0;
    // Closing goes first, so that it is meant for the dialog open until now and not for the coupon
    // dialog.
    router_->StartAction(sequencer::EventActionPreset::CloseCurrentDialog);
    router_->StartAction(sequencer::EventActionPreset::Coupon);
  }
  friend void Describe(Fields& f, SecretButton&) { f.Message("OnClick", &SecretButton::OnClick); }

 private:
  static constexpr int kClicks = 10;
  static constexpr double kWindow = 5;  // seconds

  sequencer::IActionRouter* router_ = nullptr;
  int clicks_ = 0;
  double firstClick_ = 0;
};

}  // namespace

void AddSecretButton(Components& components) { components.Add<SecretButton>("SecretButton"); }

}  // namespace velkor::ui
