#include "engine/device/window_area.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/gl/gl_shaders.h"
#include "engine/draw/gl/gl_textures.h"
#include "engine/draw/graphics.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <cstring>

namespace velkor {
namespace {

[[noreturn]] void FailWithSdlError(const char* what) {
  throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

/// SDL's window and its OpenGL context.
class Window {
 public:
  explicit Window(const WindowOptions& options) {
    if (options.isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) FailWithSdlError("There is nothing to draw on");
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!options.isHidden && (driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
      Close();
      throw std::runtime_error("There is no display to open a window on. Set DISPLAY, or start with --headless.");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_SetHint(SDL_HINT_ORIENTATIONS,
                options.height > options.width ? "Portrait PortraitUpsideDown" : "LandscapeLeft LandscapeRight");
    unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.isResizable) flags |= SDL_WINDOW_RESIZABLE;
    if (options.isFullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                               options.height, flags);
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
      std::string error = SDL_GetError();
      Close();
      throw std::runtime_error(fmt::format("A window with OpenGL ES 3 can't be opened: {}", error));
    }
    SDL_GL_SetSwapInterval(options.isHidden ? 0 : 1);
  }
  ~Window() { Close(); }
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  SDL_Rect Area() const { return GetWindowArea(window_); }
  void Swap() { SDL_GL_SwapWindow(window_); }

 private:
  void Close() {
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
};

/// Choosing among textures costs software drawing more than the calls it saves.
int ChooseTexturesPerCall() {
  auto name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  bool isSoftware =
      name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe") || std::strstr(name, "SwiftShader"));
  return isSoftware ? 1 : DrawList::kMostTextures;
}

class GlWindow final : public Graphics {
 public:
  explicit GlWindow(const WindowOptions& options) : window_(options), texturesPerCall_(ChooseTexturesPerCall()) {
    glGenBuffers(2, buffers_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), place(offsetof(Vertex, color)));
    glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Vertex), place(offsetof(Vertex, slot)));
    for (int i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    glEnable(GL_BLEND);
  }

  Screen GetScreen() const override {
    const SDL_Rect area = window_.Area();
    return {area.w, area.h};
  }
  int TexturesPerCall() const override { return texturesPerCall_; }
  void Prepare(Texture& texture) override { textures_.Get(&texture); }
  void Present() override {
    shaders_.CompileNext();
    window_.Swap();
  }

  void Draw(const DrawList& list) override {
    textures_.Sweep();
    const SDL_Rect area = window_.Area();
    glViewport(area.x, area.y, area.w, area.h);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Vertices().Bytes()), list.Vertices().Data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Indices().Bytes()), list.Indices().Data(),
                 GL_STREAM_DRAW);
    for (size_t i = 0; i < list.Views().size(); ++i) {
      const DrawList::View& view = list.Views()[i];
      size_t end = i + 1 < list.Views().size() ? list.Views()[i + 1].firstCall : list.Calls().size();
      if (view.clear) {
        glClearColor(view.clear->r, view.clear->g, view.clear->b, view.clear->a);
        glClear(GL_COLOR_BUFFER_BIT);
      }
      program_ = nullptr;  // each view has a matrix of its own
      for (size_t call = view.firstCall; call < end; ++call) Draw(list, view, list.Calls()[call]);
    }
  }

  Image Capture() override {
    const SDL_Rect area = window_.Area();
    Image image(area.w, area.h);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(area.x, area.y, area.w, area.h, GL_RGBA, GL_UNSIGNED_BYTE, image.Bytes().data());
    size_t row = static_cast<size_t>(area.w) * 4;
    for (int y = 0; y < area.h / 2; ++y) {  // OpenGL's rows come from below
      std::swap_ranges(image.At(0, y), image.At(0, y) + row, image.At(0, area.h - 1 - y));
    }
    for (size_t alpha = 3; alpha < image.Bytes().size(); alpha += 4) image.Bytes()[alpha] = 255;
    return image;
  }

 private:
  void Draw(const DrawList& list, const DrawList::View& view, const DrawList::Call& call) {
    std::array<unsigned, DrawList::kMostTextures> ids;
    for (int i = 0; i < call.textureCount; ++i) ids[i] = textures_.Get(call.textures[i]);
    unsigned light = 0;
    if (call.shader == Shader::Sweep) {
      Texture* own = list.Effects()[call.effect].light.Get();
      light = own ? textures_.Get(own) : textures_.Light();
    }
    // Only now: handing over a texture binds it.
    for (int i = 0; i < call.textureCount; ++i) Bind(i, ids[i]);
    if (light) Bind(1, light);

    const GlProgram& program = shaders_.Get(call.shader, call.textureCount == 1);
    if (&program != program_) {
      program_ = &program;
      glUseProgram(program.id);
      glUniformMatrix4fv(program.worldToClip, 1, false, view.worldToClip.m.data());
    }
    if (call.effect >= 0) SetEffect(program, list.Effects()[call.effect]);
    glBlendFunc(call.blend == Blend::Multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDrawElements(GL_TRIANGLES, static_cast<int>(call.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.firstIndex * sizeof(uint32_t)));
  }

  static void Bind(int unit, unsigned id) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
  }

  static void SetEffect(const GlProgram& program, const Effect& effect) {
    glUniform1f(program.amount, effect.amount);
    glUniform1f(program.hue, effect.hue * kDegreesToRadians);
    glUniform4f(program.tint, effect.tint.r, effect.tint.g, effect.tint.b, effect.tint.a);
    glUniform4fv(program.lightU, 1, effect.lightU.data());
    glUniform4fv(program.lightV, 1, effect.lightV.data());
  }

  Window window_;
  int texturesPerCall_;
  GlShaders shaders_;
  GlTextures textures_;
  unsigned buffers_[2] = {};
  const GlProgram* program_ = nullptr;
};

}  // namespace

std::unique_ptr<Graphics> OpenWindow(const WindowOptions& options) { return std::make_unique<GlWindow>(options); }

}  // namespace velkor
