#pragma once

#include "base/async/subscription.h"
#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/partner/i_brask_event_tracker.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::social {

/// Counts in the preferences, and sends the partner the occurrences that are milestones. It listens to session ends and
/// experience by itself.
class BraskEventTracker final : public IBraskEventTracker {
 public:
  using Dependencies = Uses<network::CommonResponseProcessor, Device, network::NetworkEvents,
                            player::PlayerProgressManager, Scene, ServerTime>;

  INJECT(BraskEventTracker(BraskSdk& sdk, PlayerPrefs& prefs, Dependencies services, Named<Logger, "SOCIAL"> log));

  void LogSessionEnded() override;
  void LogNewInstall() override;
  void LogChallengeParticipate() override;
  void LogGachaDraw() override;
  void LogSpin() override;
  void LogXp(int64_t xp) override;
  void LogSlotsGameStarted(std::string_view gameId) override;

 private:
  int Increment(std::string_view key);
  void SendPlayerEvent(int id, std::optional<int64_t> amount = {});
  void Send(int id, const Json& parameters);

  BraskSdk& sdk_;
  PlayerPrefs& prefs_;
  Dependencies services_;
  Logger& log_;
  Subscriptions subscriptions_;
};

/// An event in the partner's schema, in ASCII.
std::string CreateEventJson(int id, const Json& parameters);

}  // namespace velkor::social
