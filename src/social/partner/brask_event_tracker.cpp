/*
 * Turns occurrences in the game into analytics events for the partner's SDK. Counters and last
 * values live in the player preferences; the counting methods store the new value first and then
 * decide whether it is a milestone worth sending. Most events go through SendPlayerEvent, which
 * puts the player's identity, session and time in front, and then through Send, which builds the
 * text, logs it and hands it to the SDK. The install event has its own parameter list and calls
 * Send directly.
 */
#include "social/partner/brask_event_tracker.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/device/display.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "network/controllers/common_response_processor.h"
#include "network/network_events.h"
#include "player/player_progress_manager.h"
#include "social/partner/sdk/brask_sdk.h"
#include "social/provider_json.h"

namespace velkor::social {
namespace {

// The values run on from 353000, so kCorvelPlayGame is 353006. A new entry in the middle would
// renumber those after it.
enum EventId {
  kCorvelSessionEnd = 353000,
  kCorvelAppNewInstall,
  kCorvelChallengeStartFirst,
  kCorvelDrawGachaFirstTime,
  kCorvelSpin,
  kCorvelXp,
  kCorvelPlayGame,
};

constexpr std::string_view kKeyInstalled = "BR_Installed", kKeyGamesPlayed = "BR_GamesPlayed", kKeyXp = "BR_TotalXP";
constexpr int kSpinCountsToLog[] = {1, 50, 100, 150, 200, 250, 300, 350, 400, 450, 500};
// Sorted from high to low, because LogXp stops at the first threshold that was crossed.
constexpr int64_t kXpThresholds[] = {6'000'000, 3'000'000, 2'000'000, 1'000'000, 500'000};
constexpr size_t kMaxGamesPlayed = 3;

}  // namespace

// The "fill" array gets one null for each parameter: two parameters give [null, null].
std::string CreateEventJson(int id, const Json& parameters) {
  Json fill = Json::Array();
  for (size_t i = 0; i < parameters.Size(); ++i) fill.Append(nullptr);
  return ToAsciiText(Json::Object({{"ver", 2}, {"id", id}, {"params", parameters}, {"fill", fill}}));
}

BraskEventTracker::BraskEventTracker(BraskSdk& sdk, PlayerPrefs& prefs, Dependencies services,
                                     Named<Logger, "SOCIAL"> log)
    : sdk_(sdk), prefs_(prefs), services_(services), log_(log) {
  subscriptions_ +=
      services.Get<network::NetworkEvents>().sessionEndedSignal.AddListener([this] { LogSessionEnded(); });
  subscriptions_ += services.Get<Device>().Quitting().AddListener([this] { LogSessionEnded(); });
  subscriptions_ +=
      services.Get<network::CommonResponseProcessor>()
          .At(network::CommonStep::Experience)
          .AddListener([this](const auto&, DateTime) {
            LogXp(services_.Get<player::PlayerProgressManager>().ExperienceBalance().Round().ToInteger<int64_t>());
          });
}

void BraskEventTracker::LogSessionEnded() {
  // Without a session id there is no session to end, so quitting before one exists sends nothing.
  if (!services_.Get<player::PlayerProgressManager>().SessionId().empty()) SendPlayerEvent(kCorvelSessionEnd);
}

void BraskEventTracker::LogNewInstall() {
  // The flag is stored before the event goes out, so a later call returns here whatever became of
  // that event.
  if (prefs_.GetInt(kKeyInstalled) > 0) return;
  prefs_.SetInt(kKeyInstalled, 1);
  const DeviceInfo& device = services_.Get<Device>().Info();
  const Screen screen = services_.Get<Scene>().System<Drawing>().GetScreen();
  Send(kCorvelAppNewInstall,
       Json::Array({sdk_.TrackingGetCoreUserId(), sdk_.TrackingGetInstallId(),
                    services_.Get<ServerTime>().GetTimeStampMilisecond(), EnumName(device.platform), device.model,
                    device.operatingSystem,
                    fmt::format("{} x {} @ {}Hz", screen.width, screen.height, GetRefreshRate())}));
}

// Returns the count with this occurrence included and already stored, which is why callers compare
// it with 1 for the first time.
int BraskEventTracker::Increment(std::string_view key) {
  const int count = prefs_.GetInt(key) + 1;
  prefs_.SetInt(key, count);
  return count;
}

void BraskEventTracker::LogChallengeParticipate() {
  if (Increment("BR_TotalChallenges") == 1) SendPlayerEvent(kCorvelChallengeStartFirst);
}

void BraskEventTracker::LogGachaDraw() {
  if (Increment("BR_TotalDraws") == 1) SendPlayerEvent(kCorvelDrawGachaFirstTime);
}

void BraskEventTracker::LogSpin() {
  const int spins = Increment("BR_TotalSpins");
  // Only exact matches are sent: spin 50 is, spin 51 isn't, and after 500 there are no more.
  if (std::ranges::count(kSpinCountsToLog, spins) > 0) SendPlayerEvent(kCorvelSpin, spins);
}

void BraskEventTracker::LogXp(int64_t xp) {
  // The total is kept as text because it is a 64-bit number. Text that can't be parsed counts as
  // 0.
  const int64_t previous = ParseInteger<int64_t>(prefs_.GetString(kKeyXp)).value_or(0);
  prefs_.SetString(kKeyXp, std::to_string(xp));
  for (const int64_t threshold : kXpThresholds) {
    // At most one event is sent for each call, for the highest threshold crossed. From 400,000 to
    // 1,200,000 that is 1,000,000, and the 500,000 also passed is left out. The next call starts
    // from the stored 1,200,000 and can't send either again unless the total falls below them
    // first.
    if (previous < threshold && threshold <= xp) return SendPlayerEvent(kCorvelXp, threshold);
  }
}

void BraskEventTracker::LogSlotsGameStarted(std::string_view gameId) {
  const std::string stored = prefs_.GetString(kKeyGamesPlayed);
  std::vector<std::string_view> games = Split(stored, ',');
  // An empty entry would otherwise count as a game. The remaining views point into `stored`, which
  // has to live until the list is joined again.
  std::erase(games, "");
  if (std::ranges::count(games, gameId) > 0) return;
  games.push_back(gameId);
  prefs_.SetString(kKeyGamesPlayed, fmt::to_string(fmt::join(games, ",")));
  // The size includes the new game, so the first three different games send 1, 2 and 3. Later ones
  // are stored but not sent.
  if (games.size() <= kMaxGamesPlayed) SendPlayerEvent(kCorvelPlayGame, games.size());
}

void BraskEventTracker::SendPlayerEvent(int id, std::optional<int64_t> amount) {
  Json parameters = Json::Array({sdk_.TrackingGetCoreUserId(), sdk_.TrackingGetInstallId(),
                                 prefs_.GetString(PlayerPrefsKey::user_qvaid),
                                 services_.Get<player::PlayerProgressManager>().SessionId(),
                                 services_.Get<ServerTime>().GetTimeStampMilisecond()});
  // The parameters are told apart by position; an amount is always the sixth, after the five
  // common ones.
  if (amount) parameters.Append(*amount);
  Send(id, parameters);
}

void BraskEventTracker::Send(int id, const Json& parameters) {
  const std::string event = CreateEventJson(id, parameters);
  log_.Info("Log Brask BI: {}", event);
  sdk_.TrackingTrackEvent(event);
}

}  // namespace velkor::social
