#pragma once

#include "tests/soak/checks/all_checks.h"
#include "tests/soak/journal.h"
#include "tests/soak/options.h"
#include "tests/soak/random_run/client_check.h"
#include "tests/soak/random_run/effect_check.h"
#include "tests/soak/random_run/faulty_network.h"
#include "tests/soak/random_run/outcomes.h"
#include "tests/soak/robot.h"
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

  void Check();
  /// Ends the run, or counts the problem.
  void Report(const Problem& problem);
  void CheckMessage() const;

  const SoakOptions options_;
  Random random_;
  Journal journal_;
  const TestContent content_;
  SimulatedProgram client_;
  Outcomes outcomes_;
  AllChecks checks_;
  SumCheck& sums_ = checks_.Get<SumCheck>();
  StandstillCheck& standstill_ = checks_.Get<StandstillCheck>();
  TapCheck& taps_ = checks_.Get<TapCheck>();
  FaultyNetwork network_;
  Robot robot_;
  ClientCheck clientCheck_;
  double lastControlSeen_ = 0, lastTransition_ = 0;
  bool hasQuit_ = false, hasStartedAgain_ = false;
  int starts_ = 0;
  int layoutProblems_ = 0, deadButtons_ = 0;
  EffectCheck effects_;
  int faults_ = 0;
  std::set<std::string> inView_, new_;  // controls: at the latest look, and what has appeared in this burst
  double nextLook_ = 0, burstEnds_ = 0;
  bool isImpatient_ = false;
  double watchesUntil_ = 0;  // what comes of a spin, with something open
  std::string screen_, dialog_, message_, tutorial_;
  Subscriptions whileRunning_;
};

}  // namespace velkor::soak
