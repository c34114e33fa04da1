/*
 * Turns an event into one line of JSON and hands it to the data stream. HandleEvent decides
 * whether there is anything to send, and WriteRecord gathers the fields from the player, the
 * session, the configuration and the device. What WriteRecord may use depends on isComplete_:
 * until it is set, the record has the device's time and default balances, and leaves out the
 * session, the tests and the country.
 */
#include "analytics/aws_logger.h"

#include "analytics/bi_event.h"
#include "analytics/bi_event_details.h"
#include "analytics/player_state.h"
#include "analytics/services.h"
#include "base/log.h"
#include "config/documents/yendra_model.h"
#include "framework/config_manager.h"
#include "framework/player_prefs.h"
#include "framework/server_time.h"
#include "network/neighbours.h"
#include "network/session_controller.h"

namespace velkor::analytics {

namespace {

// Balances go out without a fraction: 1250.4 becomes 1250.
int64_t Whole(const Decimal& amount) { return amount.Round().ToInteger<int64_t>(); }

}  // namespace

AWSLogger::AWSLogger(IDataStream& stream, const DeviceClock& clock, const ServerTime& serverTime,
                     network::INativeBridge& native, ConfigManager& config, const IPlayerState& player,
                     network::ISocialSdkController& social, const network::SessionController& session,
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
  if (!event.UsesAws()) return false;
  // True although nothing is sent: the result says that the event was meant for this logger, not
  // that it went out.
  if (!stream_.IsOn()) return true;
  log_.Info("SENDING BI EVENT: {}/{}", event.awsEventGroup, event.awsEventName);
  stream_.PutRecord(WriteRecord(event, details), pending);
  return true;
}

std::string AWSLogger::WriteRecord(const BIEvent& event, const AWSBIEventDetails* details) const {
  using std::chrono::milliseconds, std::chrono::seconds;
  const AppConfig& config = config_.Config();
  // Until initialization is complete, the device's clock has to do in place of the server's time.
  const TimeSpan now = (isComplete_ ? serverTime_.GetServerTime() : clock_.UtcNow()).SinceUnixEpoch();
  // Takes the place of the balances until they are known, so that their keys are in each record.
  static const network::Balances kUnknown;
  const network::Balances& balances = isComplete_ ? player_.GetBalances() : kUnknown;

  Json record = Json::Object();
  // Marks a record from before the end of initialization, whose balances say nothing about the
  // player.
  if (!isComplete_) record.Set("I", 1);
  // Both round to the nearest unit, so the seconds can be ahead of the milliseconds: 1000.6 s
  // gives D 1001 and DMS 1000600.
  record.Set("D", std::chrono::round<seconds>(now).count())
      .Set("DMS", std::chrono::round<milliseconds>(now).count())
      .Set("P", prefs_.GetString(PlayerPrefsKey::user_qvaid))
      .Set("K", social_.GetSDKUserId());
  if (isComplete_) record.Set("S", session_.Session().sessionId);
  record.Set("GN", config.appName).Set("GE", EnumName(config.environment));
  if (!isComplete_) record.Set("GT", EnumName(config.yendraTub));
  // The level comes from the balances too, and so has its default until initialization is
  // complete. GP tells Google Play from the other stores, which all become "android".
  record.Set("GB", native_.AppBuildNumber())
      .Set("BC", Whole(balances.credits))
      .Set("BL", Whole(balances.loyalty))
      .Set("BT", Whole(balances.premium))
      .Set("BTS", Whole(balances.premiumSilver))
      .Set("BTG", Whole(balances.premiumGold))
      .Set("BX", Whole(balances.experience))
      .Set("PL", balances.level)
      .Set("PP", Whole(balances.levelIndexPoint))
      .Set("EG", event.awsEventGroup)
      .Set("EN", event.awsEventName)
      .Set("GP", config.storeType == StoreType::GooglePlay ? "gp" : "android");
  if (const Json tests = documents_.GetABTests(); isComplete_ && tests) record.Set("A", tests);
  if (details) record.Set("Z", details->ToJson());
  if (const std::string& country = player_.GetIpMatch().country; isComplete_ && !country.empty())
    record.Set("LCN", country);
  record.Set("GV", native_.AppVersion());
  return record.ToText() + "\n";
}

}  // namespace velkor::analytics
