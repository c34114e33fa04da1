#pragma once

#include "engine/scene/component.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/forward.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

class DialogUtils;
struct LunetDialogConfig;

using QueuedLunetDialogServices = Uses<ElementFactory, ILegacyDialogFactory, config::IYendraConfigLoader, Scene>;

/// The action's parameter "Priority": a name or a number.
DialogPriority PriorityOf(const sequencer::EventAction& action, DialogPriority otherwise);

/// A queue entry for the element dialog that the action's `actionId` names. `services` are the root context's.
std::unique_ptr<IQueuedDialog> MakeQueuedLunetDialog(QueuedLunetDialogServices services, sequencer::EventAction action);

/// Drives a dialog that is an element: builds it out of sight, plays its intro, turns its pages and closes it on timers
/// if the action asks for that, and plays its outro.
class LunetDialogController final
    : public With<Component, DialogUtils, EventManager, config::IAssetBundleLoader, IDialogQueueManager,
                  ILegacyDialogFactory, sequencer::ITessivarController, QueuedLunetDialogServices,
                  sequencer::PresetEventActionLoader, TextureLoader>,
      public IActiveDialog {
 public:
  /// `element` is below this object, and not started.
  void Setup(Element& element, sequencer::EventAction action, std::shared_ptr<const LunetDialogConfig> config);
  const std::string& GetConfigName() const { return action_.actionId; }

  GameObject& Object() const override { return Component::Object(); }
  const sequencer::EventAction* Action() const override { return &action_; }
  std::vector<std::string> GetBundleDependencies() const override;
  void Open() override;
  bool IsOpening() const override { return isOpening_; }
  TaskHandle Close(bool closedByCloseButton, const sequencer::EventActionCallbackParams* closeParameter) override;
  TaskHandle CloseWithoutTransition(bool closedByCloseButton) override;
  bool IsClosing() const override { return isClosing_; }
  bool HasBeenSeen() const override;
  std::optional<bool> AllowCloseByEscapeKey() const override { return allowCloseByEscapeKey_; }
  void SetAllowCloseByEscapeKey(std::optional<bool> isAllowed) override { allowCloseByEscapeKey_ = isAllowed; }
  bool OnAndroidBackButtonPressed() override;
  TaskHandle Advance() override;
  void ChangePage(int page) override;
  std::unique_ptr<IQueuedDialog> CreateNewFactory() override;

 private:
  using CloseParameter = std::optional<sequencer::EventActionCallbackParams>;

  Task<> CoOpen();
  Task<bool> CoBuildElement();
  void WatchButtons();
  Task<> CoRunTimers();
  void CloseThroughQueue() const;
  Task<> CoClose(bool closedByCloseButton, CloseParameter parameter);
  void Closed(bool closedByCloseButton, const CloseParameter& parameter);
  void RaiseCloseButtonEvent() const;

  Ref<Element> element_;
  sequencer::EventAction action_;
  std::shared_ptr<const LunetDialogConfig> config_;
  std::optional<bool> allowCloseByEscapeKey_;
  bool alreadyOpened_ = false, isOpening_ = false, isShown_ = false, isClosing_ = false, hasInteracted_ = false;
};

}  // namespace velkor::ui
