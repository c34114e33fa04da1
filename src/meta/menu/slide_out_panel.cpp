/*
 * Slides a panel between two positions and decides when it closes. Toggle and Close go through
 * Slide, which sets isOpen_ before anything moves; CoSlide picks its target from that flag, so it
 * tells where the panel is heading and not where it is. Disabling skips the slide and puts the
 * panel in its closed place at once.
 */
#include "meta/menu/slide_out_panel.h"

#include "engine/animation/tween.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "framework/config_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::meta {

void SlideOutPanel::Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions) {
  config_ = &config;
  raycasts_ = &raycasts;
  interruptions_ = &interruptions;
  Keep(interruptions.ClosingSignal().AddListener([this] { Close(); }));
}

void SlideOutPanel::OnCreated() { Object().SetLocalPosition(closePosition_); }

void SlideOutPanel::Toggle() {
  if (!sliding_.IsRunning()) Slide(!isOpen_);
}

void SlideOutPanel::Close() {
  if (isOpen_) Slide(false);
}

void SlideOutPanel::Slide(bool open) {
  // Comes before isOpen_ is set: should this reach the panel's own Close, that finds it closed and
  // does nothing.
  if (open) interruptions_->ClosePanels();
  isOpen_ = open;
  whileOpen_ = open ? interruptions_->Open() : Subscriptions();
  // While it closes, whatever has closed it goes first: a sign-in would end the session in which a game loads. The
  // panel behind the buttons still takes the taps, or they would open a game behind it.
  for (ui::BaseButton* button : Object().GetComponentsInChildren<ui::BaseButton>(true)) {
    if (auto* collider = button->GetComponent<BoxCollider>()) collider->SetEnabled(open);
  }
  if (open) {
    if (Content()) Content()->SetActive(true);
    OnOpening();
  }
  // If Content() is the panel's own object, as in MainMenuTooltip, activating it may already have
  // started a slide through OnEnabled. Stopping that one leaves a single slide.
  sliding_.Stop();
  // While the object is inactive, just the flag is kept, and OnEnabled starts the slide later.
  if (IsActiveAndEnabled()) sliding_ = StartTask(CoSlide());
}

Task<> SlideOutPanel::CoSlide() {
  const AppConfig& config = config_->Config();
  co_await Tween(Object(), config.MasterAnimationTuner(config.mainMenuPopInterval),
                 isOpen_ ? Ease::BackOut : Ease::BackIn)
      .MoveTo(isOpen_ ? openPosition_ : closePosition_);
  // Hidden after the tween, so that the content stays visible on its way out.
  if (!isOpen_ && Content()) Content()->SetActive(false);
}

void SlideOutPanel::OnEnabled() {
  if (isOpen_) sliding_ = StartTask(CoSlide());
}

void SlideOutPanel::OnDisabled() {
  // With the flag cleared, a panel that was open comes back closed, unless it is toggled in
  // between.
  isOpen_ = false;
  whileOpen_.Clear();
  if (Content()) Content()->SetActive(false);
  Object().SetLocalPosition(closePosition_);
}

void SlideOutPanel::OnUpdate() {
  if (!isOpen_ || sliding_.IsRunning()) return;
  const std::span<const Touch> touches = GetScene().System<Input>().Touches();
  if (std::ranges::none_of(touches, [](const Touch& touch) { return touch.phase == TouchPhase::Began; })) return;
  // One new touch is enough to get here, but all current touches are tested: a finger resting
  // inside keeps the panel open while another taps outside.
  if (std::ranges::none_of(touches, [this](const Touch& touch) { return IsInside(touch.position); })) Close();
}

bool SlideOutPanel::IsInside(Vector2 screenPoint) const {
  const std::optional<RayHit> hit = raycasts_->Raycast(screenPoint);
  // A touch that hits nothing counts as outside. So does each touch when inside_ is empty.
  if (!hit) return false;
  const GameObject& touched = hit->collider->Object();
  return std::ranges::any_of(inside_, [&touched](const Ref<GameObject>& object) {
    return object && (object.Get() == &touched || touched.IsBelow(*object));
  });
}

void Describe(Fields& f, SlideOutPanel& panel) {
  f("ClosePosition", panel.closePosition_)("OpenPosition", panel.openPosition_);
}

}  // namespace velkor::meta
