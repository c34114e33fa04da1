/*
 * Builds the strip of machines from the document and turns presses and page changes into signals.
 * CoInit finds the strip and the arrows, creates the drawers one after another, and only then
 * fills the strip and listens to it. Each drawer that succeeds becomes an entry of pages_, and its
 * index there is the page number used everywhere else. All buttons are also gathered in controls_,
 * through which the UI lock switches them together with the strip.
 */
#include "games/casual/gacha/basic_gacha_view.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/scene/scene.h"
#include "games/core/require_view.h"
#include "meta/collections/collection_inventory_controller.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/elements/element.h"
#include "ui/elements/views/view_instantiator_map.h"
#include "ui/widgets/buttons/price_buttons.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"

namespace velkor::casual {

namespace {

void Place(GameObject& object, Vector3 offset, Vector3 scale) {
  object.SetLocalPosition(offset);
  object.SetLocalScale(scale);
}

/// What a document gets wrong is left out, and the rest of the capsule draw goes on.
template <class Result>
Task<> CoTry(Logger& log, Task<Result> part) {
  // The exception comes out of the co_await, so the wait has to be inside the try.
  try {
    co_await std::move(part);
  } catch (const std::exception& error) {
    log.Error(error, "A part of the capsule draw can't be shown:");
  }
}

}  // namespace

Task<> BasicGachaView::CoInit() {
  const BasicGachaConfig& config = config_.Get();
  strip_ = games::RequireComponent<ui::GachaScrollViewSnap>(services_.Get<sequencer::ViewLookup>(),
                                                            "Playground/Frame/ScrollView");
  strip_->SetDragThreshold(config.dragThreshold);
  InitButtons();

  // One at a time, because CoCreateDrawer takes its page number from the current size of pages_.
  for (int index = 0; index < std::ssize(config.drawers); ++index)
    co_await CoTry(services_.Get<Named<Logger, "OMBRANT">>(), CoCreateDrawer(index));
  // Single drawers may fail, but page 0 must exist: SetCurrentPage(0) below would throw without
  // it.
  if (pages_.empty()) throw ConfigException("The capsule draw has no Drawers.");
  std::vector<Ref<GameObject>> objects;
  for (const Page& page : pages_) objects.push_back(page.object);
  SetCurrentPage(0);
  strip_->SetItems(std::move(objects));
  subscriptions_ += strip_->PageChangedAction().AddListener([this](int page) {
    // The current page changes before the signal goes out, so listeners already see the new one in
    // CurrentPage().
    SetCurrentPage(page);
    pageChanged_.Dispatch(page);
  });
  auto& locker = services_.Get<ui::ViewLockerManager>();
  subscriptions_ += locker.LockViewSignal().AddListener([this] { SetControlsEnabled(false); });
  subscriptions_ += locker.UnlockViewSignal().AddListener([this] { SetControlsEnabled(true); });
}

void BasicGachaView::InitButtons() {
  const auto& views = services_.Get<sequencer::ViewLookup>();
  const auto initArrow = [&](std::string_view name, int delta) {
    // This reference into controls_ lasts only until the next emplace_back. The lambda returns a
    // copy of the Ref, which is what the two members keep.
    const auto& arrow = controls_.emplace_back(games::RequireComponent<ui::BaseButton>(views, name));
    subscriptions_ += arrow->ButtonDownEvent().AddListener([this, delta] {
      // A press during a glide is dropped, so that quick presses don't add up.
      if (!strip_->IsMoving()) strip_->ApplyPageDelta(delta);
    });
    return arrow;
  };
  leftButton_ = initArrow("NPLeftButton", -1);
  rightButton_ = initArrow("NPRightButton", 1);

  GameObject* help = views.GetView("FTUEButton");
  // The help button is optional; without it the draw still works.
  if (!help) return;
  subscriptions_ +=
      controls_.emplace_back(help->GetOrAddComponent<ui::BaseButton>())->ButtonPressedEvent().AddListener([this] {
        services_.Get<sequencer::IActionRouter>().StartAction(
            sequencer::EventAction(sequencer::EventActionSystem::Dialog, "LunetDialog", "EducationDialog-Gacha"));
      });
}

Task<> BasicGachaView::CoCreateDrawer(int index) {
  const std::vector<DrawerConfig>& drawers = config_.Get().drawers;
  const DrawerConfig& config = drawers[index];
  // The next free page, which differs from index once a drawer has failed. If drawers[1] can't be
  // built, drawers[2] becomes page 1 and takes the offset of drawers[1].
  const int page = static_cast<int>(pages_.size());
  Logger& log = services_.Get<Named<Logger, "OMBRANT">>();
  GameObject& parent = strip_->Object().Require("Viewport/Content");
  const Ref<GameObject> object = parent.GetScene().Create(config.name, &parent, &services_.Container());
  Place(*object, drawers[page].drawerOffset, config.drawerScale);  // no gap for one that can't be shown
  // Tried on its own, so a broken highlight doesn't cost the drawer. The machine and the capsule
  // below aren't: a failure there ends this drawer before it becomes a page.
  if (config.selected.prefab) co_await CoTry(log, CoCreatePart(config.selected, object));
  GameObject& background = *co_await CoCreatePart(config.background, object);
  GameObject& content = *co_await CoCreatePart(config.content, object);
  // The DrawerView throws when a part is missing, before anything is added. Its constructor also
  // sets the first parameters, so they are in place when the parts are activated below. From here
  // on the page exists, even if a later step fails.
  pages_.push_back({object, DrawerView(background, content, config, config_.Get().awardMap, log)});
  background.SetActive(true);
  content.SetActive(true);

  const auto* prices = FindBy(services_.Get<player::UnlockablesManager>().GetGachaCostTiers(), config.id,
                              &player::GachaCostTierInfo::gachaId);
  // Without prices the page stays, but has no draw buttons.
  if (!prices) log.Error("GachaCostTiers has no '{}'.", config.id);
  // A copy, so the loop doesn't depend on the manager's list across its waits.
  const std::vector<GachaCostTier> tiers = prices ? prices->costTiers : std::vector<GachaCostTier>();
  // The tiers lead, so drawButtons follows the order of the prices and not that of the document.
  // GetDrawButtonGameObject returns the first of them.
  for (const GachaCostTier& tier : tiers) {
    for (const DrawButtonConfig& button : config.drawButtons) {
      if (button.costTierId == tier.costTierId) co_await CoTry(log, CoCreateDrawButton(page, button, tier));
    }
  }
  if (config.inventory) co_await CoCreateInventory(page, *config.inventory);
}

Task<GameObject*> BasicGachaView::CoCreatePart(DrawerConfig::Part part, Ref<GameObject> parent) {
  GameObject* object = co_await CoInstantiate(services_, part.prefab, parent);
  Place(*object, part.offset, part.scale);
  co_return object;
}

Task<> BasicGachaView::CoCreateDrawButton(int page, DrawButtonConfig config, GachaCostTier tier) {
  GameObject& object = *co_await CoCreatePart({config.prefab, config.offset, config.scale}, pages_[page].object);
  auto* button = object.GetComponentInChildren<ui::DrawButton>(true);
  // Checked before the object is activated or listened to. The caller's CoTry logs the exception
  // and goes on with the next button. DrawButtonPressed relies on the price being there.
  if (!button || tier.currencies.empty()) {
    throw ConfigException(fmt::format("The cost tier '{}' lacks its DrawButton or its price.", tier.costTierId));
  }
  object.SetActive(true);
  button->SetText("GACHA/DRAW_BUTTON_NORMAL", tier.currencies.front().amount, tier.currencies.front().currencyType);
  // One draw takes the singular text, 10 draws the plural.
  button->SetCountText(tier.drawCount > 1 ? "GACHA/DRAW_BUTTON_COUNTS" : "GACHA/DRAW_BUTTON_COUNT", tier.drawCount);
  // The click, because the up event also comes when a swipe leaves the button.
  subscriptions_ += button->ButtonPressedEvent().AddListener([this, page, tier] { drawPressed_.Dispatch(page, tier); });
  // Kept twice: by page to find the button again, and in controls_ for the UI lock.
  pages_[page].drawButtons.emplace_back(*button);
  controls_.emplace_back(*button);
}

Task<> BasicGachaView::CoCreateInventory(int page, InventoryConfig config) {
  const auto instantiate = co_await services_.Get<ui::ViewInstantiatorMap>().CoGetInstantiator(config.elementViewId);
  // An unknown view id leaves the page without an inventory and logs nothing here.
  if (!instantiate) co_return;
  GameObject& object = instantiate(*pages_[page].object);
  Place(object, config.offset, config.scale);
  object.SetActive(true);
  const Ref<ui::Element> element = object.GetComponent<ui::Element>();
  if (!element || !co_await element->CoBuild()) co_return;
  // Stored only once it is built, so GetInventory doesn't return one that is half done.
  pages_[page].inventory = element;
  if (auto* inventory = GetInventory(page)) inventory->ShowCollectionsOf(GetDrawer(page).Config().id);
}

meta::CollectionInventoryController* BasicGachaView::GetInventory(int page) const {
  const Ref<ui::Element>& element = pages_.at(page).inventory;
  // Null has two causes: the page has no element, or the element's context has no such controller.
  // A page out of range throws in at().
  return element ? element->GetContext().TryGet<meta::CollectionInventoryController>() : nullptr;
}

GameObject* BasicGachaView::GetDrawButtonGameObject() const {
  const auto& buttons = pages_.at(currentPage_).drawButtons;
  return buttons.empty() ? nullptr : &buttons.front()->Object();
}

void BasicGachaView::ShowPage(int page) {
  if (page != currentPage_) strip_->ChangePage(page);
}

void BasicGachaView::SetCurrentPage(int page) {
  currentPage_ = page;
  GetDrawer(page).Activate();
  leftButton_->Object().SetActive(page > 0);
  // With three pages, page 0 hides the left arrow and page 2 the right one, as 2 + 1 isn't below
  // 3. A single page hides both.
  rightButton_->Object().SetActive(page + 1 < std::ssize(pages_));
}

void BasicGachaView::SetControlsEnabled(bool isEnabled) {
  for (const Ref<ui::BaseButton>& button : controls_) {
    // A Ref may be empty, so each is checked before use.
    if (button) button->SetButtonEnabled(isEnabled);
  }
  if (strip_) strip_->SetScrollViewEnabled(isEnabled);
}

}  // namespace velkor::casual
