#include "engine/input/system_events.h"

#include "base/containers/collections.h"
#include "engine/device/device.h"
#include "engine/device/window_area.h"
#include "engine/input/input.h"

#include <SDL.h>

namespace velkor {
namespace {

constexpr std::pair<int64_t, int64_t> kMouse(SDL_MOUSE_TOUCHID, 0), kWheel(SDL_MOUSE_TOUCHID, 1);

SDL_Window* FindWindow(uint32_t id) {
  SDL_Window* window = SDL_GetWindowFromID(id);
  return window ? window : SDL_GL_GetCurrentWindow();
}

/// From parts of the window, counted from its upper left corner, to pixels from the lower left one of what it shows.
Vector2 ToScreen(uint32_t windowId, Vector2 part) {
  SDL_Window* window = FindWindow(windowId);
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  const SDL_Rect area = GetWindowArea(window);
  return {part.x * static_cast<float>(width) - static_cast<float>(area.x),
          (1 - part.y) * static_cast<float>(height) - static_cast<float>(area.y)};
}

/// The mouse comes in points of the desktop; it is in the middle of one.
Vector2 MouseToScreen(uint32_t windowId, int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(SDL_GetWindowFromID(windowId), &width, &height);
  const Vector2 middle(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
  return ToScreen(windowId, {middle.x / static_cast<float>(width), middle.y / static_cast<float>(height)});
}

Key ToKey(SDL_Keycode code) {
  if (code == SDLK_AC_BACK) return Key::Back;
  if (code & SDLK_SCANCODE_MASK) return static_cast<Key>(256 + (code & 0xFF));
  return code < 128 ? static_cast<Key>(code) : Key::None;
}

}  // namespace

SystemEvents::SystemEvents(Input& input, Device& device) : input_(input), device_(device) {
  subscriptions_ += input.Collecting().AddListener([this] { Collect(); });
  subscriptions_ += input.TextWanted().AddListener([](bool isWanted) {
    if (!SDL_HasScreenKeyboardSupport()) return;  // others write at any time
    isWanted ? SDL_StartTextInput() : SDL_StopTextInput();
  });
}

void SystemEvents::Collect() {
  if (!SDL_WasInit(SDL_INIT_EVENTS)) return;  // there is no window yet
  SDL_Event event;
  while (SDL_PollEvent(&event)) Handle(event);
  AdvanceSwipe();
}

void SystemEvents::Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION:
      return HandleMouse(event);
    case SDL_MOUSEWHEEL:
      return HandleWheel(event);
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION:
      return HandleFinger(event);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return HandleKey(event);
    case SDL_TEXTINPUT:
      return input_.Type(event.text.text);
    case SDL_WINDOWEVENT:
      return HandleWindow(event);
    case SDL_APP_WILLENTERBACKGROUND:
      LoseInput();
      return device_.SetPaused(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return device_.SetPaused(false);
    case SDL_QUIT:
    case SDL_APP_TERMINATING:
      return device_.Quit();
    default:
      return;
  }
}

void SystemEvents::HandleMouse(const SDL_Event& event) {
  if (event.button.which == SDL_TOUCH_MOUSEID) return;  // a finger, which is reported as one too
  if (event.type == SDL_MOUSEMOTION) {
    return Report(Did::Move, kMouse, MouseToScreen(event.motion.windowID, event.motion.x, event.motion.y));
  }
  if (event.button.button != SDL_BUTTON_LEFT) return;
  Report(event.type == SDL_MOUSEBUTTONDOWN ? Did::Press : Did::Lift, kMouse,
         MouseToScreen(event.button.windowID, event.button.x, event.button.y));
}

/// The wheel swipes with a finger of its own, so that it moves whatever a finger can. It goes diagonally, as lists may
/// be vertical or horizontal.
void SystemEvents::HandleWheel(const SDL_Event& event) {
  constexpr Vector2 kNotch(-0.4f, 0.2f);  // in heights of the screen; sideways it turns a page of the lobby
  const float notches = event.wheel.preciseX - event.wheel.preciseY;
  if (notches == 0 || Contains(fingers_, std::optional(kMouse))) return;
  if (!swipe_.hasBegun) {
    swipe_.position = MouseToScreen(event.wheel.windowID, event.wheel.mouseX, event.wheel.mouseY);
  }
  swipe_.remaining += kNotch * notches * static_cast<float>(GetWindowArea(FindWindow(event.wheel.windowID)).h);
}

void SystemEvents::AdvanceSwipe() {
  constexpr float kShareOfFrame = 0.4f;  // slows down towards the end, so that lists hardly coast
  if (swipe_.remaining == Vector2()) return;
  if (!std::exchange(swipe_.hasBegun, true)) return Report(Did::Press, kWheel, swipe_.position);
  const bool hasEnded = Length(swipe_.remaining) < 1;
  const Vector2 step = hasEnded ? swipe_.remaining : swipe_.remaining * kShareOfFrame;
  swipe_.position += step;
  swipe_.remaining -= step;
  Report(hasEnded ? Did::Lift : Did::Move, kWheel, swipe_.position);
  if (hasEnded) swipe_ = {};
}

void SystemEvents::HandleFinger(const SDL_Event& event) {
  const SDL_TouchFingerEvent& finger = event.tfinger;
  if (finger.touchId == SDL_MOUSE_TOUCHID) return;  // the mouse, which is reported as such too
  const SDL_TouchDeviceType type = SDL_GetTouchDeviceType(finger.touchId);
  if (type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE) return;  // a touchpad
  const Did did = event.type == SDL_FINGERDOWN ? Did::Press : event.type == SDL_FINGERUP ? Did::Lift : Did::Move;
  Report(did, {finger.touchId, finger.fingerId}, ToScreen(finger.windowID, {finger.x, finger.y}));
}

void SystemEvents::Report(Did did, Finger finger, Vector2 position) {
  auto place = std::ranges::find(fingers_, std::optional(finger));
  if (did == Did::Press) {
    if (place == fingers_.end()) place = std::ranges::find(fingers_, std::optional<Finger>());
    if (place == fingers_.end()) place = fingers_.insert(place, std::nullopt);
    *place = finger;
  }
  if (place == fingers_.end()) return;  // it was lost, or is a mouse that only moves
  const auto number = static_cast<int>(place - fingers_.begin());
  if (did == Did::Press) return input_.PressFinger(number, position);
  input_.MoveFinger(number, position);
  if (did == Did::Move) return;
  input_.LiftFinger(number);
  place->reset();
}

void SystemEvents::HandleKey(const SDL_Event& event) {
  const Key key = ToKey(event.key.keysym.sym);
  if (key == Key::None) return;
  if (event.type == SDL_KEYUP) return input_.ReleaseKey(key);
  input_.PressKey(key);
  if (key == Key::Backspace) input_.Type("\b");
  if (key == Key::Return || key == Key::KeypadEnter) input_.Type("\n");
}

void SystemEvents::HandleWindow(const SDL_Event& event) {
  switch (event.window.event) {
    case SDL_WINDOWEVENT_FOCUS_LOST:
      LoseInput();
      return device_.SetFocus(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return device_.SetFocus(true);
    case SDL_WINDOWEVENT_MINIMIZED:
      return device_.SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
      return device_.SetPaused(false);
    default:
      return;
  }
}

void SystemEvents::LoseInput() {
  fingers_.clear();
  swipe_ = {};
  input_.CancelAll();
}

}  // namespace velkor
