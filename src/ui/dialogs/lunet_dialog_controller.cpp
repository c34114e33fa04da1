/*
 * Queues, shows and closes dialogs that consist of an element. The queue entry loads the config,
 * creates the object and hands both to the controller. Opening builds the element out of sight,
 * moves it into place, plays the intro and then runs the timers. Closing lets a running intro
 * finish, plays the outro, calls the action's callback and destroys the object. These steps are
 * coroutines that overlap, so they agree through flags: a close or a press may come while another
 * step is waiting.
 */
#include "ui/dialogs/lunet_dialog_controller.h"

#include "base/log/log.h"
#include "config/config_loader.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture_loader.h"
#include "engine/gui/button.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "framework/source.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/init_data.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/dialog_analytics.h"
#include "ui/dialogs/dialog_utils.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/elements/element.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/pageable_controller.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"

#include <algorithm>
#include <utility>

namespace velkor::ui {

using sequencer::EventAction;

namespace {

Logger& Log() { return Logger::Get("DIALOG"); }

class QueuedLunetDialog final : public IQueuedDialog {
 public:
  QueuedLunetDialog(QueuedLunetDialogServices services, sequencer::EventAction action)
      : services_(services), action_(std::move(action)), priority_(PriorityOf(action_, DialogPriority::DEFAULT)) {}

  DialogPriority GetPriority() const override { return priority_; }
  const sequencer::EventAction& EventAction() const override { return action_; }

  Task<IActiveDialog*> CoBuild() override {
    auto& loader = services_.Get<config::IYendraConfigLoader>();
    const auto config = co_await loader.GetYendraConfig<LunetDialogConfig>(action_.actionId);
    ElementBindingInfo info{.config = config ? config->element : nullptr,
                            .action = action_,
                            .priority = config::AssetBundleLoadPriority::Dialog};
    if (!action_.modelId.empty()) info.model = co_await loader.GetYendraConfig<ElementModelConfig>(action_.modelId);
    // Checked before the object is created, so a document that is missing or has no element leaves
    // nothing in the scene.
    if (!info.config) {
      Log().Error("Lunet Dialog config is wrong: {}", action_.actionId);
      co_return nullptr;
    }
    Log().Info("Showing LUNET Dialog with config id: {}", action_.actionId);
    GameObject& object = services_.Get<Scene>().Create(action_.actionId, nullptr, &services_.Container());
    auto& dialog = object.AddComponent<LunetDialogController>();
    dialog.Setup(services_.Get<ElementFactory>().Create(std::move(info), "Element", &object), action_, config);
    co_return &dialog;
  }

  void OnBuildFailed() override {
    ShowLoadFailure(services_.Get<ILegacyDialogFactory>());
    // The callback runs with null, so whoever waits for the end of the dialog hears of it although
    // none was shown.
    if (action_.callback) action_.callback(nullptr);
  }

 private:
  QueuedLunetDialogServices services_;
  sequencer::EventAction action_;
  DialogPriority priority_;
};

}  // namespace

// A text has to be the name of a priority, and an unknown name gives `otherwise`. Anything else is
// read as a number, with `otherwise` as the default.
DialogPriority PriorityOf(const EventAction& action, DialogPriority otherwise) {
  const Json priority = action.Param("Priority");
  if (priority.IsText()) return ParseEnum<DialogPriority>(priority.AsText()).value_or(otherwise);
  return static_cast<DialogPriority>(priority.AsInt(static_cast<int>(otherwise)));
}

std::unique_ptr<IQueuedDialog> MakeQueuedLunetDialog(QueuedLunetDialogServices services, EventAction action) {
  return std::make_unique<QueuedLunetDialog>(services, std::move(action));
}

void LunetDialogController::Setup(Element& element, EventAction action,
                                  std::shared_ptr<const LunetDialogConfig> config) {
  element_ = element;
  action_ = std::move(action);
  config_ = std::move(config);
}

std::vector<std::string> LunetDialogController::GetBundleDependencies() const {
  return element_ ? element_->GetBundleDependencies() : std::vector<std::string>();
}

void LunetDialogController::Open() {
  // Only the first call builds the dialog. Later calls resume the element that is there.
  if (!std::exchange(alreadyOpened_, true)) {
    isOpening_ = true;
    StartTask(CoOpen());
  } else if (element_) {
    element_->Resume();
  }
}

Task<> LunetDialogController::CoOpen() {
  constexpr Vector3 kOutOfSight{0, 10000, 0};
  Object().SetLocalPosition(kOutOfSight);
  const bool isBuilt = co_await CoBuildElement();
  co_await services_.Get<TextureLoader>().CoWaitUntilReady();
  co_await NextFrame();
  // `isOpening_` is still true on this path. That does no harm because `isShown_` is false, and
  // CoClose waits for the opening only when the dialog was shown.
  if (!isBuilt || !element_) {
    Log().Error("Dialog '{}' failed to load. Closing.", action_.actionId);
    ShowLoadFailure(services_.Get<ILegacyDialogFactory>());
    co_return CloseThroughQueue();
  }
  // Logged only after a successful build, so a dialog that failed to load doesn't count as viewed.
  LogDialogView(element_->GetContext(), action_, *config_->element);
  Object().SetLocalPosition({});
  // Set before the intro: a close that comes during the intro then waits for it and plays the
  // outro, instead of destroying the object at once.
  isShown_ = true;
  co_await element_->Intro();
  services_.Get<DialogUtils>().SetDialogOpenedFlag(action_.actionId);
  // This lets a waiting CoClose go on, so `isClosing_` may already be true in the lines below.
  isOpening_ = false;
  // One without anything to see would lock the screen, unless it closes by itself.
  if (!isClosing_ && !config_->autoCloseTime && !HasBeenSeen()) {
    ShowLoadFailure(services_.Get<ILegacyDialogFactory>());
    co_return CloseThroughQueue();
  }
  // Finds the buttons that exist at this moment, so it has to come after the build. Presses during
  // the intro don't count as interaction.
  WatchButtons();
  ChangePage(action_.Param("PageId").AsInt(0));
  co_await CoRunTimers();
}

Task<bool> LunetDialogController::CoBuildElement() {
  element_->Start();
  WaitingAlertScope alert(services_.Get<EventManager>());
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  // The alert appears only if at least one needed bundle isn't cached. With all of them cached,
  // the dialog opens without it.
  if (!std::ranges::all_of(GetBundleDependencies(), [&](const auto& id) { return bundles.IsBundleCached(id); })) {
    alert.Show("ALERT/LOAD_DIALOG");
  }
  const bool isBuilt = element_ && co_await element_->CoBuild();
  co_await alert.CoHide();
  co_return isBuilt;
}

bool LunetDialogController::HasBeenSeen() const { return isShown_ && Object().GetComponentInChildren<Renderer>(true); }

void LunetDialogController::WatchButtons() {
  const auto note = [this] { hasInteracted_ = true; };
  for (auto* button : Object().GetComponentsInChildren<BaseButton>())
    Keep(button->ButtonPressedEvent().AddListener(note));
  // Two kinds of button are watched, and a press on either stops the timers.
  for (auto* button : Object().GetComponentsInChildren<Button>()) Keep(button->Clicked().AddListener(note));
}

/// Both timers end for good once the player has pressed a button.
Task<> LunetDialogController::CoRunTimers() {
  // Asks for the element each time instead of keeping a pointer, because the element may go away
  // during one of the waits.
  const auto pages = [this] { return element_ ? &element_->GetContext().Get<PageableController>() : nullptr; };
  if (config_->autoAdvanceTime && action_.Param("AutoAdvance").AsBool(false)) {
    while (pages() && !pages()->IsOnFinalPage()) {
      // The config gives milliseconds: 2500 becomes 2.5 seconds. Dividing by 1000 without the
      // fraction would give 2.
      co_await Seconds(*config_->autoAdvanceTime / 1000.0);
      if (hasInteracted_ || isClosing_) co_return Log().Info("interacted, no advance");
      // The next page's time starts when the task of this turn has ended.
      co_await Advance();
    }
  }
  if (!config_->autoCloseTime || !action_.Param("AutoClose").AsBool(false)) co_return;
  // With both timers, the closing time is added to the advancing time. Three pages from the first
  // one, with 3000 for advancing and 5000 for closing, take two waits of 3 seconds plus the turns,
  // and then 5 seconds more once the pages allow closing.
  co_await Until([&pages] { return !pages() || pages()->CanClose(); });
  co_await Seconds(*config_->autoCloseTime / 1000.0);
  // Asked after the wait, since the press or the close may have come during it.
  if (hasInteracted_ || isClosing_) co_return Log().Info("interacted, no close");
  CloseThroughQueue();
}

TaskHandle LunetDialogController::Advance() {
  return element_ && element_->IsReady() ? element_->GetContext().Get<PageableController>().Advance() : TaskHandle();
}

void LunetDialogController::ChangePage(int page) {
  if (auto* pages = Object().GetComponentInChildren<ScrollViewSnap>()) pages->ChangePage(page);
}

// Each path returns true, even when nothing happens. With a visible close button the dialog closes
// at once. Without one, the key turns the pages first and closes the dialog on the last.
bool LunetDialogController::OnAndroidBackButtonPressed() {
  // A value set through SetAllowCloseByEscapeKey takes precedence over the document's.
  if (!allowCloseByEscapeKey_.value_or(config_->closeByEscapeKey)) return true;
  const GameObject* closeButton = Object().FindDeep("NP-closeButton");
  const bool canBeLeft = closeButton && closeButton->IsActiveInHierarchy();
  // The next page may show what is in a gift.
  const auto* pages =
      !canBeLeft && element_ && element_->IsReady() ? &element_->GetContext().Get<PageableController>() : nullptr;
  // A press during a turn is swallowed, so quick presses can't skip a page.
  if (pages && pages->IsTurning()) return true;
  if (pages && !pages->IsOnFinalPage()) {
    Advance();
  } else {
    CloseThroughQueue();
  }
  return true;
}

void LunetDialogController::CloseThroughQueue() const {
  auto& queue = services_.Get<IDialogQueueManager>();
  // The queue closes whatever is current. Without this check, a late timer could close a different
  // dialog.
  if (queue.CurrentDialog() == this) queue.CloseCurrentDialog(false);
}

TaskHandle LunetDialogController::Close(bool closedByCloseButton,
                                        const sequencer::EventActionCallbackParams* closeParameter) {
  // The first call does the closing, and later ones get an empty handle. The parameter is copied
  // below because the coroutine may outlast the caller's object.
  if (std::exchange(isClosing_, true)) return {};
  return StartTask(CoClose(closedByCloseButton, closeParameter ? CloseParameter(*closeParameter) : std::nullopt));
}

Task<> LunetDialogController::CoClose(bool closedByCloseButton, CloseParameter parameter) {
  // A dialog that was never shown has no intro to wait for and no outro to play, so it goes
  // straight to the end.
  if (isShown_) {
    co_await Until([this] { return !isOpening_; });
    if (element_) co_await element_->Outro();
  }
  Closed(closedByCloseButton, parameter);
}

TaskHandle LunetDialogController::CloseWithoutTransition(bool closedByCloseButton) {
  isClosing_ = true;
  if (isShown_ && element_) {
    const Ref<Element> element = element_;
    // The outro is started but not awaited, and its events are then fast-forwarded. The element is
    // checked before each step because it may be gone after the one before.
    element->Outro();
    if (element) element->GetContext().Get<sequencer::IEventExecutor>().FastForwardEvent(ContextEventEnums::Outro);
    if (element)
      element->GetContext().Get<sequencer::IEventExecutor>().FastForwardEvent(BuildableEventEnums::BuildableOutro);
  }
  Closed(closedByCloseButton, {});
  return {};
}

void LunetDialogController::Closed(bool closedByCloseButton, const CloseParameter& parameter) {
  // Runs at the end of the scope, so the object still exists during the event and the callback.
  // The Ref covers the case that the callback has destroyed it already.
  const Subscription destroy([object = Ref(Object())] {  // also when the callback throws
    if (object) object->Destroy();
  });
  if (closedByCloseButton) RaiseCloseButtonEvent();
  if (action_.callback) action_.callback(parameter ? &*parameter : nullptr);
}

void LunetDialogController::RaiseCloseButtonEvent() const {
  using enum sequencer::EventActionPreset;
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  const auto is = [&](sequencer::EventActionPreset preset) {
    // HasPreset comes first, so that an action is fetched only for a preset that exists.
    return presets.HasPreset(preset) && presets.GetActionFromPreset(preset).actionId == action_.actionId;
  };
  auto& campaigns = services_.Get<sequencer::ITessivarController>();
  // The order matters if several presets name the same dialog: the main purchase event wins, and
  // only one event is triggered.
  if (is(MainPurchaseDialog)) {
    campaigns.TriggerEvent("MainPurchaseDialogClosedWithCloseButton");
  } else if (is(HighRollerDialog) || is(LowFundsDialog)) {
    campaigns.TriggerEvent("InsufficientFundsToSpinClosedWithCloseButton");
  }
}

std::unique_ptr<IQueuedDialog> LunetDialogController::CreateNewFactory() {
  if (!element_ || !element_->IsReady()) return nullptr;
  // The action is taken from the element's context and given the init data found there, so the new
  // entry starts from what this dialog was using. Before the element is ready there is no entry.
  EventAction action = element_->GetContext().Get<ISource<EventAction>>().Get();
  action.initData = element_->GetContext().Get<ISource<sequencer::InitData>>().Share();
  return MakeQueuedLunetDialog(services_, std::move(action));
}

}  // namespace velkor::ui
