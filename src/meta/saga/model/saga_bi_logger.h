/*
 * Declares the sender of the saga's analytics events and the names for the places they come from.
 * The logger holds references to the tracker and the clock, which must outlive it, and a stopwatch
 * that spans the loading of the saga.
 */
#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "base/time/device_clock.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace velkor::meta {

// Forward declarations are enough here because the records appear only in references to optionals;
// a caller that builds one needs the full types.
struct CompletedSagaQuestData;
struct FailedSagaQuestData;

/// Where something was started or tapped. Analytics and the dialogs' actions carry the names.
enum class SagaBiEnum : uint8_t {
  task,
  ingame,
  node,
  popup,
  map,
  mainlobby,
  widget,
  lobbycard,
  quest,
  saga,
  challenge,
  tutorial,
  levelzero,
  nodedialog,
  session,
  fail_auto,
  success_auto
};
// The names repeat the enumerators above, so a new place has to be added to both lists.
ENUM_NAMES(SagaBiEnum, task, ingame, node, popup, map, mainlobby, widget, lobbycard, quest, saga, challenge, tutorial,
           levelzero, nodedialog, session, fail_auto, success_auto)

/// The saga's analytics events.
class SagaBILogger {
 public:
  INJECT(SagaBILogger(analytics::IEventTracker& tracker, const DeviceClock& clock))
      : tracker_(tracker), clock_(clock) {}

  void LogChallengeDialogOpen(const SagaNode& location, std::string_view source);
  void LogViewChallengeDifficulty(const SagaNode& location, std::string_view difficultyId);
  void LogStartChallenge(const SagaNode& location, std::string_view difficultyId, std::string_view source);
  /// Either record may be missing.
  void LogFinishChallenge(const SagaNode& location, std::string_view difficultyId, bool succeed,
                          const std::optional<CompletedSagaQuestData>& completed,
                          const std::optional<FailedSagaQuestData>& failed);
  void LogUnlockZoneId(std::string_view zoneId);
  void LogTapWidget(std::string_view widgetPosition);
  void LogCloseWidget();
  void LogViewZone(std::string_view zoneId);
  void LogSagaLoadingStart(const sequencer::EventAction& action);
  /// Without a start before it, the event has no load time.
  void LogSagaLoadingEnd();

 private:
  analytics::IEventTracker& tracker_;
  const DeviceClock& clock_;
  // Holds a value only between the start and the end of a load.
  std::optional<Stopwatch> loading_;
};

}  // namespace velkor::meta
