#pragma once

#include "lobby/forward.h"
#include "lobby/lobby_prompts.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/sub_view_controller.h"

#include <cstddef>
#include <string_view>

namespace velkor::lobby {

/// The grid lobby as a sub view. Its context lives on a child object and ends with it.
class LobbyContextView final : public With<ui::SubViewController, LobbyPromptsServices, ui::ConfiguredContexts,
                                           sequencer::PresetEventActionLoader>,
                               public ui::IContextSubView {
 public:
  void StartContext() override;
  Task<> CoLoadData(sequencer::EventAction action) override;
  Task<> CoInitSubView() override;
  bool ShouldStayOnStackAfterReroute() const override { return true; }

  Context* GetContext() const override { return context_; }
  bool UseDefaultBackground() const override { return true; }
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  // The cards that tutorials point at; null if there is none. The list scrolls to it.
  GameObject* GetFirstElementGameObject() const { return ShowElement(0); }
  GameObject* GetGameCard(std::string_view configId) const;

  TaskHandle PrepareView() override { return {}; }
  void OnViewDidAppear() override;
  TaskHandle PlayOpeningAnimation() override;
  void OnViewOpeningAnimationPlayComplete() override;
  void OnViewWillDisappear() override;
  TaskHandle PlayClosingAnimation() override;

 private:
  bool IsHome() const;
  GameObject* ShowElement(size_t cell) const;
  Task<> CoShowCards();

  Context* context_ = nullptr;
  sequencer::EventAction action_;
  bool isStartupToLobby_ = false, isClosing_ = false;
  TaskHandle prompts_;
};

/// Opens grid lobbies. An action's system type is the id of the lobby's document.
class LobbySystem final : public sequencer::ISubViewResponder {
 public:
  using Dependencies = Uses<EventManager, ui::ITransitions, Scene>;

  INJECT(LobbySystem(Dependencies services)) : services_(services) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Dependencies services_;
};

}  // namespace velkor::lobby
