/*
 * Answers questions about the device and passes on what happens to it, largely through SDL. The
 * setters for pause and focus compare with the state kept in the object, so listeners hear of
 * changes and not of repeats; the state is stored before the signals go out. Quitting and resuming
 * have two rounds of signals, the second for code that needs the first one finished. The
 * identifier and the network state are looked up when asked for and then kept, the latter for a
 * second.
 */
#include "engine/device/device.h"

#include "base/files.h"
#include "base/log/log.h"
#include "base/secure_random.h"
#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "engine/device/window_shape.h"
#include "engine/scene/frame_loop.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

namespace velkor {
namespace {

Logger& Log() { return Logger::Get("ENGINE"); }

/// Whether a network other than the device's own is there.
bool HasNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return true;  // better a failed request than a player who is kept out
  bool found = false;
  for (const ifaddrs* one = all; one && !found; one = one->ifa_next) {
    // IFF_UP alone only says that the interface is switched on; IFF_RUNNING asks for a working
    // link too.
    const bool isUp = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    // An interface can be listed without an address, hence the test before its family is read.
    found = isUp && one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
  }
  freeifaddrs(all);
  return found;
}

/// Web, mail and store addresses only: others could start any program.
bool IsSafeAddress(std::string_view address) {
  // Without the cast, bytes from 128 on would be negative where char is signed, and letters
  // outside ASCII would count as control characters.
  if (std::ranges::any_of(address, [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == 127; }))
    return false;
  constexpr std::string_view kSchemes[] = {"https://", "http://", "mailto:", "market://", "itms-apps://"};
  return std::ranges::any_of(kSchemes, [address](std::string_view scheme) {
    return address.size() > scheme.size() && EqualIgnoringCase(address.substr(0, scheme.size()), scheme);
  });
}

/// SDL starts this program on a desktop, and doesn't notice that it is missing.
bool HasDesktopOpener() {
  const char* path = std::getenv("PATH");
  return std::ranges::any_of(Split(path ? path : "", ':'), [](std::string_view folder) {
    std::error_code unreadable;
    // With the error code, a folder that can't be looked into counts as one without the program
    // instead of throwing.
    return std::filesystem::exists(std::filesystem::path(folder) / "xdg-open", unreadable);
  });
}

}  // namespace

const std::string& Device::Id() {
  if (!id_.empty()) return id_;
  const std::filesystem::path file = folder_ / "device-id";
  try {
    id_ = ReadFile(file).value_or("");
  } catch (const std::exception& error) {
    Log().Error(error, "The device's identifier can't be read, and another takes its place:");
  }
  // A missing, unreadable or cut-off file fails this test, and so does one with a line break at
  // its end, which has 33 characters.
  if (id_.size() == 32) return id_;
  id_.clear();
  // Four times eight digits. The padding turns 2a into 0000002a; without it the text could be too
  // short for the test above at the next start.
  for (int i = 0; i < 4; ++i) id_ += fmt::format("{:08x}", SecureRandomBits());
  try {
    WriteFile(file, id_);
  } catch (const std::exception& error) {
    Log().Error(error, "The device's identifier can't be kept:");
  }
  return id_;
}

float Device::DotsPerInch() const {
  float dots = 0;
  return SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 ? dots : 0;
}

bool Device::IsOnline() {
  if (onlineByOrder_) return *onlineByOrder_;
  const auto now = std::chrono::steady_clock::now();
  if (now - onlineAsked_ > std::chrono::seconds(1)) {
    onlineAsked_ = now;
    isOnline_ = HasNetwork();
  }
  return isOnline_;
}

bool Device::OpenAddress(const std::string& address) {
  if (!IsSafeAddress(address)) {
    Log().Error("\"{}\" isn't opened: it is no web, mail or store address", address);
    return false;
  }
  const bool isOpened = OpenInBrowser(address);
  // An address refused above doesn't get here, so listeners hear only of those that were tried.
  if (!isOpened) addressNotOpened_.Dispatch(address);
  return isOpened;
}

bool Device::OpenInBrowser(const std::string& address) {
  const bool canOpen = info_.IsPhoneOrTablet() || HasDesktopOpener();
  if (canOpen && SDL_OpenURL(address.c_str()) == 0) return true;
  Log().Error("\"{}\" can't be opened: {}", address, canOpen ? SDL_GetError() : "xdg-open isn't installed");
  return false;
}

void Device::Vibrate() {
  if (!info_.IsPhoneOrTablet()) return;  // elsewhere it would be somebody's gamepad
  // Opened at the first call and kept; after a failure it stays null for the rest of the run.
  static SDL_Haptic* const motor = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 ? SDL_HapticOpen(0) : nullptr;
  if (motor && SDL_HapticRumbleInit(motor) == 0) SDL_HapticRumblePlay(motor, 1, 400);
}

void Device::CopyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void Device::KeepAwake(bool isAwake) {
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, isAwake ? "0" : "1");  // for a window that opens later
  isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Device::TurnScreen(bool isPortrait, bool followsHands) {
  const SDL_DisplayOrientation held = SDL_GetDisplayOrientation(0);
  const char* ways = isPortrait ? "Portrait PortraitUpsideDown" : "LandscapeLeft LandscapeRight";
  if (!followsHands && isPortrait) {
    // An unknown orientation takes the unflipped way, here and below.
    ways = held == SDL_ORIENTATION_PORTRAIT_FLIPPED ? "PortraitUpsideDown" : "Portrait";
  } else if (!followsHands) {
    ways = held == SDL_ORIENTATION_LANDSCAPE_FLIPPED ? "LandscapeRight" : "LandscapeLeft";
  }
  // Set before the return below, because a window that opens later needs it, and `IsLandscapeOnly`
  // reads it.
  SDL_SetHint(SDL_HINT_ORIENTATIONS, ways);
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  // A run without a display has a hidden window for its screenshots, which keeps the size of its screen.
  if (!window || std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") return;
  if (info_.IsPhoneOrTablet()) {  // which look at the hint when this changes
    // SDL ignores a call that changes nothing, so both values are set to be sure of one change.
    SDL_SetWindowResizable(window, SDL_FALSE);
    SDL_SetWindowResizable(window, SDL_TRUE);
    return;
  }
  TurnWindow(window, isPortrait);
}

void Device::Quit() {
  // A listener that calls `Quit` again returns here instead of starting another round.
  if (std::exchange(isQuitting_, true)) return;
  quitting_.Dispatch();
  afterQuitting_.Dispatch();
  frames_.Quit();
}

void Device::SetPaused(bool isPaused) {
  if (std::exchange(isPaused_, isPaused) == isPaused) return;
  if (isPaused) return paused_.Dispatch();
  resumed_.Dispatch();
  afterResumed_.Dispatch();
}

void Device::SetFocus(bool hasFocus) {
  if (std::exchange(hasFocus_, hasFocus) != hasFocus) focusChanged_.Dispatch(hasFocus);
}

}  // namespace velkor
