/*
 * Gives a HUD item its identity, its button and its way of appearing. Inject has to come before
 * SetUp, which listens to the locker, and SetUp before OnTap, since the type decides where the
 * button is looked for. From then on the button follows both the screen lock and whether the item
 * is tappable.
 */
#include "ui/hud/main_view_hud_item.h"

#include "ui/effects/motion/tween_effects.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {
namespace {

using enum MainViewHudItemType;

constexpr float kBouncePositionInterval = 0.25f, kBounceShakeInterval = 0.125f, kBounceMagnitude = 20;

/// Empty for the types that don't bounce.
std::optional<Vector3> BounceDirection(MainViewHudItemType type) {
  switch (type) {
    case BACKBUTTON:
    case MAINMENUBUTTON:
      return Vector3(1, 0, 0);
    case MAINMENU:
    case STOREBUTTON:
      return Vector3(0, 1, 0);
    case CHIPS:
    case LOCALCHIPS:
    case LOYALTY:
    case PREMIUM:
    case VIP:
      return Vector3(-1, 0, 0);
    default:
      return std::nullopt;
  }
}

}  // namespace

void MainViewHudItem::Inject(ConfigManager& config, ViewLockerManager& locker) {
  HUDItem::Inject(config);
  locker_ = &locker;
}

void MainViewHudItem::SetUp(std::string id, std::string parent, MainViewHudItemType type) {
  id_ = std::move(id);
  parent_ = std::move(parent);
  type_ = type;
  // The signals only report changes; the button's first state comes from SetTappable.
  Keep(locker_->LockViewSignal().AddListener([this] { UpdateButton(); }));
  Keep(locker_->UnlockViewSignal().AddListener([this] { UpdateButton(); }));
}

BaseButton* MainViewHudItem::Button() const {
  // The back button's component may sit on a child, even an inactive one; other types need it on
  // the item itself.
  return type_ == BACKBUTTON ? Object().GetComponentInChildren<BaseButton>(true) : GetComponent<BaseButton>();
}

void MainViewHudItem::OnTap(std::function<void()> handler) {
  if (BaseButton* button = Button()) Keep(button->ButtonPressedEvent().AddListener(std::move(handler)));
}

void MainViewHudItem::SetTappable(bool isTappable) {
  isTappable_ = isTappable;
  UpdateButton();
}

void MainViewHudItem::UpdateButton() {
  // Both conditions count, so unlocking the screen doesn't enable an item that leads nowhere.
  if (BaseButton* button = Button()) button->SetButtonEnabled(isTappable_ && !locker_->IsLocked());
}

void MainViewHudItem::Show() {
  // A child gets no motion of its own, whatever its type, as it moves along with its parent.
  if (!parent_.empty()) return ShowWith({});
  const std::optional<Vector3> direction = BounceDirection(type_);
  if (!direction && type_ != POPSICLE) return HUDItem::Show();
  Object().SetLocalPosition(GetPositions().showing);
  if (!direction) return ShowWith({});
  // The direction is scaled by 20: the back button gets an offset of (20, 0, 0), the store button
  // (0, 20, 0), and chips (-20, 0, 0).
  ShowWith(TweenEffects::BounceTransform(Object(), GetPositions().visible,
                                         {.offset = *direction * kBounceMagnitude,
                                          .moveDuration = Tuned(kBouncePositionInterval),
                                          .bounceDuration = Tuned(kBounceShakeInterval),
                                          .moveEase = Ease::ExpoInOut,
                                          .bounceOutEase = Ease::QuadOut,
                                          .bounceInEase = Ease::QuadIn}));
}

}  // namespace velkor::ui
