#include "tests/soak/checks/tap_check.h"

#include "engine/animation/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/button.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::soak {
namespace {

constexpr double kSecondsForAnEffect = 2, kSecondsBetweenLooks = 0.25;
/// What has changed in each of the last four seconds, as a clock does, changes by itself.
constexpr uint32_t kEachOfFour = 0b1111'0, kAnyOfFive = 0b11111'0;
/// For how long a button shows that it has been pressed; until another tap surely counts.
constexpr double kSecondsOfPress = 0.2, kSecondsBetweenTaps = 1;
constexpr int kMostTries = 8;

/// Only the derived ones move by themselves under the finger.
bool ShowsPress(const GameObject& control) {
  const auto* button = control.GetComponent<ui::BaseButton>();
  return !button || typeid(*button) != typeid(ui::BaseButton);
}

/// In a timed game, a tile that has no like neighbour shakes at the first tap, but not again.
bool IsTile(const GameObject& control) { return control.Parent() && control.Parent()->Name() == "grid"; }

template <class T>
void Add(size_t& hash, const T& value) {
  hash = hash * 31 + std::hash<T>()(value);
}

size_t PlaceOf(const GameObject& object) {
  size_t place = 0;
  for (const Vector3& part : {object.LocalPosition(), object.LocalRotation(), object.LocalScale() * 50}) {
    Add(place, std::lround(part.x));
    Add(place, std::lround(part.y));
    Add(place, std::lround(part.z));
  }
  return place;
}

/// What a player can see of it.
size_t LookOf(const GameObject& object) {
  size_t look = PlaceOf(object);
  if (const auto* text = object.GetComponent<Text>()) Add(look, text->GetText());
  if (const auto* button = object.GetComponent<ui::BaseButton>()) Add(look, button->IsButtonEnabled());
  if (const auto* sprite = object.GetComponent<SpriteRenderer>()) {
    Add(look, static_cast<const void*>(sprite->GetSprite().Get()));
    Add(look, sprite->IsEnabled());
    Add(look, std::lround(sprite->GetColor().a * 10));
  }
  return look;
}

}  // namespace

void TapCheck::NoteTap(const GameObject& control, double now, bool hasWaited) {
  if (IsTile(control) || (!control.GetComponent<ui::BaseButton>() && !control.GetComponent<Button>())) return;
  tappedControl_ = control;
  // A button ignores the second of two quick taps, and so do arrows while the page still moves.
  if (now < std::exchange(tapped_, now) + kSecondsBetweenTaps) return;
  std::string path = control.Path();
  if (tries_[path]++ >= kMostTries) return;
  LookAtScene(control.GetScene(), now);
  nextLook_ = now;
  watched_ = control;
  position_ = control.Position();
  path_ = std::move(path);
  hasWaited_ = hasWaited;
  before_.clear();
  Collect(control, before_);
}

std::vector<Problem> TapCheck::Update(const CheckedFrame& frame) {
  const double now = frame.now;
  // A dialog that the player asks for during a spin comes afterwards.
  if (frame.hasFaults || !frame.client.Get<ui::IDialogQueueManager>().QueueIsEmpty()) watched_ = {};
  if (frame.hasFaults) return {};
  if (now < nextLook_) return {};
  nextLook_ = watched_ ? now : now + kSecondsBetweenLooks;
  LookAtScene(frame.scene, now);
  if (!watched_ || (ShowsPress(*watched_) && now < tapped_ + kSecondsOfPress)) return {};
  const bool hasMoved = watched_->Position() != position_;  // with a dialog that grows, so the tap has missed it
  const bool hasChanged = hasMoved || !watched_->IsActiveInHierarchy() || HasButtonChanged();
  if (!hasChanged && now < tapped_ + kSecondsForAnEffect) return {};
  watched_ = {};
  if (hasChanged) return {};
  tries_[path_] = kMostTries;
  return {{"did nothing after a tap", path_, Problem::Kind::Button}};
}

void TapCheck::Collect(const GameObject& object, Parts& parts) const {
  if (object.GetComponent<ParticleSystem>()) return;
  const auto seen = seen_.find(object.CreationNumber());
  const bool isRestless = seen != seen_.end() && IsRestless(seen->second);
  // A clock may still shake.
  parts[object.CreationNumber()] = {LookOf(object), object.GetComponent<Text>() ? PlaceOf(object) : 0, isRestless};
  for (const GameObject* child : object.Children()) {
    if (child->IsActive()) Collect(*child, parts);
  }
}

bool TapCheck::HasButtonChanged() const {
  Parts now;
  Collect(*watched_, now);
  return now.size() != before_.size() || std::ranges::any_of(before_, [&now](const auto& entry) {
           const auto part = now.find(entry.first);
           return part == now.end() || part->second.placeOfText != entry.second.placeOfText ||
                  (!entry.second.isRestless && part->second.look != entry.second.look);
         });
}

void TapCheck::LookAtScene(const Scene& scene, double now) {
  ++looks_;
  second_ = static_cast<int>(now);
  if (now > tapped_ + kSecondsBetweenTaps) tappedControl_ = {};
  for (const GameObject* root : scene.Roots()) {
    if (root->IsActive()) Look(*root);
  }
  std::erase_if(seen_, [this](const auto& entry) {
    const bool hasGone = entry.second.number != looks_;
    if (hasGone && !before_.contains(entry.first)) NoteChange(entry.second);
    return hasGone;
  });
}

void TapCheck::Look(const GameObject& object) {
  if (object.GetComponent<ParticleSystem>()) return;
  const bool isOfButton = watched_ && (&object == watched_.Get() || object.IsBelow(*watched_));
  const size_t look = LookOf(object);
  const auto [entry, isNew] = seen_.try_emplace(object.CreationNumber());
  Seen& seen = entry->second;
  const bool hasChanged = !isNew && seen.look != look;
  const int seconds = second_ - std::exchange(seen.second, second_);
  seen.changes = seconds < 32 ? seen.changes << seconds : 0;
  // What a tap changes doesn't change by itself, however often the robot taps.
  const bool isByTap = tappedControl_ && (&object == tappedControl_.Get() || object.IsBelow(*tappedControl_));
  seen.changes |= hasChanged && !isByTap ? 1 : 0;
  if ((isNew || hasChanged) && !isOfButton) NoteChange(seen);
  seen.look = look;
  seen.number = looks_;
  for (const GameObject* child : object.Children()) {
    if (child->IsActive()) Look(*child);
  }
}

bool TapCheck::IsRestless(const Seen& seen) const {
  return hasWaited_ ? (seen.changes & kAnyOfFive) != 0 : (seen.changes & kEachOfFour) == kEachOfFour;
}

void TapCheck::NoteChange(const Seen& seen) {
  if (!IsRestless(seen)) watched_ = {};
}

}  // namespace velkor::soak
