#pragma once

#include "tests/soak/bet_check.h"
#include "tests/soak/client_check.h"
#include "tests/soak/effect_check.h"
#include "tests/soak/faulty_network.h"
#include "tests/soak/interruption_check.h"
#include "tests/soak/journal.h"
#include "tests/soak/layout_check.h"
#include "tests/soak/outcomes.h"
#include "tests/soak/planted_bug.h"
#include "tests/soak/reel_check.h"
#include "tests/soak/robot.h"
#include "tests/soak/standstill_check.h"
#include "tests/soak/sum_check.h"
#include "tests/soak/tap_check.h"
#include "tests/support/simulated_program.h"
#include "tests/support/test_content.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::soak {

struct SoakOptions {
  uint32_t seed = 1;
  double minutes = 10;
  std::string edition{kDefaultEdition};
  bool hasFaults = false, isVerbose = false;
  bool isImpatient = false;       // in every round
  bool isTour = false;            // see `TakeTour`
  std::filesystem::path content;  // for the tour; empty: the checkout's
  std::string failingRoute;       // of the server, such as "GET inbox"; may be empty
  Plant plant = Plant::Nothing;
  std::string game{};              // the only one that it opens; empty for any
  std::string language{};          // empty: the device's
  std::optional<Screen> window{};  // checks the layout of all that is shown in a window of this size
  std::filesystem::path images{};  // a folder for a screenshot of each problem; may be empty
};

/// Plays in rounds: a minute of exploring or a longer stay in a game, with faults if they are on, then without faults
/// back to the lobby, where the invariants of a client at rest are checked. The last rounds have no faults.
class SoakRun {
 public:
  explicit SoakRun(SoakOptions options);

  /// Throws a `Violation`.
  void Play();
  void PrintSummary(double realSeconds) const;
  /// The seed, the journal and who holds the UI lock. Safe to call from a crash handler.
  void PrintState();
  void SaveScreenshot(const std::filesystem::path& file);

 private:
  void Start();
  server::HttpReply Answer(const server::HttpRequest& request);
  void Frame(std::chrono::milliseconds length);
  void Frame();
  void Wait(double seconds);
  void SometimesChooseAnAdultAge();
  std::vector<Robot::Control> FindControls();
  /// A wrong document can leave a dialog that the back key doesn't close without a working button. Starting again must
  /// cure that. False when it is no such dialog, or not the first time in this round.
  bool StartAgainOnce();
  /// False when there is none.
  bool PressShroud();
  void TryEachOf(const std::vector<Robot::Control>& controls);
  void PlayRound(bool hasFaults, double latestEnd);
  /// In the half second after something has appeared it taps 5 to 15 times a second, first on that.
  bool TapInHaste(Robot::Aim aim);
  bool TryToOpenDuringSpin(const std::vector<Robot::Control>& controls);
  void DisturbDevice(int faultPercent);
  void ReturnToLobby();
  bool IsInLobby();
  /// False when the run's one game is open, or nothing can be opened now.
  bool OpenGame();
  void NoteWhatIsShown();

  void CheckLayout();
  void CheckSums();
  void CheckTaps();
  void CheckMessage() const;

  const SoakOptions options_;
  Random random_;
  Journal journal_;
  const TestContent content_;
  SimulatedProgram client_;
  Outcomes outcomes_;
  SumCheck sums_;
  FaultyNetwork network_;
  Robot robot_;
  ClientCheck checks_;
  double lastControlSeen_ = 0, lastTransition_ = 0;
  bool hasQuit_ = false, hasStartedAgain_ = false;
  int starts_ = 0;
  BetCheck bets_;
  LayoutCheck layout_;
  int layoutProblems_ = 0;
  InterruptionCheck interruptions_;
  StandstillCheck standstill_;
  ReelCheck reels_;
  EffectCheck effects_;
  int faults_ = 0;
  std::set<std::string> inView_, new_;  // controls: at the latest look, and what has appeared in this burst
  double nextLook_ = 0, burstEnds_ = 0;
  bool isImpatient_ = false;
  double watchesUntil_ = 0;  // what comes of a spin, with something open
  TapCheck taps_;
  int deadButtons_ = 0;
  std::string screen_, dialog_, message_, tutorial_;
  Subscriptions whileRunning_;
};

}  // namespace velkor::soak
