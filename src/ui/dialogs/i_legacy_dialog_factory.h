#pragma once

#include "base/text/format.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/forward.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

/// The texts and buttons of a dialog that asks or tells something.
struct GenericDialog {
  bool useKeys = true;  // the texts are keys of the localizer
  std::string title, message;
  std::vector<FormatArgument> messageParams;
  // Accepted only: the template decides the layout.
  float messageMaxLineWidth = 0;
  bool messageWrapText = false;
  float messageScale = 1;
  std::optional<std::string> ok, cancel;  // no button without a text
  bool hideCloseButton = false;
  bool isOkButtonDismissing = true;  // for alerts; OK always closes a dialog
  std::function<void(Dialog&)> shown, okPressed, cancelPressed;
};

/// Queues dialogs that are made from templates. Nothing is built before its turn has come.
class ILegacyDialogFactory {
 public:
  virtual ~ILegacyDialogFactory() = default;
  virtual void ShowDialog(DialogRank rank, const GenericDialog& dialog) = 0;
  /// With a template of its own among the resources.
  virtual void ShowCustomGenericDialog(DialogRank rank, std::string assetPath, const GenericDialog& dialog) = 0;
  virtual void ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                          std::function<void(Dialog&)> shown = {}) = 0;
  virtual void ShowDialog(DialogRank rank, const Template& dialogPrefab, std::string bundleName,
                          const GenericDialog& dialog) = 0;
  /// Without `loadFailed`, a failure is reported to the player.
  virtual TaskHandle ShowDialogInAssetBundle(DialogRank rank, std::string bundleName, std::string dialogPrefabPath,
                                             std::function<void(Dialog&)> loaded = {},
                                             std::function<void()> loadFailed = {}) = 0;
};

/// The bundle of the settings, help, coupon and sign-in dialogs.
std::string MainDialogBundle(const AppConfig& config);

/// Tells the player that the screen or dialog that they asked for could not be loaded.
void ShowLoadFailure(ILegacyDialogFactory& dialogs);

}  // namespace velkor::ui
