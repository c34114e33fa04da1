#pragma once

#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"
#include "social/forward.h"

namespace velkor::social {

/// Responds to actions of the system `Social`. "NativeShare" shares the game's link, "AppRequest" invites friends.
class SocialSystem final : public sequencer::IActionResponder {
 public:
  using Dependencies = Uses<FeatureRegistry, analytics::IEventTracker, ui::IMainController, ISocialRequestController,
                            config::Localizer, platform::NativeShareController>;

  INJECT(SocialSystem(Dependencies services)) : services_(services) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  void LogAppRequestStart(const sequencer::EventAction& action) const;
  void LogNativeShareStart() const;

  Dependencies services_;
};

}  // namespace velkor::social
