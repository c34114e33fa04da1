#pragma once

#include "base/random.h"
#include "engine/forward.h"
#include "engine/math.h"
#include "engine/scene/ref.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::soak {

class Journal;

/// A player who knows no screen by name. It finds the controls that a finger could use, and taps, holds and drags them
/// through the engine's input, favouring those it has tried least. It learns which controls play and which leave the
/// screen, so that it can stay in a game.
class Robot {
 public:
  struct Control {
    std::string path;
    Vector2 point;  // on the screen
    Ref<const GameObject> object = {};
  };

  enum class Aim {
    Explore,
    FindGame,  // it favours what leads to another screen
    Play,      // it stays on the screen for as long as there is something to play
  };

  /// It types numbers and the `words`.
  Robot(uint32_t seed, Journal& journal, std::vector<std::string> words)
      : random_(seed), journal_(journal), words_(std::move(words)) {}

  static std::vector<Control> FindControls(Scene& scene);
  /// Whether something at or above the object would react to a finger.
  static bool TakesTouches(const GameObject& object);

  /// Call once before each frame. Carries on with the gestures in progress.
  void Update(Input& input);
  /// Whether its gestures and the pause after them are over.
  bool IsIdle() const { return steps_.empty() && frame_ >= restsUntil_; }
  bool IsTouching() const { return frame_ <= touchEnds_; }
  /// How many taps, gestures and presses of the back key it has begun.
  int Actions() const { return actions_; }
  /// What its latest action taps, if it does nothing else; null from the second call on.
  Ref<const GameObject> TakeTapped() { return std::exchange(tapped_, {}); }
  /// Forgets its gestures, for a program that starts anew.
  void Reset() { steps_.clear(); }

  // What may be the effect of its last touch.
  void NotePlay();
  void NoteChangeOfScreen();
  void NoteDialog();

  /// Begins something at random, sometimes two things at once.
  void Act(const std::vector<Control>& controls, Aim aim);
  void Tap(const Control& control);
  /// The next one may follow within a fifth of a second.
  void TapQuickly(const Control& control);
  void PressBack();
  /// Its next actions are a series of swipes in one direction.
  void PlanSwipes(int most);
  const Control& Choose(const std::vector<Control>& controls, Aim aim = Aim::Explore);

 private:
  struct Experience {
    int tries = 0, plays = 0, exits = 0, dialogs = 0;
  };

  /// Of the control that it touched a moment ago; null when there is none.
  Experience* LastTouched();
  void Touch(int finger, const Control& control, int frames, Vector2 drag = {});
  void After(int frames, std::function<void(Input&)> step) { steps_.emplace(frame_ + frames, std::move(step)); }
  void Rest(int frames) { restsUntil_ = frame_ + frames; }

  Random random_;
  Journal& journal_;
  const std::vector<std::string> words_;
  int frame_ = 0, restsUntil_ = 0, touchEnds_ = 0, boredAt_ = 0;
  int actions_ = 0;
  std::multimap<int, std::function<void(Input&)>> steps_;  // by frame
  std::map<std::string, Experience> experience_;           // by path
  Experience* lastTouched_ = nullptr;
  int swipesLeft_ = 0;  // of a series in one direction
  Ref<const GameObject> tapped_;
  Vector2 swipe_;
};

}  // namespace velkor::soak
