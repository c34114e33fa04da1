/*
 * Moves the strip of cards and decides when it takes input. A drag past the threshold deactivates
 * the cards, its end picks a page, and OnSliderPage glides there and activates them again. The
 * entry and exit coroutines move the cards themselves and keep cardsSlideIn_ false meanwhile,
 * which holds back page animation and input. Once isClosing_ is set, neither cards nor slider can
 * be turned on again.
 */
#include "framework/config_manager.h"
#include "lobby/cards/card_parallaxers.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/slider/card_slider_view.h"
#include "ui/effects/motion/tween_effects.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/scaling_button.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/scrolling/slider.h"

#include <algorithm>
#include <cmath>

namespace velkor::lobby {

using enum ui::SoundList;

namespace {

constexpr float kCardPositionInterval = 0.25f, kCardCascadeInterval = 0.125f, kPageSlideInterval = 0.5f;
constexpr float kBounceInterval = 0.125f, kBounceMagnitude = 20;
constexpr float kActiveCardScale = 0.96f;  // clear of the buttons in the corners
constexpr float kInactiveCardScale = 0.87f;
constexpr float kSlideMoveThreshold = 32;  // a shorter drag may still be a tap

Vector3 CardScale(float scale) { return {scale, scale, 1}; }

}  // namespace

void CardSliderView::SetCardsActive(bool areActive) {
  cardsActive_ = areActive && !isClosing_;
  for (const Card& card : cards_) {
    auto* button = card.object->GetComponent<ui::BaseButton>();
    if (button) button->SetAcceptingInput(cardsActive_ && IsOnPage(card) && button->IsButtonEnabled());
  }
}

// A ScalingButton has a default scale of its own, so it gets the same value as the object. Input
// is set here too, because a page turn or a recycled entry changes which cards are on the page.
void CardSliderView::ApplyPageState(const Card& card) const {
  const Vector3 scale = CardScale(IsOnPage(card) ? kActiveCardScale : kInactiveCardScale);
  card.object->SetLocalScale(scale);
  if (auto* button = card.object->GetComponent<ui::ScalingButton>()) {
    button->SetDefaultScale(scale);
    button->SetAcceptingInput(cardsActive_ && IsOnPage(card) && button->IsButtonEnabled());
  }
}

void CardSliderView::EnableSlider(bool isEnabled) {
  // Cuts short a page glide that is still running, so two glides never pull the slider at once.
  if (!isEnabled) glide_.Stop();
  slider_->SetSlideable(isEnabled && !isClosing_ && (!isCardContentFullyVisible_ || slider_->CanSlideIfFullyVisible()));
}

void CardSliderView::OnSliderDragging(Vector2 dragOffset) {
  for (const Card& card : cards_) {
    if (auto* parallaxer = card.object->GetComponent<IParallaxer>()) parallaxer->DoParallax(dragOffset);
  }
  if (Length(dragOffset) < kSlideMoveThreshold) return;
  DeactivateCards();
  if (!paginateCards_) return;
  // A purely vertical drag, or one at the slider's end, changes no scales. The flag lets the sound
  // play once until the strip moves again or the drag ends.
  if (dragOffset.x == 0 || slider_->AtBounds(true, false)) {
    if (!std::exchange(atPageMinOrMax_, true)) PlaySound(SFX_card_down, 0.8f);
    return;
  }
  atPageMinOrMax_ = false;
  // The scales have swapped fully after a drag of two thirds of the screen's width. At width 1000,
  // a drag of 200 gives 0.75 * 200 / 500 = 0.3, so cards on the page shrink to 0.933 and the
  // others grow to 0.897.
  const float share = std::min(0.75f * std::abs(dragOffset.x) / (ScreenSize().x / 2), 1.f);
  for (const Card& card : cards_) {
    card.object->SetLocalScale(
        CardScale(Lerp(kActiveCardScale, kInactiveCardScale, IsOnPage(card) ? share : 1 - share)));
  }
}

void CardSliderView::OnSliderEndDrag(Vector2 dragOffset) {
  atPageMinOrMax_ = false;
  if (!cardsSlideIn_ || isClosing_) return;
  if (paginateCards_ && strip_.Pages() > 1) {
    // A drag to the left leads to the next page. With the default threshold of 150, -200 turns the
    // page and -100 gives 0. On the last page the clamp also gives 0, and OnSliderPage then glides
    // back to where the page belongs.
    const int direction = std::abs(dragOffset.x) < pageDragThreshold_ ? 0 : dragOffset.x < 0 ? 1 : -1;
    return OnSliderPage(std::clamp(page_ + direction, 1, strip_.Pages()) - page_, true);
  }
  for (const Card& card : cards_) {
    if (auto* parallaxer = card.object->GetComponent<IParallaxer>()) parallaxer->UndoParallax(0);
    if (!cardsActive_) ApplyPageState(card);
  }
  ActivateCards();
}

// A pageDelta of 0 is a valid call: it brings the slider back to the current page from wherever it
// stands.
void CardSliderView::OnSliderPage(int pageDelta, bool shouldTween) {
  if (!cardsSlideIn_) shouldTween = false;  // a jiggle would leave an entering card where it is at that moment
  if (pageDelta != 0 && shouldTween) PlaySound(SFX_cards_fanup, 0.4f);
  EnableSlider(false);
  // The inner max keeps the upper bound at 1 or more, since std::clamp requires that it is not
  // below the lower one.
  page_ = std::clamp(page_ + pageDelta, 1, std::max(strip_.Pages(), 1));
  if (pageIndicator_) pageIndicator_->ChangePage(page_ - pageIndicator_->CurrentPage());

  Vector3 target = slider_->GetUIPos();
  // Measured from where the slider stands now, after any glide was stopped, so the time fits the
  // way that is left: 0.7 of a page takes 0.35 s before tuning.
  const float distance = strip_.PageOffset(page_) - target.x, pages = std::abs(distance) / strip_.PageWidth();
  const float duration = shouldTween ? pages * Tuned(kPageSlideInterval) : 0;
  target.x += distance;
  for (const Card& card : cards_) {
    if (!cardsActive_ || pageDelta != 0) ApplyPageState(card);  // a tap's press animation goes on
    auto* parallaxer = card.object->GetComponent<IParallaxer>();
    if (!parallaxer) continue;
    // Active cards do not jiggle, so the jiggle follows a drag that deactivated them, not a turn
    // made while they still took input.
    if (duration > 0 && !cardsActive_ && IsOnPage(card)) {
      parallaxer->DoJiggleParallax(distance, pages + 0.5f);
    } else {
      parallaxer->UndoParallax(duration);
    }
  }

  const auto settle = [this] {
    if (!cardsSlideIn_) return;  // the entry turns input on
    ActivateCards();
    EnableSlider(true);
  };
  if (duration > 0) {
    glide_ = slider_->TweenUIPositionTo(duration, target, Ease::CubicOut, settle);
    return;
  }
  slider_->SetUIPos(target);
  // A jump covers the whole way in one step, so the objects get their new entries now and not at
  // the next late update. The position must be set first, as recycling reads it.
  if (isUsingRecycling_) HandleCardRecycling();
  settle();
}

std::vector<Ref<GameObject>> CardSliderView::GetVisibleCards() const {
  // Half a column is added so that a card counts while only its edge shows. With a width of 1000
  // and columns of 300, the reach is 650.
  const float reach = (ScreenSize().x + static_cast<float>(strip_.columnWidth)) / 2;
  std::vector<Ref<GameObject>> visible;
  for (const Card& card : cards_) {
    if (std::abs(card.object->Position().x - Component::Object().Position().x) < reach) visible.push_back(card.object);
  }
  return visible;
}

// Kept in changing_ so that no reload or refit starts during the opening, and so that closing can
// stop it.
TaskHandle CardSliderView::PlayOpeningAnimation() { return changing_ = StartViewTask(CoOpen()); }

Task<> CardSliderView::CoOpen() {
  co_await CoTransitionCardsIn();
  co_await SubViewController::PlayOpeningAnimation();
  OnLobbyDisplayed();
}

Task<> CardSliderView::CoTransitionCardsIn() {
  cardsSlideIn_ = false;
  EnableSlider(false);
  DeactivateCards();
  const auto bounce = [this](GameObject& object, Vector3 target, Vector3 overshoot, Ease ease) {
    return ui::TweenEffects::BounceTransform(
        object, target,
        {overshoot, Tuned(kCardPositionInterval), Tuned(kBounceInterval), ease, Ease::QuadOut, Ease::QuadIn});
  };
  Tween last;
  if (isCardContentFullyVisible_ && cardTransitionInType_ == CardTransitionInEnum::BottomToTop) {
    PlaySound(SFX_ui_card_slide_enter_bottom, 0.5f);
    services_.Get<ui::SoundManager>().PlaySoundEffect({"main", SFX_ui_clickping_05},
                                                      {.volume = 0.5f, .delay = Tuned(kCardPositionInterval)});
    last = bounce(slider_->Object(), sliderOriginalPos_, {0, kBounceMagnitude}, Ease::ExpoIn);
  } else {
    // Back from its place off screen before the visible cards are gathered, because
    // GetVisibleCards goes by positions on the screen. The exchange below makes a skipped slide-in
    // count for one entry only.
    slider_->Object().SetLocalPosition(sliderOriginalPos_);
    const auto cards = std::exchange(shouldCardsSlideIn_, true) ? GetVisibleCards() : std::vector<Ref<GameObject>>();
    const Vector3 offset(ScreenSize().x + static_cast<float>(strip_.columnWidth), 0);
    // All cards are moved away before the first wait. Otherwise the later ones would stand in
    // their final places until their turn came.
    for (const Ref<GameObject>& card : cards) card->SetLocalPosition(card->LocalPosition() + offset);
    for (const Ref<GameObject>& card : cards) {
      if (card != cards.front()) co_await Seconds(Tuned(kCardCascadeInterval));
      last = bounce(*card, card->LocalPosition() - offset, {-kBounceMagnitude, 0}, Ease::ExpoInOut);
      PlaySound(SFX_cards_in, 0.5f);
    }
  }
  // The tweens have equal lengths, so the one started last also ends last.
  co_await last;
  cardsSlideIn_ = true;
  ActivateCards();
  ShowPageIndicator(true);
  EnableSlider(true);
}

void CardSliderView::OnViewWillDisappear() {
  // Set before the rest, so that nothing called later can turn input back on.
  isClosing_ = true;
  changing_.Stop();
  EnableSlider(false);
  DeactivateCards();
  ShowPageIndicator(false);
}

TaskHandle CardSliderView::PlayClosingAnimation() { return StartViewTask(CoTransitionCardsOut()); }

Task<> CardSliderView::CoTransitionCardsOut() {
  // With recycling off, no late update can put a leaving card back in its place on the strip.
  // CoBuildSlider decides about recycling anew.
  cardsSlideIn_ = isUsingRecycling_ = false;
  EnableSlider(false);
  ShowPageIndicator(false);
  DeactivateCards();
  PlaySound(SFX_cards_out, 0.5f, kCardCascadeInterval);
  const std::vector<Ref<GameObject>> cards = GetVisibleCards();
  // With a width of 1000 and columns of 300 the cards move 1322.5 to the left, so one at the far
  // right limit of 650 ends at -672.5, out of sight.
  const Vector3 offset(-1.15f * (ScreenSize().x + static_cast<float>(strip_.columnWidth) / 2), 0);
  Tween last;
  for (const Ref<GameObject>& card : cards) {
    if (card != cards.front()) co_await Seconds(Tuned(kCardCascadeInterval));
    last = Tween(*card, Tuned(kCardPositionInterval), Ease::ExpoInOut).MoveBy(offset).Start();
  }
  co_await last;
  DestroyAllCards();
}

void CardSliderView::PlaySound(ui::SoundList sound, float volume, double delay) const {
  services_.Get<ui::SoundManager>().PlaySoundEffect({LobbyBundle(services_.Get<ConfigManager>().Config()), sound},
                                                    {.volume = volume, .delay = delay});
}

}  // namespace velkor::lobby
