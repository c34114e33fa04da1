#pragma once

namespace velkor {

/// A texture to draw in that keeps its content from frame to frame. It is upside down, as windows are in memory:
/// software drawing then copies it in a fraction of the time.
class GlFrameCopy {
 public:
  /// Software drawing also needs the window's order of colours for that.
  explicit GlFrameCopy(bool isSoftware) : isSoftware_(isSoftware) {}
  ~GlFrameCopy();
  GlFrameCopy(const GlFrameCopy&) = delete;
  GlFrameCopy& operator=(const GlFrameCopy&) = delete;

  /// Answers whether it had another size before, and now has no content.
  bool Resize(int width, int height);
  /// What is drawn from now on is drawn here.
  void Bind();
  /// Copies all of it to the window, where it is drawn from now on. Bars above and below get the background's colour,
  /// with which the last view was cleared.
  void ShowAt(int x, int y);

 private:
  void Free();
  const bool isSoftware_;
  unsigned texture_ = 0, framebuffer_ = 0;
  int width_ = 0, height_ = 0;
};

}  // namespace velkor
