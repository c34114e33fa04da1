/*
 * Runs the program's services with a few replacements and shows one dialog over and over.
 * `Configure` points the configuration at local documents; the constructor then adds the binding
 * modules, starts the services and launches `CoShow`. That coroutine loads the first view and the
 * event actions, imports the texts of the current language, and repeats the dialog for as long as
 * its document can be read.
 */
#include "devtools/testers/ombr_tester.h"

#include "config/documents/yendra_local.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "devtools/testers/tester_services.h"
#include "framework/app_config.h"
#include "framework/context.h"
#include "framework/context_binding_module.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "startup/program.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/navigation/i_view_manager.h"

namespace velkor::devtools {
namespace {

/// Leaves the error to the log. The application's dialog about it would cover the one under test.
class RethrowingExceptionHandler final : public IExceptionHandler {
  void Handle(const std::exception_ptr& error) override { std::rethrow_exception(error); }
};

class OmbrTesterBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Rebind<IExceptionHandler>().To<RethrowingExceptionHandler>().CrossContext();
    Rebind<config::IYendraConfigLoader>().To<config::LocalOnlyYendraConfigLoader>().CrossContext();
  }
};

// Adds the modules before the services start, so that these are built with the replaced bindings.
// It returns the root so that the constructor can do all this while initialising `root_`, before
// `tasks_` asks it for the runner.
Context& StartServices(startup::Program& program) {
  program.Root().AddModule<TesterServicesModule>();
  program.Root().AddModule<OmbrTesterBindingModule>();
  program.StartServices();
  return program.Root();
}

}  // namespace

void OmbrTester::Configure(AppConfig& config, const std::filesystem::path& documents) {
  config.yendraLoadLocal = true;
  // An absolute path keeps its meaning if the working directory changes later.
  config.yendraLocalPath = std::filesystem::absolute(documents).string();
  config.assetbundlesEnabled = false;
}

OmbrTester::OmbrTester(startup::Program& program, std::string configId)
    : root_(StartServices(program)), tasks_(root_.Get<CoroutineRunner>()) {
  tasks_.Start(CoShow(std::move(configId)));
}

Task<> OmbrTester::CoShow(std::string configId) {
  co_await NextFrame();  // the caller may still choose a language
  root_.Get<ui::IViewManager>().LoadFirstView();
  co_await root_.Get<sequencer::PresetEventActionLoader>().CoLoad();
  auto& documents = root_.Get<config::IYendraConfigLoader>();
  auto& localizer = root_.Get<config::Localizer>();
  // For the language code "en" this is "Localization_en_default". If there is no such document,
  // the dialog is shown without the import.
  const std::string textsId = fmt::format("Localization_{}_default", localizer.CurrentLanguageCode());
  if (const auto texts = co_await documents.GetYendraConfig<config::LocalizationConfig>(textsId))
    localizer.Import(*texts);
  // Asks for the document anew before each showing, and ends the loop when none comes back.
  while (co_await documents.GetYendraConfig<ui::LunetDialogConfig>(configId)) {
    co_await ui::CoShowDialog(root_,
                              sequencer::EventAction(sequencer::EventActionSystem::Dialog, "LunetDialog", configId));
    co_await RealSeconds(1);
  }
}

}  // namespace velkor::devtools
