/*
 * Turns requests for template dialogs into entries of the dialog queue. The overloads feed each
 * other: texts alone lead to a template from the resources, then a function that fills in the
 * texts, and last a queue entry. The entry does the real work later, in its build step, where it
 * loads the template if it has only a path and instantiates it. Problems are logged where they are
 * found, and the request decides whether the player hears of them.
 */
#include "ui/dialogs/legacy_dialog_factory.h"

#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/texture_loader.h"
#include "engine/templates/templates.h"
#include "framework/app_config.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog.h"
#include "ui/widgets/raycast_manager.h"

#include <memory>
#include <utility>

namespace velkor::ui {

/// Holds a template, or else the path of one in a bundle.
class LegacyDialogFactory::QueuedLegacyDialog final : public IQueuedDialog {
 public:
  // If `prefab` is set, nothing is loaded and `asset` only carries the bundle name that the dialog
  // is given. Otherwise `asset` says where the template is.
  struct Request {
    DialogRank rank;
    Shared<Template> prefab = {};
    config::AssetData asset = {};
    Dialog::Callback shown = {};
    std::function<void()> loadFailed = {};
  };

  QueuedLegacyDialog(LegacyDialogFactory& factory, Request request) : factory_(factory), request_(std::move(request)) {
    action_.system = sequencer::EventActionSystem::Dialog;
    action_.systemType = "LegacyDialog";
    action_.actionId = "TODO";  // the same for all of them
    action_.isUnasked = request_.rank.isUnasked;
  }

  DialogPriority GetPriority() const override { return request_.rank.priority; }
  const sequencer::EventAction& EventAction() const override { return action_; }

  // Gives null when the template can't be had or has no Dialog on its root. Both causes are logged
  // before that.
  Task<IActiveDialog*> CoBuild() override {
    Shared<Template> prefab = request_.prefab;
    if (!prefab) prefab = co_await factory_.bundles_.GetAssetFromBundle<Template>(request_.asset);
    if (!prefab) {
      factory_.log_.Error("Prefab for dialog at path[{}] not found", request_.asset.asset);
      co_return nullptr;
    }
    // A second tap mustn't reach what the dialog will cover.
    const Subscription covered = factory_.raycasts_.PushRayLimit(RaycastManager::kDialogRayLimit);
    // `covered` keeps the limit on taps through this wait and the instantiation, and lifts it when
    // the coroutine ends.
    co_await factory_.textures_.CoWaitUntilReady();
    co_return CreateDialog(*prefab);
  }

  // An empty `loadFailed` means that the player gets the notice. A caller that wants silence has
  // to pass a function that does nothing.
  void OnBuildFailed() override { request_.loadFailed ? request_.loadFailed() : ShowLoadFailure(factory_); }

  void OnBuilt(IActiveDialog& dialog) override {
    if (request_.shown) request_.shown(static_cast<Dialog&>(dialog));
  }

 private:
  // The template is checked before it is instantiated, so a wrong one leaves no object behind in
  // the scene.
  Dialog* CreateDialog(const Template& prefab) const {
    if (!prefab.Root().GetComponent<Dialog>()) {
      factory_.log_.Error("Dialog prefab[{}] did not contain a 'Dialog' script on the root object",
                          prefab.Root().Name());
      return nullptr;
    }
    GameObject& object = factory_.scene_.Instantiate(prefab, nullptr, &factory_.services_.Container());
    object.SetActive(true);  // it finds its texts and buttons when it is first active
    auto* dialog = object.GetComponent<Dialog>();
    dialog->SetBundleName(request_.asset.bundle);
    dialog->SetPriority(request_.rank.priority);
    return dialog;
  }

  LegacyDialogFactory& factory_;
  Request request_;
  sequencer::EventAction action_;
};

static constexpr auto kGenericDialog = "Prefabs/Dialogs/GenericDialog";

void LegacyDialogFactory::ShowDialog(DialogRank rank, const GenericDialog& dialog) {
  ShowCustomGenericDialog(rank, kGenericDialog, dialog);
}

void LegacyDialogFactory::ShowCustomGenericDialog(DialogRank rank, std::string assetPath, const GenericDialog& dialog) {
  Shared<Template> prefab = resources_.Load<Template>(assetPath);
  // A missing template costs the dialog its own look, not its message. If the generic one is
  // missing too, nothing is queued.
  if (!prefab) {
    log_.Error("Prefab for dialog at path[{}] not found", assetPath);
    prefab = resources_.Load<Template>(kGenericDialog);  // the player still reads what it says
  }
  if (prefab) ShowDialog(rank, *prefab, {}, dialog);
}

void LegacyDialogFactory::ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                                     const GenericDialog& dialog) {
  // The function holds a copy of `dialog`, because it runs when the queue has built the dialog,
  // and the caller's object may be gone by then. The texts go in first, so `shown` gets a dialog
  // that is already filled.
  ShowDialog(rank, dialogPrefab, std::move(bundleName), [dialog](Dialog& built) {
    built.BuildDialog(dialog);
    if (dialog.shown) dialog.shown(built);
  });
}

void LegacyDialogFactory::ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                                     std::function<void(Dialog&)> shown) {
  // The empty `loadFailed` is needed: ShowLoadFailure ends up here as well, and without it a
  // notice that can't be built would ask for another notice, and so on.
  queue_.AddDialog(std::make_unique<QueuedLegacyDialog>(
      *this, QueuedLegacyDialog::Request{.rank = rank,
                                         .prefab = Shared(const_cast<Template*>(&dialogPrefab)),  // only to keep it
                                         .asset = {std::move(bundleName), {}},
                                         .shown = std::move(shown),
                                         .loadFailed = [] {}}));
}

TaskHandle LegacyDialogFactory::ShowDialogInAssetBundle(DialogRank rank, std::string bundleName,
                                                        std::string dialogPrefabPath,
                                                        std::function<void(Dialog&)> loaded,
                                                        std::function<void()> loadFailed) {
  return queue_.AddDialog(std::make_unique<QueuedLegacyDialog>(
      *this, QueuedLegacyDialog::Request{.rank = rank,
                                         .asset = {std::move(bundleName), std::move(dialogPrefabPath)},
                                         .shown = std::move(loaded),
                                         .loadFailed = std::move(loadFailed)}));
}

// A root path "x" gives "x/_dialogs/_main/share". The slash is added here, so the root path comes
// without one at its end.
std::string MainDialogBundle(const AppConfig& config) { return config.bundleRootPath + "/_dialogs/_main/share"; }

void ShowLoadFailure(ILegacyDialogFactory& dialogs) {
  // `useKeys` keeps its default, so these texts are looked up in the localizer. `cancel` stays
  // unset, which leaves OK as the only one of the two buttons.
  GenericDialog notice;
  notice.title = "DIALOG/LOAD_FAILED_TITLE";
  notice.message = "DIALOG/LOAD_FAILED_CONTENT";
  notice.ok = "META/UI_OK_BUTTON";
  dialogs.ShowDialog(DialogPriority::DEFAULT, notice);
}

}  // namespace velkor::ui
