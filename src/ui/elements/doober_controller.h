#pragma once

#include "engine/math.h"
#include "engine/scene/game_object.h"
#include "sequencer/params/param_values.h"
#include "ui/forward.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace velkor::ui {

/// Doobers are the rewards that fly to where they are counted. Receivers register here under an id; senders in any
/// context ask where to fly, and report the arrival.
class DooberController {
 public:
  struct Receiver {
    Ref<GameObject> target;
    Vector3 offset;  // in world units
    std::function<void()> onDooberReceived;
    Ref<GameObject> owner = {};  // when the callback belongs to another object than the target
  };

  /// Throws when the id is taken. A receiver whose target or owner is destroyed counts as unregistered.
  void RegisterDooberReceiver(const std::string& id, Receiver receiver);
  void UnregisterDooberReceiver(const std::string& id) { receivers_.erase(id); }

  // Both throw for an id without a receiver.
  Vector3 GetDooberGlobalReceiverPosition(std::string_view id) const;
  void SendDoober(std::string_view id);

 private:
  const Receiver* Find(std::string_view id) const;

  std::map<std::string, Receiver, std::less<>> receivers_;
};

/// "@DooberReceivers[Chips]" is the position of that receiver.
class DooberReceiversParam final : public sequencer::IEventParamProperty, public sequencer::IIndexable {
 public:
  explicit DooberReceiversParam(const DooberController& doobers) : doobers_(doobers) {}
  bool Passes(const sequencer::Requirement&, const sequencer::RequirementPassChecker&) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  const DooberController& doobers_;
};

/// "RegisterAsDooberReceiver", "UnregisterAsDooberReceiver" and "SendDoober".
void AddDooberActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
