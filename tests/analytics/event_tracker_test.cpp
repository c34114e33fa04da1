/*
 * Drives the tracker through its interface and checks what reaches the data stream, the
 * attribution service and the push service. The fixture starts a context with the real bindings
 * and then swaps the outer services for fakes that it owns. Tests steer these fakes through public
 * fields: they switch them off, make them throw, or hold back deliveries. Saved preferences and
 * simulated frames supply the remaining state, so no test waits for real time.
 */
#include "analytics/event_tracker.h"

#include "analytics/analytics_bindings.h"
#include "analytics/backends/services.h"
#include "analytics/backends/settings.h"
#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/player_state.h"
#include "config/config_bindings.h"
#include "config/localizer.h"
#include "engine/resources.h"
#include "framework/server_time.h"
#include "network/network_events.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>

namespace velkor::analytics {
namespace {

using namespace literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

// Credits and country are open to the tests, while the level is fixed at 18, the number the record
// is expected to carry.
struct Player final : IPlayerState {
  const network::Balances& GetBalances() const override { return balances; }
  int GetLevel() const override { return 18; }
  const IpMatch& GetIpMatch() const override { return match; }
  network::Balances balances;
  IpMatch match;
};

// Keeps each receipt next to its record. While a receipt is held the event counts as under way;
// clearing `pending` is how a test reports delivery.
struct Stream final : IDataStream {
  bool IsOn() const override { return isOn; }
  void PutRecord(std::string record, Pending receipt) override {
    // Throws before anything is noted, so a broken stream leaves neither record nor receipt.
    if (breaks) throw std::runtime_error("broken");
    records.push_back(std::move(record));
    pending.push_back(std::move(receipt));
  }
  bool isOn = true, breaks = false;
  std::vector<std::string> records;
  std::vector<Pending> pending;
};

// Collects the delivery callbacks without calling them. A test invokes one to confirm an event or
// clears the queue to lose it.
struct Attribution final : IAttributionService {
  bool IsOn() const override { return isOn; }
  void TrackEvent(std::string_view token, const Revenue* revenue, Pending, OnDelivered onDelivered) override {
    queue.push_back(std::move(onDelivered));
    // A plain event is noted as its token, such as "spin1"; one with revenue gets amount and
    // currency behind it, as in "buy1 4.99EUR".
    events.push_back(std::string(token) + (revenue ? " " + revenue->amount.ToText() + revenue->currency.data() : ""));
  }
  const std::string& DeviceId() const override { return deviceId; }
  bool isOn = true;
  std::string deviceId;
  std::vector<OnDelivered> queue;
  std::vector<std::string> events;
};

struct Push final : IPushService {
  void RegisterDevice(std::string_view, std::string_view) override {}
  bool IsOn() const override { return true; }
  void RegisterEvent(const PushEvent&, Pending) override {}
  void SetTagValue(const PushTag& tag, Pending) override { tags.emplace_back(tag.name); }
  std::vector<std::string> tags;
};

/// The real tracker and loggers, with services that only take notes.
struct EventTrackerTest : network::NetworkTest {
  EventTrackerTest() {
    // Tokens and player data are filled in before StartContext, because the services are created
    // from these objects once the context runs.
    settings.tokens = {{"FirstSpin", "spin1"}, {"FirstTimeMaxBet", "max1"}, {"IAPComplete", "buy1"}};
    player.balances.credits = 1500.5_dec;
    player.match.country = "JP";
    StartContext();
    tracker = &Get<IEventTracker>();
  }
  // The context must stop here, while the fakes still exist: the members it refers to are
  // destroyed right after this body.
  ~EventTrackerTest() override { Quit(); }

  void AddModules(Context& context) override {
    context.AddValueBinding(resources);
    context.AddModule<config::ConfigBindings>();
    context.AddModule<AnalyticsBindings>();
    // Comes after the real modules, since it replaces bindings that they make.
    context.AddModule<TestModule>([this](TestModule& module) {
      module.Rebind<IPlayerState>().To(static_cast<IPlayerState&>(player));
      module.Rebind<IDataStream>().To(static_cast<IDataStream&>(stream));
      module.Rebind<IAttributionService>().To(static_cast<IAttributionService&>(attribution));
      module.Rebind<IPushService>().To(static_cast<IPushService&>(push));
      module.Rebind<AdjustSettings>().To(settings);
    });
  }
  void Play(double seconds) {
    // Rounding can add a frame: ten steps of 0.1 sum to slightly less than 1, so Play(1) runs
    // eleven frames. Time limits in the tests need some slack for that.
    for (double time = 0; time < seconds; time += 0.1) frames.Run(0.1);
  }

  Resources resources;
  AdjustSettings settings{resources};
  Player player;
  Stream stream;
  Attribution attribution;
  Push push;
  IEventTracker* tracker = nullptr;
};

TEST_F(EventTrackerTest, WritesOneLinePerEventWithThePlayerOnceTheyAreKnown) {
  AWSBIEventDetails details;
  details.dialogName = "Gift";
  tracker->LogEvent(BIEventsList::ViewDialog, details);
  prefs.SetString(PlayerPrefsKey::user_qvaid, "1001");
  Get<ServerTime>().SetServerTime(DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc));
  // Splits the test in two. The player has 1500.5 credits from the start, yet the event logged
  // before this call reports a balance of 0 and no account, and only the later one carries the
  // player's data.
  tracker->CompleteInitialization();
  tracker->LogEvent(BIEventsList::LobbyViewed);

  ASSERT_THAT(stream.records, SizeIs(2));
  // The first line break must be the last character, which proves both that there is one and that
  // none is inside the record.
  for (const std::string& record : stream.records) EXPECT_EQ(record.find('\n'), record.size() - 1);
  const Json before = Json::Parse(stream.records[0]), after = Json::Parse(stream.records[1]);
  EXPECT_EQ(before["I"], 1);
  EXPECT_EQ(before["BC"], 0);
  EXPECT_EQ(before["GT"], "Tub0");
  EXPECT_TRUE(before["S"].IsMissing());
  EXPECT_EQ(before["Z"].ToText(), R"({"dn":"Gift"})");
  EXPECT_TRUE(before["K"].IsMissing()) << "nobody has signed in";
  EXPECT_TRUE(after["I"].IsMissing());
  // The server time set above, 2024-03-05 12:00 UTC, in Unix seconds.
  EXPECT_EQ(after["D"], 1709640000);
  EXPECT_EQ(after["P"], "1001");
  EXPECT_EQ(after["BC"].ToText(), "1500") << "halves go to the even number";
  EXPECT_EQ(after["PL"], 18);
  EXPECT_EQ(after["LCN"], "JP");
  EXPECT_EQ(after["EN"], "vl");
  EXPECT_TRUE(after["Z"].IsMissing());
}

TEST_F(EventTrackerTest, LogLinesTellNothingOfThePlayer) {
  // Debug level makes the tracker's log lines appear at all. The logger is looked up by name and
  // outlives the test, so the level is put back below.
  Logger::Get("ANALYTICS").SetLevel(LogLevel::Debug);
  prefs.SetString(PlayerPrefsKey::user_qvaid, "account-1001");
  tracker->LogEvent(BIEventsList::Spin);
  tracker->TrackingIAPComplete(4.99_dec, "EUR");
  Logger::Get("ANALYTICS").SetLevel(LogLevel::Info);
  std::string all;
  for (const auto& line : log.Take()) all += line.text + "\n";
  EXPECT_THAT(all, HasSubstr("SENDING BI EVENT: g/s\n"));
  EXPECT_THAT(all, HasSubstr("amount=4.99"));
  // Searches for the digits alone, so that a shortened form of "account-1001" would be caught as
  // well.
  EXPECT_THAT(all, Not(HasSubstr("1001")));
}

TEST_F(EventTrackerTest, ABrokenServiceDisturbsNobody) {
  stream.breaks = true;
  tracker->LogEvent(BIEventsList::IAPComplete);
  // The stream has thrown by the end of LogEvent, and still the push service received its tag for
  // the same event.
  EXPECT_THAT(push.tags, ElementsAre("Monetizer"));
}

TEST_F(EventTrackerTest, FirstTimesCountOncePerInstallation) {
  for (int i = 0; i < 2; ++i) {
    tracker->LogEvent(BIEventsList::Spin);
    tracker->TrackingFirstTimeMaxBet();
    tracker->TrackingFirstTimeAutoSpin();  // which has no token
    tracker->TrackingIAPComplete(4.99_dec, "EUR");
  }
  // Of two rounds, the first spin and the first maximum bet go out once, the event without a token
  // not at all, and the purchase both times, as it isn't a first-time event.
  EXPECT_THAT(attribution.events, ElementsAre("spin1", "max1", "buy1 4.99EUR", "buy1 4.99EUR"));
}

TEST_F(EventTrackerTest, AFirstTimeThatNeverArrivedIsSentAgain) {
  tracker->TrackingFirstTimeMaxBet();
  // The mark is saved under the token, and only when the delivery callback runs.
  EXPECT_FALSE(prefs.HasKey("max1")) << "the player may quit before it arrives";
  // Dropping the callback uncalled plays a lost event, so the next call has to send "max1" again.
  // Confirming that second one makes the third call send nothing, which leaves two entries.
  attribution.queue.clear();
  tracker->TrackingFirstTimeMaxBet();
  attribution.queue.at(0)();
  attribution.queue.clear();
  tracker->TrackingFirstTimeMaxBet();
  EXPECT_THAT(attribution.events, ElementsAre("max1", "max1"));
}

TEST_F(EventTrackerTest, ABuildWithoutAnAccountSendsNothing) {
  // With a url present, a missing one can't be the reason why IsValid fails.
  settings.url = "https://attribution.example";
  for (const char* none : {"", "0"}) {
    settings.appToken = settings.tokens["FirstSpin"] = none;
    EXPECT_FALSE(settings.IsValid());
    EXPECT_EQ(settings.TokenOf(AdjustToken::FirstSpin), "");
  }
}

TEST_F(EventTrackerTest, AServiceThatIsOffLeavesNoMarks) {
  attribution.isOn = stream.isOn = false;
  tracker->LogEvent(BIEventsList::Spin);
  EXPECT_THAT(stream.records, IsEmpty());
  // An event that was never sent must not use up the player's first time.
  EXPECT_FALSE(prefs.HasKey("spin1"));
}

TEST_F(EventTrackerTest, AnAcknowledgedEventAlwaysAnswers) {
  const TaskHandle arrives = tracker->LogAckedEvent(BIEventsList::GdprAccepted, {});
  Play(1);
  EXPECT_TRUE(arrives.IsRunning());
  // Releasing the receipt is the answer that the task waits for; a few frames later it has
  // finished.
  stream.pending.clear();
  Play(0.2);
  EXPECT_EQ(arrives.Outcome(), TaskOutcome::Finished);

  // Here the receipt stays held, so only the tracker's own time limit can end the task: it still
  // runs after Play(9) and is over after Play(1.5) more.
  const TaskHandle stalls = tracker->LogAckedEvent(BIEventsList::GdprAccepted, {});
  Play(9);
  EXPECT_TRUE(stalls.IsRunning());
  Play(1.5);
  EXPECT_EQ(stalls.Outcome(), TaskOutcome::Finished);

  stream.breaks = true;
  const TaskHandle fails = tracker->LogAckedEvent(BIEventsList::GdprAccepted, {});
  // With a stream that throws there is nothing to wait for, and the task is over without a single
  // frame.
  EXPECT_FALSE(fails.IsRunning());
}

TEST_F(EventTrackerTest, LogsWhatTheNetworkReports) {
  // Nobody calls the tracker here. The report alone must produce the record, with the error text
  // and code as its details.
  Get<network::NetworkEvents>().reportSignal.Dispatch(network::NetworkEvent::StartupInfoFailure,
                                                      {.errorString = "closed", .errorCode = "503"});
  ASSERT_THAT(stream.records, SizeIs(1));
  const Json record = Json::Parse(stream.records[0]);
  EXPECT_EQ(record["EN"], "92-sif");
  EXPECT_EQ(record["Z"].ToText(), R"({"es":"closed","ec":"503"})");
}

TEST_F(EventTrackerTest, FactsComeFromTheirServices) {
  const BIEventFacts& facts = Get<BIEventFacts>();
  prefs.SetInt(PlayerPrefsKey::SessionCount, 2);
  prefs.SetInt(PlayerPrefsKey::PlayerPrefs_MusicOn, 0);
  attribution.deviceId = "partner-7";
  AWSBIEventDetails details;
  facts.AddNewInstallCheck(details);
  facts.AddSettings(details);
  facts.AddDeviceInfo(details);
  facts.AddLocation(details);
  facts.AddConfigDetails(details, "");
  EXPECT_EQ(details.isNewInstall, false);
  EXPECT_EQ(details.settingsAudioState, 2);
  EXPECT_EQ(details.deviceUniqueAdjustDeviceId, "partner-7");
  EXPECT_FALSE(details.deviceUniqueAdvertisingId) << "a computer has none";
  EXPECT_EQ(details.deviceLocationCountryFromIPMatch, "JP");
  EXPECT_FALSE(details.configInAppId);
}

}  // namespace
}  // namespace velkor::analytics
