#pragma once

#include "sequencer/routing/preset_event_action_loader.h"
#include "server/documents.h"
#include "tests/soak/checks/all_checks.h"
#include "tests/soak/journal.h"
#include "tests/soak/options.h"
#include "tests/soak/robot.h"
#include "tests/support/slot_fixture.h"

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::soak {

/// A player of the tour, who has nothing but a finger: whatever is off the screen or covered can't be tapped, and a
/// screen without a visible way out is never left. Names whatever `AllChecks` find.
class TourPlayer : protected SlotTest {
 public:
  TourPlayer(const SoakOptions& options, const std::filesystem::path& bundles);
  ~TourPlayer() override { StopProgram(); }

 protected:
  using Condition = std::function<bool()>;

  virtual server::HttpReply Answer(const server::HttpRequest& request);
  /// Of this edition; a missing value when there is none.
  const Json& Document(std::string_view id) const;
  /// "documents/hud/HudMeta.json", or the one of its files that holds the key; empty when there is none.
  std::string FileOf(std::string_view id, std::string_view key = {}) const;
  /// Prints the problem, each once.
  void Report(const std::string& problem);
  void Report(const std::vector<Problem>& problems);
  /// What has been logged since the last call.
  void ReportErrors(std::string_view place);
  int Problems() const { return static_cast<int>(problems_.size()); }

  bool IsAt(sequencer::EventActionPreset preset);
  /// Some editions have one for the games and one before it.
  bool IsInLobby();
  bool IsInGame();
  /// Some games are in no lobby for a while.
  bool IsListed(std::string_view game);
  /// By a dialog or a hint.
  bool IsInterrupted();
  /// "PayTable (documents/belfry/BelfryPayTable.json)".
  std::string DescribeScreen();
  /// By a document of another edition.
  bool IsNamedElsewhere(std::string_view id) const;
  /// " (documents/hud/HudMeta.json)": the template that the screen's document shows and that holds the object, or the
  /// few files that name what a player can't reach or have; empty if it's many.
  std::string FilesWith(std::string_view path);
  /// On the screen at rest, without looking for a way there.
  bool CanTap(std::string_view names);

  /// Answers what opens by itself, and plays bonus games. Where the player isn't `isThere`, it also looks for a way.
  bool PlayUntil(const Condition& isDone, double seconds, const Condition& isThere);
  bool Reach(const Condition& isThere);
  bool ReachLobby() {
    return Reach([this] { return IsInLobby(); });
  }
  /// Also through a bonus game.
  bool WaitForSlot(double seconds = kLongestSpin);
  bool PlaySpin();
  /// Until the server has answered some requests of that game, whose addresses begin with its name. One alone may be
  /// the start of something that never ends.
  bool PlayFreely(const std::string& id);
  /// Taps all controls, also in the dialogs that open, until it has left. It goes on there once it has come back.
  /// False when there is no way back.
  bool TapEverything(const Condition& isThere, const Condition& comeBack);

  void OpenGame(const std::string& id);

  static constexpr double kLongestSpin = 240, kLongestOpening = 30;

  std::string answer_ = "Ok";                           // that it gives where it has a choice
  std::map<std::string, int, LessIgnoringCase> plays_;  // answered requests, by the first part of their address
  int controls_ = 0;

 private:
  struct Experience {
    double tries = 0, exits = 0;  // to the lobby
  };

  void TestBody() override {}
  /// Of the dialog or else the screen; empty when it has none.
  std::string ScreenDocument();
  std::string TemplateWith(std::string_view name);
  void Watch();
  std::vector<std::string> FindTinyButtons();
  void CheckSizes();
  std::vector<Robot::Control> FindControls();
  size_t Gist();
  void TapSomething();
  void TapLeastKnown(const std::vector<Robot::Control>& controls);
  void TapControl(const Robot::Control& control);
  void TapAgain(const Robot::Control& control);
  void TapAt(Vector2 point);

  const decltype(server::ContentDocuments::byId) documents_;
  std::set<std::string> problems_, errors_;
  AllChecks checks_;
  TapCheck& taps_ = checks_.Get<TapCheck>();
  Journal journal_;
  Robot robot_;
  std::set<std::string> read_;                    // dialogs
  Ref<GameObject> dialog_;                        // the last that it has tapped
  int answers_ = 0;                               // taps in it
  std::map<std::string, Experience> experience_;  // by the control's path
  std::string lastTried_;
  std::string vain_;                // the same, until the screen changes
  std::set<std::string> tapped_;    // by an `Explorer`
  std::set<std::string> doubtful_;  // controls that seem to do nothing
  int requests_ = 0;
  double free_ = 0;  // when no tutorial locked the screen
};

}  // namespace velkor::soak
