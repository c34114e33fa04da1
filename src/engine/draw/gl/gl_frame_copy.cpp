/*
 * Owns a texture and the framebuffer that draws into it, both made anew by `Resize`, and copies
 * the content to the window.
 */
#include "engine/draw/gl/gl_frame_copy.h"

#include "engine/draw/gl/gl_textures.h"

#include <GLES3/gl3.h>

namespace velkor {

GlFrameCopy::~GlFrameCopy() { Free(); }

void GlFrameCopy::Free() {
  if (framebuffer_ == 0) return;
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteTextures(1, &texture_);
}

bool GlFrameCopy::Resize(int width, int height) {
  if (width == width_ && height == height_) return false;
  Free();
  width_ = width;
  height_ = height;
  glGenTextures(1, &texture_);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, texture_);
  const int format = isSoftware_ ? kBgra : GL_RGBA;
  glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, format, GL_UNSIGNED_BYTE, nullptr);
  // There is just one level; without this limit the texture would count as incomplete for want of
  // smaller ones.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  return true;
}

void GlFrameCopy::Bind() { glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_); }

void GlFrameCopy::ShowAt(int x, int y) {
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  if (y > 0) glClear(GL_COLOR_BUFFER_BIT);
  // Top and bottom of the target are swapped, which turns the content upright: with a height of
  // 600 and y = 20, its first row lands just below 620.
  glBlitFramebuffer(0, 0, width_, height_, x, y + height_, x + width_, y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

}  // namespace velkor
