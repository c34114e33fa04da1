/*
 * Implements the dialog factory with resources and a viewport alone. Messages made of texts are
 * shown. Requests that bring a template or a bundle are refused with a log entry, so callers can
 * use the same interface either way.
 */
#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace velkor {
class Resources;
}

namespace velkor::ui {

class ViewportManager;

/// Until there are dialogs with a queue and bundles of their own: messages, one at a time, the most urgent first.
class PlainDialogs final : public ILegacyDialogFactory {
 public:
  INJECT(PlainDialogs(Resources& resources, ViewportManager& viewport, Named<Logger, "DIALOG"> log))
      : resources_(resources), viewport_(viewport), log_(log) {}

  void ShowDialog(DialogPriority priority, const GenericDialog& dialog) override;

  // The message is dropped along with the template: its texts aren't shown in the plain dialog
  // instead.
  void ShowCustomGenericDialog(DialogPriority, std::string path, const GenericDialog&) override { Refuse(path); }
  // The function for the built dialog isn't called, since none is built.
  void ShowDialog(DialogPriority, const Template&, std::string bundle, std::function<void(Dialog&)>) override {
    Refuse(bundle);
  }
  void ShowDialog(DialogPriority, const Template&, std::string bundle, const GenericDialog&) override {
    Refuse(bundle);
  }
  TaskHandle ShowDialogInAssetBundle(DialogPriority, std::string, std::string path, std::function<void(Dialog&)>,
                                     std::function<void()> loadFailed) override;

 private:
  void ShowNext();
  void Refuse(const std::string& path) { log_.Error("No dialogs of their own art yet: {}", path); }

  Resources& resources_;
  ViewportManager& viewport_;
  Logger& log_;
  // In order of arrival. ShowNext looks for the highest priority when it takes one out.
  std::vector<std::pair<DialogPriority, GenericDialog>> waiting_;
  // While it refers to a dialog, new messages only join the waiting ones.
  Ref<Dialog> open_;
};

}  // namespace velkor::ui
