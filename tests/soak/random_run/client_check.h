#pragma once

#include "tests/support/simulated_program.h"

#include <cstddef>
#include <functional>
#include <map>
#include <string>

namespace velkor::soak {

class FaultyNetwork;
class Journal;
struct SoakOptions;

/// Checks what the client logs and, at rest in the lobby, which account it plays, what its meters show and whether it
/// keeps growing.
class ClientCheck {
 public:
  ClientCheck(const SoakOptions& options, SimulatedProgram& client, FaultyNetwork& network, Journal& journal)
      : options_(options), client_(client), network_(network), journal_(journal) {}

  /// The program has started anew, with nothing in memory.
  void NoteStart();
  /// The one that was played at the last rest; empty before the first.
  const std::string& AccountId() const { return accountId_; }

  // These throw a `Violation`.
  /// Once a frame.
  void CheckLog();
  /// `playFrame` lets a meter roll to its end.
  void CheckAtRest(const std::function<void()>& playFrame);

 private:
  using ObjectCounts = std::map<std::string, int>;  // by path
  struct Peak {
    size_t value = 0;
    int count = 0;  // of new ones
  };

  void CheckAccount();
  void CheckMeters(const std::function<void()>& playFrame);
  void CheckUsage();

  const SoakOptions& options_;
  SimulatedProgram& client_;
  FaultyNetwork& network_;
  Journal& journal_;
  std::string accountId_;
  bool isLoadCancelled_ = false;
  Peak objects_, tasks_, contexts_;  // since the program started
  ObjectCounts firstObjects_;        // at its first rest
};

}  // namespace velkor::soak
