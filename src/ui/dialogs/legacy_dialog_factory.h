/*
 * Declares the factory that sends template dialogs through the dialog queue. It keeps references
 * to services but nothing about single requests: those live in the queue entries, which refer back
 * to the factory when they build. The factory therefore has to outlive the entries that it has
 * queued.
 */
#pragma once

#include "base/reflect/inject.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/forward.h"

#include <functional>
#include <string>

namespace velkor::ui {

class LegacyDialogFactory final : public ILegacyDialogFactory {
 public:
  INJECT(LegacyDialogFactory(Uses<> services, Scene& scene, Resources& resources, IDialogQueueManager& queue,
                             config::IAssetBundleLoader& bundles, const TextureLoader& textures,
                             RaycastManager& raycasts, Named<Logger, "DIALOG"> log))
      : services_(services),
        scene_(scene),
        resources_(resources),
        queue_(queue),
        bundles_(bundles),
        textures_(textures),
        raycasts_(raycasts),
        log_(log) {}

  void ShowDialog(DialogRank rank, const GenericDialog& dialog) override;
  void ShowCustomGenericDialog(DialogRank rank, std::string assetPath, const GenericDialog& dialog) override;
  void ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                  std::function<void(Dialog&)> shown = {}) override;
  void ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                  const GenericDialog& dialog) override;
  TaskHandle ShowDialogInAssetBundle(DialogRank rank, std::string bundleName, std::string dialogPrefabPath,
                                     std::function<void(Dialog&)> loaded = {},
                                     std::function<void()> loadFailed = {}) override;

 private:
  // Being nested, it may use the private references below while it builds a dialog.
  class QueuedLegacyDialog;

  // Its container is passed along whenever a template is instantiated.
  Uses<> services_;
  Scene& scene_;
  Resources& resources_;
  IDialogQueueManager& queue_;
  config::IAssetBundleLoader& bundles_;
  const TextureLoader& textures_;
  // Limits taps while a dialog is being built.
  RaycastManager& raycasts_;
  Logger& log_;
};

}  // namespace velkor::ui
