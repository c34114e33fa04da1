#pragma once

#include "engine/animation/tween.h"
#include "engine/templates/templates.h"
#include "framework/context.h"
#include "lobby/forward.h"
#include "lobby/slider/card_config.h"
#include "lobby/slider/card_strip.h"
#include "ui/navigation/sub_view_controller.h"
#include "ui/sound/sound_list.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace velkor::lobby {

enum class CardTransitionInEnum : uint8_t { BottomToTop, RightToLeft };
ENUM_NAMES(CardTransitionInEnum, BottomToTop, RightToLeft)

/// A screen that shows a strip of cards, which the player drags or pages through. A derived class says what the cards
/// are. Where they all have one template, only the cards near the screen have objects.
class CardSliderView : public With<ui::SubViewController, ui::CameraManager, ConfigManager, EventManager,
                                   config::IAssetBundleLoader, ui::SoundManager> {
 public:
  /// From 1.
  int GetPageNumber() const { return page_; }
  std::vector<GameObject*> GetActivePageCards() const;
  void ShowPreviousPage() { OnSliderPage(-1, true); }
  void ShowNextPage() { OnSliderPage(1, true); }
  /// The view keeps it until it is destroyed.
  void SetContext(Context::Pointer context);

  Context* GetContext() const override { return context_.get(); }
  bool UseDefaultBackground() const override { return true; }
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  /// The cards leave, are built anew and enter again.
  void Reload() override;
  TaskHandle PrepareView() override;
  TaskHandle PlayOpeningAnimation() override;
  void OnViewWillDisappear() override;
  TaskHandle PlayClosingAnimation() override;
  void OnLateUpdate() override;

 protected:
  struct Card {
    int dataIndex;
    Ref<GameObject> object;
    Subscription pressed = {};
  };
  struct CardConfigs {
    CardConfig defaults;
    std::vector<CardConfig> entries;
  };

  /// Everything but the number of entries. By default one row, with as many columns as fit.
  virtual CardStrip SetupLayoutConfig();
  virtual Task<CardConfigs> SetupCardConfig() = 0;
  virtual bool CheckIfCanEnableRecycling() const;
  /// Called for a new card object, and whenever a recycled one gets another entry.
  virtual void DecorateCard(GameObject& /*card*/, const CardConfig& /*config*/) {}
  /// The end of every build.
  virtual void LoadCards() {}
  /// The end of the opening animation.
  virtual void OnLobbyDisplayed() {}
  /// An override calls its base's.
  virtual void OnSliderPage(int pageDelta, bool shouldTween);

  /// Only the cards of the current page take input.
  void ActivateCards() { SetCardsActive(true); }
  void DeactivateCards() { SetCardsActive(false); }
  /// Whether the cards have entered and not begun to leave.
  bool HaveCardsSlidIn() const { return cardsSlideIn_; }
  /// The next entry moves no single cards.
  void SkipNextSlideIn() { shouldCardsSlideIn_ = false; }
  void GoToPageOf(int dataIndex, bool shouldTween) { OnSliderPage(strip_.PageOf(dataIndex) - page_, shouldTween); }
  bool IsClosing() const { return isClosing_; }

  const CardStrip& Strip() const { return strip_; }
  /// From left to right. An entry whose template is missing has none.
  const std::vector<Card>& Cards() const { return cards_; }
  CardConfig GetMergedCardConfigForIndex(int dataIndex) const;
  float Tuned(float seconds) const;

 private:
  friend void Describe(Fields& f, CardSliderView& view);

  // Building, in card_slider_view.cpp.
  Task<> CoPrepare();
  Task<> CoReloadView();
  Task<> CoFitToScreen();
  Task<> CoBuildSlider();
  void LayOutSlider();
  Task<Shared<Template>> CoGetCardPrefab(int dataIndex);
  Task<> CoBuildPageIndicator();
  void SetCardConfig(Card& card);
  void HandleCardRecycling();
  void DestroyAllCards();
  Vector2 ScreenSize() const;

  // Input and movement, in card_slider_movement.cpp.
  void SetCardsActive(bool areActive);
  void ApplyPageState(const Card& card) const;
  bool IsOnPage(const Card& card) const { return !paginateCards_ || strip_.IsShownOn(page_, card.dataIndex); }
  void EnableSlider(bool isEnabled);
  void ShowPageIndicator(bool isShown) const;
  void ShowArrows() const;
  void OnSliderDragging(Vector2 dragOffset);
  void OnSliderEndDrag(Vector2 dragOffset);
  std::vector<Ref<GameObject>> GetVisibleCards() const;
  Task<> CoOpen();
  Task<> CoTransitionCardsIn();
  Task<> CoTransitionCardsOut();
  void PlaySound(ui::SoundList sound, float volume, double delay = 0) const;

  Ref<ui::Slider> slider_;
  Ref<GameObject> previous_, next_;  // arrows at the screen's edges; may be missing
  CardTransitionInEnum cardTransitionInType_ = CardTransitionInEnum::RightToLeft;
  Vector2 sliderOffset_, pageIndicatorOffset_;
  bool paginateCards_ = true, shouldCardsSlideIn_ = true;
  float pageDragThreshold_ = 150;

  Context::Pointer context_;
  CardStrip strip_;
  CardConfigs configs_;
  std::map<std::string, Shared<Template>> cachedCardPrefabs_;
  std::vector<Card> cards_;
  Ref<ui::CardSliderPageIndicator> pageIndicator_;
  Vector3 sliderOriginalPos_, sliderOffscreenOffset_;
  Vector2 builtForScreen_;
  int page_ = 1;
  bool isUsingRecycling_ = false, isCardContentFullyVisible_ = false;
  bool cardsActive_ = false, cardsSlideIn_ = false, atPageMinOrMax_ = false;
  bool isClosing_ = false, isReloadDue_ = false;
  Tween glide_;
  TaskHandle changing_;  // opening or rebuilding; one at a time
};
void Describe(Fields& f, CardSliderView& view);

}  // namespace velkor::lobby
