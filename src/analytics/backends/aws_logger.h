#pragma once

#include "analytics/backends/i_ubbo_logger.h"
#include "analytics/forward.h"
#include "base/reflect/inject.h"

#include <string>

namespace velkor::analytics {

class IDataStream;

/// Writes each event as a line of JSON for the data stream: who plays and what they own, then the event itself.
class AWSLogger final : public IUbboLogger {
 public:
  INJECT(AWSLogger(IDataStream& stream, const DeviceClock& clock, const ServerTime& serverTime,
                   network::INativeBridge& native, ConfigManager& config, const IPlayerState& player,
                   network::ISdkLogin& social, const network::SessionController& session,
                   const config::YendraModel& documents, PlayerPrefs& prefs, Named<Logger, "AWS"> log));

  bool HandleEvent(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) override;
  /// The start-up reply is there: what events say about the player is true from now on.
  void CompleteInitialization() { isComplete_ = true; }

 private:
  std::string WriteRecord(const BIEvent& event, const AWSBIEventDetails* details) const;

  IDataStream& stream_;
  const DeviceClock& clock_;
  const ServerTime& serverTime_;
  network::INativeBridge& native_;
  ConfigManager& config_;
  const IPlayerState& player_;
  network::ISdkLogin& social_;
  const network::SessionController& session_;
  const config::YendraModel& documents_;
  PlayerPrefs& prefs_;
  Logger& log_;
  bool isComplete_ = false;
};

}  // namespace velkor::analytics
