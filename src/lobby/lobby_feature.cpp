#include "lobby/lobby_feature.h"

#include "framework/feature_registry.h"
#include "lobby/home_screen.h"

namespace velkor::lobby {
namespace {

class LobbyBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<sequencer::IActionResponder>().To<HomeSystem>().ToName(sequencer::EventActionSystem::Lobby2).CrossContext();
  }
};

}  // namespace

void AddLobby(FeatureRegistry& features) {
  features.AddRootModule<LobbyBindings>();
  features.AddComponent<HomeScreen>("HomeScreen");
}

}  // namespace velkor::lobby
