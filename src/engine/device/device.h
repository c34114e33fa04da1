#pragma once

#include "base/async/signal.h"
#include "engine/device/device_info.h"
#include "engine/forward.h"

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor {

/// The phone or computer that the program runs on. Its time and time zone: see `DeviceClock` and `DateTime::ToLocal`.
/// Tests derive from it, so that nothing buzzes or opens.
class Device {
 public:
  /// The folder is the player's, see `DataFolder`.
  Device(FrameLoop& frames, std::filesystem::path folder) : frames_(frames), folder_(std::move(folder)) {}
  virtual ~Device() = default;

  const DeviceInfo& Info() const { return info_; }
  /// For what the program keeps from one start to the next.
  const std::filesystem::path& Folder() const { return folder_; }
  /// Generated randomly at the first start, then always the same: 32 hexadecimal digits.
  const std::string& Id();
  /// Pixels of the screen; 0 when it doesn't tell.
  float DotsPerInch() const;

  /// Whether there is any way out. Nobody is asked, so it answers at once, and a server may still be out of reach.
  bool IsOnline();
  /// Overrules the device: for tests, and for a server on the device itself. Nothing asks the device again.
  void SetOnline(std::optional<bool> isOnline) { onlineByOrder_ = isOnline; }

  /// Opens a page in the browser. Only web, mail and store schemes: addresses come from documents. False when nothing
  /// opens.
  bool OpenAddress(const std::string& address);
  /// The device has no program for that address, so the player has seen nothing happen.
  ReadOnlySignal<std::string>& AddressNotOpened() { return addressNotOpened_; }
  /// A single short one; only phones can.
  virtual void Vibrate();
  /// For the player to paste elsewhere.
  virtual void CopyText(const std::string& text);
  /// Keeps the screen on, or leaves it to the device's own setting.
  virtual void KeepAwake(bool isAwake);
  /// To the way in which the player holds the device, or both ways of that orientation as the hands turn. Computers
  /// give the window the other shape.
  virtual void TurnScreen(bool isPortrait, bool followsHands);
  /// Ends the program after this frame.
  void Quit();

  /// The program is in the background: a phone suspends it soon after.
  ReadOnlySignal<>& Paused() { return paused_; }
  ReadOnlySignal<>& Resumed() { return resumed_; }
  /// Whether keys go to the program now.
  ReadOnlySignal<bool>& FocusChanged() { return focusChanged_; }
  ReadOnlySignal<>& Quitting() { return quitting_; }
  // After all listeners of `Resumed` and of `Quitting`.
  ReadOnlySignal<>& AfterResumed() { return afterResumed_; }
  ReadOnlySignal<>& AfterQuitting() { return afterQuitting_; }
  bool IsPaused() const { return isPaused_; }
  bool HasFocus() const { return hasFocus_; }

  // For the code that receives system events, or a test in its place.
  void SetPaused(bool isPaused);
  void SetFocus(bool hasFocus);

 protected:
  virtual bool OpenInBrowser(const std::string& address);

 private:
  FrameLoop& frames_;
  std::filesystem::path folder_;
  DeviceInfo info_ = DeviceInfo::Read();
  std::string id_;
  std::optional<bool> onlineByOrder_;
  bool isOnline_ = false;
  std::chrono::steady_clock::time_point onlineAsked_;
  bool isPaused_ = false, hasFocus_ = true, isQuitting_ = false;
  Signal<> paused_, resumed_, afterResumed_, quitting_, afterQuitting_;
  Signal<bool> focusChanged_;
  Signal<std::string> addressNotOpened_;
};

}  // namespace velkor
