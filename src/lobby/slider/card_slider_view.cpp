/*
 * Builds the strip of cards and keeps it in step with its data and the screen. CoPrepare attaches
 * the drag listeners and runs CoBuildSlider, which fetches the entries, lays out the slider and
 * creates the card objects off screen, ready for the entry animation. From then on OnLateUpdate
 * recycles cards, places the arrows and starts a reload or a refit, one at a time through
 * changing_. While recycling is on, cards_ holds consecutive entries from left to right.
 */
#include "lobby/slider/card_slider_view.h"

#include "base/log/static_logger.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "ui/hud/i_main_view.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/scrolling/slider.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

namespace {

constexpr int kCardsPerFrame = 10, kMostPageDots = 24;

}  // namespace

void CardSliderView::SetContext(Context::Pointer context) {
  context_ = std::move(context);
  Keep(Subscription([this] { context_.reset(); }));
}

bool CardSliderView::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const { return !ui::IsSlotHudItem(type); }

TaskHandle CardSliderView::PrepareView() { return StartViewTask(CoPrepare()); }

Task<> CardSliderView::CoPrepare() {
  if (!slider_) co_return InitializationHasCompleted(false);
  // Read before the first build, which shifts the slider off screen relative to this position.
  sliderOriginalPos_ = slider_->Object().LocalPosition();
  Keep(slider_->DraggingEvent().AddListener([this](Vector2 offset) { OnSliderDragging(offset); }));
  Keep(slider_->EndDragEvent().AddListener([this](Vector2 offset) { OnSliderEndDrag(offset); }));
  co_await CoBuildSlider();
  InitializationHasCompleted();
}

// Only leaves a request for OnLateUpdate. Several requests before it is taken up make one reload,
// and one made during the opening or another change waits for its end.
void CardSliderView::Reload() { isReloadDue_ = true; }

void CardSliderView::OnLateUpdate() {
  if (isUsingRecycling_) HandleCardRecycling();
  ShowArrows();
  if (!cardsSlideIn_ || isClosing_ || changing_.IsRunning()) return;
  // A reload goes before a refit because it lays everything out for the new screen size anyway.
  // The flag is cleared at the start, so a request that comes during the reload causes another.
  if (std::exchange(isReloadDue_, false)) {
    changing_ = StartViewTask(CoReloadView());
  } else if (ScreenSize() != builtForScreen_) {
    changing_ = StartViewTask(CoFitToScreen());
  }
}

Task<> CardSliderView::CoReloadView() {
  // Remembered as an entry and not as a page, since the build goes back to page 1 and the number
  // of cards per page may change. The jump comes before the entry, so that the cards of the right
  // page slide in.
  const int firstOnPage = (page_ - 1) * strip_.CardsPerPage();
  co_await CoTransitionCardsOut();
  co_await CoBuildSlider();
  if (firstOnPage > 0) GoToPageOf(firstOnPage, false);
  co_await CoTransitionCardsIn();
  auto& events = services_.Get<EventManager>();
  events.subViewLoadedSignal.Dispatch(*this);
  events.subViewOpenedSignal.Dispatch(*this);
}

/// The first card of the current page stays in view.
Task<> CardSliderView::CoFitToScreen() {
  const int firstOnPage = (page_ - 1) * strip_.CardsPerPage();
  const CardStrip layout = SetupLayoutConfig();
  if (layout.columnsPerPage == strip_.columnsPerPage) {
    // Only the width is taken over: the fresh layout does not know the number of entries, and
    // copying all of it would lose that.
    strip_.columnWidth = layout.columnWidth;
    for (const Card& card : cards_) card.object->SetLocalPosition(strip_.CardPosition(card.dataIndex));
    LayOutSlider();
  } else {
    co_await CoBuildSlider();
  }
  // A rebuild leaves the slider off screen for an entry animation that does not follow here.
  // GoToPageOf below then also turns on the input that the build turned off.
  slider_->Object().SetLocalPosition(sliderOriginalPos_);
  ShowPageIndicator(true);
  GoToPageOf(firstOnPage, false);
}

CardStrip CardSliderView::SetupLayoutConfig() { return CardStrip::ForScreen(ScreenSize().x); }

Task<> CardSliderView::CoBuildSlider() {
  EnableSlider(false);
  DestroyAllCards();
  page_ = 1;
  strip_ = SetupLayoutConfig();
  configs_ = co_await SetupCardConfig();
  // The number of entries must be in the strip before LayOutSlider, which derives the content size
  // and the pages from it.
  strip_.entries = static_cast<int>(configs_.entries.size());
  LayOutSlider();
  slider_->ResetUIPosToStart();
  slider_->Object().SetLocalPosition(sliderOriginalPos_ + sliderOffscreenOffset_);

  // The count is tested first, so the template check, which reads entry 0, is not reached with an
  // empty list.
  const bool recycles = strip_.entries > strip_.RecycledCards() && CheckIfCanEnableRecycling();
  for (int i = 0; i < (recycles ? strip_.RecycledCards() : strip_.entries); ++i) {
    if (const Shared<Template> prefab = co_await CoGetCardPrefab(i)) {
      SetCardConfig(cards_.emplace_back(i, GetScene().Instantiate(*prefab, slider_->GetUITransform())));
    } else {
      // The entry is left out, but the others keep their own index and so their places, with a gap
      // between them.
      QvLog::LogError("Can't get prefab for index: {}", i);
    }
    // Spreads the work over frames: 25 cards pause after the 10th and the 20th.
    if ((i + 1) % kCardsPerFrame == 0) co_await NextFrame();
  }
  // Stays false until the loop is done, as late updates run between its frames and must not
  // recycle a half-built set. A missing card rules recycling out, because the indices would no
  // longer be consecutive.
  isUsingRecycling_ = recycles && std::ssize(cards_) == strip_.RecycledCards();
  if (paginateCards_) co_await CoBuildPageIndicator();
  LoadCards();
}

void CardSliderView::LayOutSlider() {
  const Vector2 screen = builtForScreen_ = ScreenSize(), content = strip_.ContentSize();
  const bool hasPages = paginateCards_ && strip_.Pages() > 1;
  isCardContentFullyVisible_ = !hasPages && content.x <= screen.x;
  // The anchor below puts the centre of the first column so that the shown part lies in the
  // middle. With a screen of 1000 and columns of 300, content of 900 fits and starts at -300.
  // Unpaged content of 1500 starts at -350, its left edge on the screen's, and can travel 500.
  const float shownWidth = isCardContentFullyVisible_ ? content.x : hasPages ? strip_.PageWidth() : screen.x;
  const float travel = hasPages ? -strip_.PageOffset(strip_.Pages()) : content.x - shownWidth;
  slider_->SetColliderSize({isCardContentFullyVisible_ ? content.x : screen.x, content.y, 1});
  slider_->SetColliderPosition(sliderOffset_);
  slider_->SetUIAnchorPosition(sliderOffset_ + Vector2((static_cast<float>(strip_.columnWidth) - shownWidth) / 2, 0));
  slider_->SetUIBounds(0, 0, travel, 0);
  // Fitting content waits below the screen, wider content to the right of it.
  sliderOffscreenOffset_ = isCardContentFullyVisible_ ? Vector3(0, -screen.y) : Vector3(screen.x, 0);
}

Task<Shared<Template>> CardSliderView::CoGetCardPrefab(int dataIndex) {
  const CardConfig config = GetMergedCardConfigForIndex(dataIndex);
  if (config.bundleName.empty() || config.assetPath.empty()) {
    QvLog::LogError("Card configuration for index[{}] missing bundleName[{}] or assetPath[{}]", dataIndex,
                    config.bundleName, config.assetPath);
    co_return {};
  }
  // The reference stays valid across the wait, since inserting into a std::map does not move its
  // other elements. A null entry is no lasting result: the next call asks the loader again.
  Shared<Template>& prefab = cachedCardPrefabs_[config.bundleName + ":" + config.assetPath];
  if (!prefab) {
    prefab = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
        {config.bundleName, config.assetPath}, {.persistent = true});
  }
  co_return prefab;
}

Task<> CardSliderView::CoBuildPageIndicator() {
  // Loaded once and kept over rebuilds; only its position follows the new content height. It stays
  // hidden until the entry has ended.
  if (!pageIndicator_) {
    const std::string bundle = services_.Get<ConfigManager>().Config().bundleRootPath + "/common";
    const auto prefab = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
        {bundle, "ui/CMN_UI_CardSliderPageIndicator_P"});
    if (prefab) {
      pageIndicator_ =
          GetScene().Instantiate(*prefab, &Component::Object()).GetComponent<ui::CardSliderPageIndicator>();
    }
  }
  if (!pageIndicator_) co_return;
  pageIndicator_->Object().SetLocalPosition(pageIndicatorOffset_ - Vector2(0, strip_.ContentSize().y / 2));
  ShowPageIndicator(false);
}

void CardSliderView::ShowPageIndicator(bool isShown) const {
  if (!pageIndicator_) return;
  pageIndicator_->Object().SetActive(isShown);
  // A single page is passed as 0 pages.
  if (isShown) pageIndicator_->Build(strip_.Pages() > 1 ? strip_.Pages() : 0, page_, kMostPageDots);
}

// Called on each late update, so the arrows follow the page, the entry and the screen size without
// being told. At a width of 1000 they stand at -430 and 430.
void CardSliderView::ShowArrows() const {
  constexpr float kMargin = 70;
  const bool canTurn = paginateCards_ && cardsSlideIn_ && !isClosing_;
  ui::ShowPart(previous_, canTurn && page_ > 1);
  ui::ShowPart(next_, canTurn && page_ < strip_.Pages());
  ui::SetLocalX(previous_.Get(), kMargin - ScreenSize().x / 2);
  ui::SetLocalX(next_.Get(), ScreenSize().x / 2 - kMargin);
}

CardConfig CardSliderView::GetMergedCardConfigForIndex(int dataIndex) const {
  return configs_.entries.at(dataIndex).MergedWith(configs_.defaults);
}

void CardSliderView::SetCardConfig(Card& card) {
  const CardConfig config = GetMergedCardConfigForIndex(card.dataIndex);
  card.object->SetLocalPosition(strip_.CardPosition(card.dataIndex));
  if (auto* button = card.object->GetComponent<ui::BaseButton>()) {
    button->Tag() = config.buttonTag;
    // The new listener takes the place of the one for the card's former entry. It captures the
    // index by value, because the Card itself moves when cards_ grows or is rotated.
    card.pressed =
        button->ButtonPressedEvent().AddListener([this, button, index = card.dataIndex, press = config.buttonCallback] {
          // A card that enables its button when it gets ready accepts input again, whatever its page.
          const bool isOnPage = !paginateCards_ || strip_.IsShownOn(page_, index);
          if (cardsActive_ && isOnPage && press) press(button->Object(), index);
        });
  }
  ApplyPageState(card);
  DecorateCard(*card.object, config);
}

bool CardSliderView::CheckIfCanEnableRecycling() const {
  const CardConfig first = GetMergedCardConfigForIndex(0);
  // Compared after merging, so an entry that leaves its template empty matches one that names the
  // default.
  return std::ranges::all_of(configs_.entries, [&](const CardConfig& entry) {
    const CardConfig config = entry.MergedWith(configs_.defaults);
    return config.bundleName == first.bundleName && config.assetPath == first.assetPath;
  });
}

void CardSliderView::HandleCardRecycling() {
  const int first = strip_.FirstRecycledEntry(slider_->GetUIPos().x), count = static_cast<int>(cards_.size());
  const int shift = first - cards_.front().dataIndex;
  if (shift == 0) return;
  // Objects whose entries are still needed keep them, and only the rest are set up again. If 12
  // cards show 0 to 11 and the first should be 3, the three at the front go to the back and get 12
  // to 14. For a shift of -2 the double modulo gives 10, which brings the last two to the front.
  std::rotate(cards_.begin(), cards_.begin() + (shift % count + count) % count, cards_.end());
  for (int i = 0; i < count; ++i) {
    if (std::exchange(cards_[i].dataIndex, first + i) != first + i) SetCardConfig(cards_[i]);
  }
}

void CardSliderView::DestroyAllCards() {
  // HandleCardRecycling reads the front card, so it must not run once the list is empty.
  isUsingRecycling_ = false;
  for (const Card& card : std::exchange(cards_, {})) {
    if (card.object) card.object->Destroy();
  }
}

// Without paging, these are all the cards that have objects. The pointers hold only until the
// cards are destroyed, as each reload does.
std::vector<GameObject*> CardSliderView::GetActivePageCards() const {
  std::vector<GameObject*> cards;
  for (const Card& card : cards_) {
    if (IsOnPage(card)) cards.push_back(card.object.Get());
  }
  return cards;
}

Vector2 CardSliderView::ScreenSize() const { return services_.Get<ui::CameraManager>().ScaledResolution(); }

float CardSliderView::Tuned(float seconds) const {
  return services_.Get<ConfigManager>().Config().MasterAnimationTuner(seconds);
}

void Describe(Fields& f, CardSliderView& view) {
  f("Slider", view.slider_)("SliderOffset", view.sliderOffset_)("CardTransitionInType", view.cardTransitionInType_);
  f("ShouldCardsSlideIn", view.shouldCardsSlideIn_)("PaginateCards", view.paginateCards_);
  f("PageIndicatorOffset", view.pageIndicatorOffset_)("PageDragThreshold", view.pageDragThreshold_);
  f("Previous", view.previous_)("Next", view.next_);
  f.Message("ShowPreviousPage", &CardSliderView::ShowPreviousPage)
      .Message("ShowNextPage", &CardSliderView::ShowNextPage);
}

}  // namespace velkor::lobby
