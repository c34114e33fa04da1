#pragma once

#include "base/async/signal.h"
#include "framework/event_manager.h"
#include "framework/source.h"
#include "lobby/forward.h"

#include <map>
#include <string>

namespace velkor::lobby {

/// The scroll index at which the player has left each lobby document. One for the whole run of the program; never
/// saved.
struct LobbyIndices {
  INJECT(LobbyIndices(EventManager& events))
      : reset(events.resetPlayerStateSignal.AddListener([this] { byConfigId.clear(); })) {}

  std::map<std::string, int> byConfigId;
  Subscription reset;
};

/// Remembers this lobby's scroll index and reports its changes.
class LobbyIndexModel {
 public:
  INJECT(LobbyIndexModel(LobbyIndices& indices, GridListViewController& list,
                         const ISource<sequencer::EventAction>& action, const Source<NewLobbyConfig>& config))
      : indices_(indices), list_(list), action_(action), config_(config) {}

  /// The remembered one, or the document's default.
  int GetLobbyIndex() const;
  void StartIndexTracking();
  void StopIndexTracking() { tracking_.End(); }
  ReadOnlySignal<int>& LobbyIndexChangedSignal() { return changed_; }

 private:
  void Track();

  LobbyIndices& indices_;
  GridListViewController& list_;
  const ISource<sequencer::EventAction>& action_;
  const Source<NewLobbyConfig>& config_;
  Signal<int> changed_;
  Subscription tracking_;
};

}  // namespace velkor::lobby
