#include "startup/bootstrapper.h"

#include "config/documents/yendra_manifest_loader.h"
#include "engine/templates.h"
#include "framework/loading_progress.h"
#include "network/account/anonymous_account_creater.h"
#include "network/session_controller.h"
#include "ui/loading/loading_bar.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::startup {

Bootstrapper::Bootstrapper(CoroutineRunner& runner, LoadingProgressModel& progress, Scene& scene, Resources& resources,
                           ui::ViewportManager& viewport, network::AnonymousAccountCreater& accounts,
                           network::SessionController& session, config::YendraManifestLoader& manifest)
    : progress_(progress),
      scene_(scene),
      resources_(resources),
      viewport_(viewport),
      accounts_(accounts),
      session_(session),
      manifest_(manifest),
      tasks_(runner) {}

GameObject& Bootstrapper::Show(std::string_view screen) {
  GameObject& anchor = *viewport_.GetDepthAnchor("ViewAnchor");
  return scene_.Instantiate(*resources_.Load<Template>(screen), &anchor);
}

Task<> Bootstrapper::CoBoot() {
  using State = BootstrapProgressState;
  const Ref<GameObject> loading = Show("Screens/Loading");
  progress_.SetBootstrapLoadingProgressState(State::CreatingAccount, 0);
  co_await accounts_.CreateAnonymousAccount();
  progress_.SetBootstrapLoadingProgressState(State::CreatingAccount, 1);
  co_await session_.StartSession();
  progress_.SetBootstrapLoadingProgressState(State::LoadingManifest, 0);
  co_await manifest_.LoadManifest({});
  progress_.SetBootstrapLoadingProgressState(State::LoadingManifest, 1);
  progress_.SetBootstrapLoadingProgressState(State::BuildingSubview, 1);
  co_await Until([&loading] { return loading->GetComponentInChildren<ui::LoadingBar>()->IsFull(); });
  Show("Screens/Lobby");
  loading->Destroy();
  isHome_ = true;
}

}  // namespace velkor::startup
