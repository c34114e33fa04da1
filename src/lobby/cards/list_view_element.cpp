/*
 * Builds, replaces and controls the card in one cell of a list. Setup creates the element, adds
 * the modules that bind and fill its context, and starts it, so the factory and registry must have
 * been injected before. Requests that reach into the card's context do nothing until the card is
 * ready. The enabled state and the wish for an intro are kept in flags, however, and are applied
 * when the card reports success.
 */
#include "lobby/cards/list_view_element.h"

#include "base/log/log.h"
#include "commerce/store/element_purchase_package_decorator.h"
#include "engine/animation/animator.h"
#include "framework/feature_registry.h"
#include "lobby/cards/collection_card_controller.h"
#include "lobby/cards/game_card_controller.h"
#include "lobby/cards/lobby_item_bindings.h"
#include "sequencer/params/event_params_factory.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/elements/initialized_signal.h"
#include "ui/view_locker_manager.h"

namespace velkor::lobby {

namespace {

/// Fills a card's sources before its "Init" sequence runs.
class CellDataModule final : public ContextBindingModule {
 public:
  CellDataModule(ListItems cells, int index) : cells_(std::move(cells)), index_(index) {}

 private:
  // The sources are bound by `LobbyItemBindingModule`; this module just gives them their values
  // once the bindings exist.
  void OnBind() override {}
  void OnPostBind() override {
    const ListItemData& cell = cells_->at(index_);
    // A cell without a game leaves the source unset, and `InitGameCard` then returns at once.
    if (cell.game) GetInstance<GameDataSource>().Set({cell.game}, 0);
    // The source gets the whole list, since it also has to give the ids of the other cells'
    // collections.
    if (!cell.collection.empty()) GetInstance<CollectionSource>().Set(cells_, index_);
  }

  ListItems cells_;
  int index_;
};

}  // namespace

void ListViewElement::Inject(ui::ElementFactory& elements, ui::ViewLockerManager& locker, FeatureRegistry& features) {
  elements_ = &elements;
  locker_ = &locker;
  features_ = &features;
  // Both signals lead to the same function, which asks the locker for its present state.
  Keep(locker.LockViewSignal().AddListener([this] { ApplyEnabled(); }));
  Keep(locker.UnlockViewSignal().AddListener([this] { ApplyEnabled(); }));
}

void ListViewElement::Setup(int index, ListItems cells) {
  // Ended before the old card is destroyed, so that a late outcome of that card can't act on the
  // new one.
  initialized_.End();
  if (card_) card_->Object().Destroy();
  cells_ = std::move(cells);
  index_ = index;
  introPlayed_ = false;
  if (!Data().element.config) return;

  // A copy, because the list is shared and constant while the binding modules are filtered below.
  ui::ElementBindingInfo info = Data().element;
  info.priority = config::AssetBundleLoadPriority::GameCardDownload;
  // A module is made from each name to find out its type. Unknown names are logged and dropped,
  // and `LobbyItemBindingModule` is dropped because it is added below and would otherwise be there
  // twice.
  std::erase_if(info.action.bindingModules, [this](const std::string& name) {
    const auto module = features_->Modules().Make(name, *Object().GetServices());
    if (!module) Logger::Get("LUNET").Error("Unknown Binding Module '{}'.", name);
    return !module || dynamic_cast<LobbyItemBindingModule*>(module.get());  // every cell has that one
  });
  card_ = elements_->Create(std::move(info), Data().game ? Data().game->id : "ElementCard", &Object());
  card_->GetContext().AddModule<LobbyItemBindingModule>();
  // Has to follow `LobbyItemBindingModule`, which binds the sources that this one fills.
  card_->GetContext().AddModule<CellDataModule>(cells_, index);
  // Subscribed before `Start`, so that an outcome during that call isn't missed.
  initialized_ = card_->Initialized().AddListener([this](bool isSuccess) {
    if (!isSuccess) return;
    ApplyEnabled();
    if (introPlayed_) Intro();
  });
  card_->Start();
}

// A cell without a card counts as built, so waiting for a blank cell ends at once.
bool ListViewElement::IsBuilt() const { return !card_ || card_->Initialized().Outcome().has_value(); }

void ListViewElement::SetShown(bool isShown) {
  if (isShown == Object().IsActive()) return;
  if (!isShown) {
    for (Animator* animator : Object().GetComponentsInChildren<Animator>()) {
      // Remembers just the animators that were running; one that was already off stays off when
      // the cell is shown again.
      if (animator->IsEnabled()) pausedAnimators_.emplace_back(animator);
      animator->SetEnabled(false);
    }
  }
  Object().SetActive(isShown);
  if (!isShown) return;
  // The exchange empties the list for the next time the cell is hidden. An animator destroyed in
  // the meantime is skipped.
  for (const Ref<Animator>& animator : std::exchange(pausedAnimators_, {})) {
    if (animator) animator->SetEnabled(true);
  }
}

TaskHandle ListViewElement::Intro() {
  // The flag doubles as a request: if the card isn't ready, the listener in `Setup` calls this
  // again later. The caller gets an empty handle now and can't wait for that later intro.
  introPlayed_ = true;
  return IsReady() ? card_->Intro() : TaskHandle();
}

void ListViewElement::SetCardEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  ApplyEnabled();
}

void ListViewElement::SetAutoGoAfterDownload(bool autoGo) {
  if (IsReady() && Data().game) card_->GetContext().Get<ElementGameCardController>().SetAutoGoAfterDownload(autoGo);
}

void ListViewElement::ApplyEnabled() {
  if (!IsReady()) return;
  // With the flag set and the UI locked, false goes out; unlocking comes back here and sends true.
  // The flag itself isn't touched by the lock.
  const bool isEnabled = isEnabled_ && !locker_->IsLocked();
  Context& context = card_->GetContext();
  if (Data().game) context.Get<ElementGameCardController>().SetEnabled(isEnabled);
  if (!Data().collection.empty()) context.Get<ElementCollectionLobbyController>().SetEnabled(isEnabled);
  context.Get<ui::ButtonActionsInitializer>().SetEnabled(isEnabled);
  context.Get<commerce::ElementPurchasePackageDecorator>().SetEnabled(isEnabled);
  context.Get<CardEnabledSignal>().Publish(isEnabled);
}

void ListViewElement::DoEvent(sequencer::EventName event, const std::function<void(sequencer::EventParams&)>& fill) {
  if (!IsReady()) return;
  Context& context = card_->GetContext();
  auto& events = context.Get<sequencer::IEventExecutor>();
  // `fill` isn't called for an event that the card doesn't have.
  if (!events.HasEvent(event)) return;
  // The card's own factory has already put in the game's name when `fill` runs, so `fill` can
  // build on it or replace it.
  const auto params = context.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  fill(*params);
  events.DoEvent(event, params);
}

}  // namespace velkor::lobby
