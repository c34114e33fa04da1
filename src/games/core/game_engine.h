#pragma once

#include "base/async/task.h"
#include "base/reflect/enum_names.h"
#include "games/forward.h"

#include <string>

/// What a kind of game binds in its context. `VelkorContextView` calls it in this order: view `CoBuild`, model `Init`,
/// view `CoInit`, controller `CoInit`, `CoIntro`, `CoOutro`, `Destroy`. Configuration errors are thrown.
namespace velkor::games {

/// The events that every game's document may have sequences for.
enum class GameEvent { Intro, Outro, Pause, Resume };
ENUM_NAMES(GameEvent, Intro, Outro, Pause, Resume)

class IGameEngineModel {
 public:
  virtual ~IGameEngineModel() = default;

  /// Builds the model from the loaded document and state.
  virtual void Init() = 0;
};

/// The default bodies are a game whose views all come from its document.
class IGameEngineView {
 public:
  virtual ~IGameEngineView() = default;

  /// Creates the objects that the document's views don't provide.
  virtual Task<> CoBuild() { co_return; }
  /// Finds widgets and connects buttons.
  virtual Task<> CoInit() { co_return; }
  virtual void CleanUp() {}
};

class IGameEntryExitController {
 public:
  virtual ~IGameEntryExitController() = default;

  virtual Task<> CoIntro() = 0;
  virtual Task<> CoOutro() = 0;
  /// The context is closing.
  virtual void Destroy() {}
};

class IGameEngineController : public IGameEntryExitController {
 public:
  virtual Task<> CoInit() = 0;
};

/// Chooses the entry of the document's "InitSettings" that the game starts with. Asked after the state has loaded.
class IInitSettingId {
 public:
  virtual ~IInitSettingId() = default;

  virtual std::string Get() const = 0;
};

/// A game's analytics.
class IBILogger {
 public:
  virtual ~IBILogger() = default;

  virtual void LogStart(const sequencer::EventAction& action) = 0;
};

}  // namespace velkor::games
