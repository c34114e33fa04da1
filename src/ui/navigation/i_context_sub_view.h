#pragma once

#include "base/async/task.h"
#include "sequencer/routing/event_action.h"

namespace velkor::ui {

/// A sub view that hosts a context of its own: a game, the lobby. The main controller calls these in this order, behind
/// the loading screen. When one throws, the player gets an error dialog and the lobby.
class IContextSubView {
 public:
  virtual ~IContextSubView() = default;

  virtual void StartContext() = 0;
  /// Its documents and its state from the server.
  virtual Task<> CoLoadData(sequencer::EventAction action) = 0;

  /// Whether the player belongs elsewhere, such as in an unfinished bonus game. Then this view is never built.
  virtual bool ShouldReroute() const { return false; }
  /// Whether going back from there leads here.
  virtual bool ShouldStayOnStackAfterReroute() const { return false; }
  virtual Task<> CoHandleReroute() { co_return; }
  virtual sequencer::EventAction GetRerouteEventAction() const { return {}; }

  /// Builds the view; its bundles are loaded by now.
  virtual Task<> CoInitSubView() = 0;
};

}  // namespace velkor::ui
