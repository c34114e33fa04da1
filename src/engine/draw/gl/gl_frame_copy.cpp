#include "engine/draw/gl/gl_frame_copy.h"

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
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  return true;
}

void GlFrameCopy::Bind() { glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_); }

void GlFrameCopy::ShowAt(int x, int y) {
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width_, height_, x, y, x + width_, y + height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

}  // namespace velkor
