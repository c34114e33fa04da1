#pragma once

#include "engine/draw/screen.h"
#include "engine/forward.h"

#include <cstdint>
#include <memory>
#include <string>

namespace velkor {

class Image;
class Texture;

/// How soon a window shows what has changed.
enum class Pace : uint8_t {
  Start,  // frames come faster than a screen shows them, and don't wait for it
  Full,   // with every frame
  Rest,   // the player only watches: slow movements are drawn 30 times a second
};

/// What frames are drawn with: a window with OpenGL ES, or nothing at all.
class Graphics {
 public:
  virtual ~Graphics() = default;

  /// The present size of what is drawn on.
  virtual Screen GetScreen() const = 0;
  /// How many textures one call may use.
  virtual int TexturesPerCall() const = 0;
  /// The graphics card and its driver, in their own words; empty without a window.
  virtual std::string DriverName() const { return {}; }
  /// Draws the list, which must stay until it is presented or captured. Nothing happens when the window shows the same
  /// already, or when the pace lets it wait.
  virtual void Draw(const DrawList& list) = 0;
  virtual void SetPace(Pace pace) = 0;
  /// Hands a decoded texture over before it is needed, so that its first frame isn't late. False when a window that has
  /// just opened can't take it yet.
  virtual bool Prepare(Texture& texture) = 0;
  virtual void SetTitle(const std::string& /*title*/) {}
  /// How the last list looks.
  virtual Image Capture() = 0;
  /// Shows what was drawn, and waits for the screen where that is wanted.
  virtual void Present() = 0;
};

struct WindowOptions {
  std::string title{};
  int width = 1280, height = 720;  // in the desktop's points
  bool isResizable = true;
  bool isFullScreen = false;
  /// Draws without a display.
  bool isHidden = false;
};

/// Throws `std::runtime_error` where there is no display or no OpenGL ES 3.
std::unique_ptr<Graphics> OpenWindow(const WindowOptions& options);

/// Draws nothing, on a screen of the given size.
std::unique_ptr<Graphics> MakeNullGraphics(Screen screen = {});

}  // namespace velkor
