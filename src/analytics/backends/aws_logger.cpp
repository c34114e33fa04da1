/*
 * Builds the record of an event field by field as JSON text and puts it into the data stream.
 * HandleEvent turns away events that aren't for this service, and skips the work of WriteRecord
 * while the stream is off. CompleteInitialization switches WriteRecord from the device's clock and
 * default values to the server's time and the player's own data; records written earlier stay as
 * they are.
 */
#include "analytics/backends/aws_logger.h"

#include "analytics/backends/services.h"
#include "analytics/bi_event.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/object_text.h"
#include "analytics/player_state.h"
#include "base/log/log.h"
#include "config/documents/yendra_model.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "network/account/i_native_bridge.h"
#include "network/account/i_sdk_login.h"
#include "network/session_controller.h"

namespace velkor::analytics {

namespace {

// Rounds before the conversion, so that 99.7 becomes 100 instead of losing its fraction.
int64_t Whole(const Decimal& amount) { return amount.Round().ToInteger<int64_t>(); }

}  // namespace

AWSLogger::AWSLogger(IDataStream& stream, const DeviceClock& clock, const ServerTime& serverTime,
                     network::INativeBridge& native, ConfigManager& config, const IPlayerState& player,
                     network::ISdkLogin& social, const network::SessionController& session,
                     const config::YendraModel& documents, PlayerPrefs& prefs, Named<Logger, "AWS"> log)
    : stream_(stream),
      clock_(clock),
      serverTime_(serverTime),
      native_(native),
      config_(config),
      player_(player),
      social_(social),
      session_(session),
      documents_(documents),
      prefs_(prefs),
      log_(log) {}

bool AWSLogger::HandleEvent(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) {
  // False leaves the event unclaimed; from here on the result is true, even if the stream is off.
  if (!event.UsesAws()) return false;
  if (!stream_.IsOn()) return true;
  log_.Info("SENDING BI EVENT: {}/{}", event.awsEventGroup, event.awsEventName);
  stream_.PutRecord(WriteRecord(event, details), pending);
  return true;
}

// Reads the state at the time of the call, so a record that waits in a queue still shows the
// balances and the time of its event.
std::string AWSLogger::WriteRecord(const BIEvent& event, const AWSBIEventDetails* details) const {
  using std::chrono::milliseconds, std::chrono::seconds;
  const AppConfig& config = config_.Config();
  // One reading serves both D and DMS, which thus describe the same moment.
  const TimeSpan now = (isComplete_ ? serverTime_.GetServerTime() : clock_.UtcNow()).SinceUnixEpoch();
  static const network::Balances kUnknown;
  // Before completion the player isn't asked for balances; the amounts below then come from a
  // default record.
  const network::Balances& balances = isComplete_ ? player_.GetBalances() : kUnknown;

  ObjectText record;
  if (!isComplete_) record.Add("I", 1);
  record.Add("D", std::chrono::round<seconds>(now).count())
      .Add("DMS", std::chrono::round<milliseconds>(now).count())
      .Add("P", prefs_.GetString(PlayerPrefsKey::user_qvaid));
  // Left out when there is no user yet, rather than written as an empty text.
  if (const std::string user = social_.GetSDKUserId(); !user.empty()) record.Add("K", user);
  if (isComplete_) record.Add("S", session_.Session().sessionId);
  record.Add("GN", config.appName).Add("GE", EnumName(config.environment));
  // Only early records carry this, as only later ones carry the session.
  if (!isComplete_) record.Add("GT", EnumName(config.yendraTub));
  record.Add("GB", native_.AppBuildNumber())
      .Add("BC", Whole(balances.credits))
      .Add("BL", Whole(balances.loyalty))
      .Add("BT", Whole(balances.premium))
      .Add("BTS", Whole(balances.premiumSilver))
      .Add("BTG", Whole(balances.premiumGold))
      .Add("BX", Whole(balances.experience))
      .Add("PL", isComplete_ ? player_.GetLevel() : 0)
      .Add("PP", Whole(balances.levelIndexPoint))
      .Add("EG", event.awsEventGroup)
      .Add("EN", event.awsEventName)
      .Add("GP", native_.GetStoreName());
  // The tests are fetched in either case, but written only after completion and if there are some.
  if (const Json tests = documents_.GetABTests(); isComplete_ && tests) record.Add("A", tests);
  // The details are JSON text already, hence AddText in place of the Add for plain values.
  if (details) record.AddText("Z", details->ToJsonText());
  if (const std::string& country = player_.GetIpMatch().country; isComplete_ && !country.empty())
    record.Add("LCN", country);
  record.Add("GV", native_.AppVersion());
  // The line break ends the record, so that records stay apart when the receiver joins them.
  return record.Take() + "\n";
}

}  // namespace velkor::analytics
