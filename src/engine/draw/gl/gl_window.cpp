/*
 * Opens a window with an OpenGL ES 3 context through SDL and draws lists of textured quads in it,
 * leaving out frames that would change nothing. `Draw` compares a list with what the window shows,
 * uploads it and cuts it into pieces; `Present` then swaps and records the list as the base of the
 * next comparison. At rest, changed parts go into a copy of the window's content, which is then
 * put into the window; at other paces everything is drawn directly. With software drawing in a
 * visible window, another thread first holds the context for an empty picture, and frames are
 * skipped until it is done.
 */
#include "engine/device/window_area.h"
#include "engine/device/window_shape.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/gl/gl_frame_copy.h"
#include "engine/draw/gl/gl_shaders.h"
#include "engine/draw/gl/gl_textures.h"
#include "engine/draw/gl/shown_list.h"
#include "engine/draw/graphics.h"

#include <EGL/egl.h>
#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <atomic>
#include <cstring>
#include <future>
#include <thread>

namespace velkor {
namespace {

[[noreturn]] void FailWithSdlError(const char* what) {
  throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

/// Has the graphics driver in memory before SDL asks for it. Loading it takes longer than opening a window.
class DriverLoader {
 public:
  DriverLoader() {
    SDL_InitSubSystem(0);  // loads libraries, too, which would have to wait
    loading_ = std::thread([this] {
      display_ = eglGetDisplay(EGL_DEFAULT_DISPLAY);
      eglInitialize(display_, nullptr, nullptr);
    });
  }
  // The thread writes `display_`, so it has to end before that is read here. Destroying a thread
  // that hasn't been joined would end the program.
  ~DriverLoader() {
    loading_.join();
    eglTerminate(display_);
  }
  // The thread holds `this`, so the object has to stay where it is.
  DriverLoader(const DriverLoader&) = delete;
  DriverLoader& operator=(const DriverLoader&) = delete;

 private:
  EGLDisplay display_ = EGL_NO_DISPLAY;
  std::thread loading_;
};

/// SDL's window and its OpenGL context.
class Window {
 public:
  explicit Window(const WindowOptions& options) {
    // Lives until the constructor ends, also when it throws, so the driver stays loaded while SDL
    // creates the context.
    std::optional<DriverLoader> loader;
    if (!options.isHidden) loader.emplace();
    if (options.isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) FailWithSdlError("There is nothing to draw on");
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // Without a display SDL can fall back to a driver that shows nothing. That is an error here,
    // unless a hint asked for a certain driver.
    if (!options.isHidden && (driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
      Close();
      throw std::runtime_error("There is no display to open a window on. Set DISPLAY, or start with --headless.");
    }
    // SDL picks the window's pixel format by these attributes, so they have to be set before the
    // window is created.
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
    // Without a window the context stays null too, so one test finds both failures.
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
      // Copied before `Close`, whose calls to SDL may replace the message.
      std::string error = SDL_GetError();
      Close();
      throw std::runtime_error(fmt::format("A window with OpenGL ES 3 can't be opened: {}", error));
    }
    if (!options.isHidden && !options.isFullScreen) FitWindow(window_, options.width, options.height);
    // Has to agree with the initial `waitsForScreen_`, since `Swap` sets the interval only when
    // its argument differs from that.
    SDL_GL_SetSwapInterval(0);
    // SDL keeps `this` until `Close` removes the watch. It is the last step, so a constructor that
    // fails leaves no watch behind.
    SDL_AddEventWatch(&NoteEvent, this);
  }
  ~Window() { Close(); }
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  void SetTitle(const std::string& title) { SDL_SetWindowTitle(window_, title.c_str()); }
  /// Lets another thread draw.
  void Release() { SDL_GL_MakeCurrent(window_, nullptr); }
  // A context can be current on one thread at a time: the other one has to call `Release` first.
  void Take() { SDL_GL_MakeCurrent(window_, context_); }
  /// `Device::TurnScreen` can't while another thread draws.
  void Turn() { TurnWindow(window_, !IsLandscapeOnly()); }

  SDL_Rect Area() const { return GetWindowArea(window_); }
  void Swap(bool waitsForScreen) {
    if (std::exchange(waitsForScreen_, waitsForScreen) != waitsForScreen) SDL_GL_SetSwapInterval(waitsForScreen);
    // Cleared before the swap, so that an event that comes during it still counts for the next
    // frame.
    hasEvent_ = false;
    SDL_GL_SwapWindow(window_);
  }
  /// Since the last swap: it may have been covered, resized or shown again.
  bool HasEvent() const { return hasEvent_; }

 private:
  // SDL ignores what a watch returns.
  static int NoteEvent(void* self, SDL_Event* event) {
    if (event->type == SDL_WINDOWEVENT) static_cast<Window*>(self)->hasEvent_ = true;
    return 0;
  }
  // The constructor calls it as well before it throws, because the destructor doesn't run then. So
  // the window and the context may be null here.
  void Close() {
    SDL_DelEventWatch(&NoteEvent, this);
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
  bool waitsForScreen_ = false;
  std::atomic<bool> hasEvent_ = true;  // SDL may report from any thread
};

/// What the driver says of itself.
const char* DriverText(GLenum what) {
  // The result is null when no context is current or the call fails, which neither `strstr` nor
  // `fmt` can take.
  auto text = reinterpret_cast<const char*>(glGetString(what));
  return text ? text : "";
}

bool IsSoftware() {
  const char* name = DriverText(GL_RENDERER);
  return std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe") || std::strstr(name, "SwiftShader");
}

class GlWindow final : public Graphics {
 public:
  // The context has to be current for `IsSoftware`; `window_` comes first among the members and
  // sees to that.
  explicit GlWindow(const WindowOptions& options) : window_(options), isSoftware_(IsSoftware()) {
    glGenBuffers(2, buffers_);
    // Both buffers stay bound: `Upload` fills whatever is bound to these two targets, and
    // `glDrawElements` reads its indices there.
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    // While a buffer is bound, OpenGL takes the pointer for an offset in bytes from its beginning.
    auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, uv)));
    // Normalised: a byte of 255 reaches the shader as 1.0.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), place(offsetof(Vertex, color)));
    glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Vertex), place(offsetof(Vertex, slot)));
    for (int i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    glEnable(GL_BLEND);
    if (!isSoftware_ || options.isHidden) return;
    window_.Release();
    firstPicture_ = std::async(std::launch::async, [this, height = GetScreen().height] {
      window_.Take();
      ShowEmptyPicture(height);
      window_.Release();
      // SDL didn't start this thread, so what SDL stored for it has to be freed by hand.
      SDL_TLSCleanup();
    });
  }
  // The members delete their OpenGL objects after this, which needs the context on this thread. An
  // invalid future means that it is here already.
  ~GlWindow() override {
    if (!firstPicture_.valid()) return;
    firstPicture_.wait();
    window_.Take();
  }

  Screen GetScreen() const override {
    const SDL_Rect area = window_.Area();
    return {area.w, area.h};
  }
  /// Choosing among textures costs software drawing more than the calls it saves.
  int TexturesPerCall() const override { return isSoftware_ ? 1 : DrawList::kMostTextures; }
  std::string DriverName() const override { return driverName_; }
  // While the other thread has the context, the answer is false, as for a texture that has rows
  // left, so the caller tries again.
  bool Prepare(Texture& texture) override { return IsReady() && textures_.Prepare(texture); }
  void SetPace(Pace pace) override { pace_ = pace; }
  void SetTitle(const std::string& title) override { window_.SetTitle(title); }

  void Draw(const DrawList& list) override {
    // Only the address is kept: the list has to exist unchanged until `Present` or `Capture` is
    // through.
    list_ = &list;
    // Reset before the early returns, so that `Present` doesn't swap when nothing was drawn.
    isDrawn_ = false;
    if (!IsReady()) return;
    const WindowCells changes = FindChanges(list);
    isDrawn_ = !changes.IsEmpty();
    if (!isDrawn_) return;
    // `DrawChanges` looks at the first view, so a list without views can't go there.
    if (pace_ == Pace::Rest && !list.Views().empty()) {
      DrawChanges(list, changes);
    } else {
      DrawAll(list);
    }
  }

  void Present() override {
    if (!IsReady()) return;
    // Comes before the test, so that frames without changes are used for it too.
    shaders_.CompileNext();
    if (!isDrawn_) return;
    // Only a list that reaches the window becomes the base of the next comparison. One that was
    // skipped is compared again as a whole.
    shown_.Accept(*list_);
    shownTextures_ = textures_.Changes();
    shownAt_ = Clock::now();
    window_.Swap(pace_ != Pace::Start);
  }

  Image Capture() override {
    WaitForFirstPicture();
    // If the last `Draw` left the list out, it is drawn now, and `isDrawn_` makes the next
    // `Present` swap it. There must have been a `Draw` before, whose list still exists.
    if (!std::exchange(isDrawn_, true)) DrawAll(*list_);
    const SDL_Rect area = window_.Area();
    Image image(area.w, area.h);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(area.x, area.y, area.w, area.h, GL_RGBA, GL_UNSIGNED_BYTE, image.Bytes().data());
    size_t row = static_cast<size_t>(area.w) * 4;
    // With 5 rows, 0 and 4 change places, then 1 and 3; row 2 stays.
    for (int y = 0; y < area.h / 2; ++y) {  // OpenGL's rows come from below
      std::swap_ranges(image.At(0, y), image.At(0, y) + row, image.At(0, area.h - 1 - y));
    }
    for (size_t alpha = 3; alpha < image.Bytes().size(); alpha += 4) image.Bytes()[alpha] = 255;
    return image;
  }

 private:
  using Clock = std::chrono::steady_clock;
  /// Triangles of a call that are drawn together.
  struct Piece {
    // An index into the list's calls. Pieces are sorted by it, which `DrawViews` relies on.
    size_t call;
    uint32_t first, count;  // of its indices
    // All corners are opaque white and the texture isn't coverage, so a simpler choice of shader
    // is possible.
    bool isWhite;
    Vector2 low, high;  // in clip space
  };

  /// Software drawing takes 100 ms for the first picture, whatever it shows: it compiles code, and the system finds
  /// memory for the pixels.
  void ShowEmptyPicture(int height) {
    Image column(1, height);  // one thread gets the memory sooner than all that draw
    glReadPixels(0, 0, 1, height, GL_RGBA, GL_UNSIGNED_BYTE, column.Bytes().data());
    DrawList list(1);
    list.BeginView({}, Color(0, 0, 0));
    // Two quads of four corners. Their colours differ in `isWhite`, so `AddPieces` makes two
    // pieces of them. The corners of each coincide, so no pixel is covered.
    Vertex* corner = list.AddQuads({}, 2);
    for (uint32_t color : {0u, ~0u}) {  // each has a shader
      for (int i = 0; i < 4; ++i) (corner++)->Set({}, {}, color);
    }
    Upload(list);
    DrawViews(list);
    window_.Swap(false);
  }
  // Asks without waiting. The first call after the other thread is done also moves the context to
  // this one.
  bool IsReady() {
    if (!firstPicture_.valid()) return true;
    if (firstPicture_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    WaitForFirstPicture();
    return true;
  }
  void WaitForFirstPicture() {
    if (!firstPicture_.valid()) return;
    // Makes the future invalid, so the rest happens once. An exception from the other thread comes
    // out here.
    firstPicture_.get();
    window_.Take();
    window_.Turn();
  }

  /// What has to be drawn now: nothing when the window shows the same already, or when it may wait.
  WindowCells FindChanges(const DrawList& list) {
    using namespace std::chrono_literals;
    const auto now = Clock::now();
    if (pace_ == Pace::Start && now - shownAt_ < 30ms) return {};  // leaves the processor to the start
    // Hands over changed pixels now, so that `Changes` below counts them in this frame.
    for (const DrawList::Call& call : list.Calls()) {
      for (int i = 0; i < call.textureCount; ++i) textures_.Get(call.textures[i]);
    }
    ShownList::Difference difference = shown_.Compare(list, pace_ != Pace::Rest);
    // A single fast frame doesn't count: `fastAt_` is set from the second in a row. For 500 ms
    // after that, no frame is held back.
    if (std::exchange(wasFast_, difference.isFast) && difference.isFast) fastAt_ = now;
    const bool isOutdated = window_.HasEvent() || textures_.Changes() != shownTextures_;
    if (isOutdated) difference.cells.AddAll();
    if (pace_ == Pace::Rest) {
      // At 60 frames a second, changes that are only slow are drawn in every fourth frame, since
      // 50 ms is too soon and 67 ms isn't. Others that aren't fast come in every second one: 17 ms
      // is below 25, 33 isn't.
      const bool isFast = difference.isFast || now - fastAt_ <= 500ms, isSlowDue = now - slowShownAt_ >= 58ms;
      // Nothing is lost by skipping: the shown list, the event flag and `shownTextures_` stay as
      // they are until `Present`, so the next frame finds the same changes.
      if (!isFast && (now - shownAt_ < 25ms || (difference.isSlow && !isSlowDue))) return {};
      // Small changes can wait only if the copy still holds their earlier state, hence `isKept_`.
      if (!isSlowDue && isKept_ && !isOutdated) return shown_.PostponeSmallChanges();
    }
    if (!difference.cells.IsEmpty()) slowShownAt_ = now;
    return difference.cells;
  }

  void DrawAll(const DrawList& list) {
    const SDL_Rect area = window_.Area();
    glViewport(area.x, area.y, area.w, area.h);
    Upload(list);
    DrawViews(list);
    // The picture went past the copy, so the next `DrawChanges` has to fill all of it.
    isKept_ = false;
  }

  /// Draws the changed parts into a copy of the window's content, since the system doesn't keep that.
  void DrawChanges(const DrawList& list, WindowCells changes) {
    const SDL_Rect area = window_.Area();
    // `Resize` stands first because it has to run in any case. Without a clear in the first view,
    // old pixels would show through, so single parts can't be replaced.
    if (copy_.Resize(area.w, area.h) || !isKept_ || !list.Views().front().clear) changes.AddAll();
    Upload(list);
    copy_.Bind();
    glViewport(0, 0, area.w, area.h);
    glEnable(GL_SCISSOR_TEST);
    for (const WindowCells::Area& part : changes.Areas()) {
      // Rounds outwards to whole pixels. Were there 10 columns on 25 pixels, the second would
      // reach from 2.5 to 5: left is 25 / 10 = 2, right is 49 / 10 + 1 = 5. The first column ends
      // at 24 / 10 + 1 = 3, so both draw pixel 2.
      const int left = part.left * area.w / WindowCells::kColumns, bottom = part.bottom * area.h / WindowCells::kRows;
      const int right = (part.right * area.w - 1) / WindowCells::kColumns + 1;
      const int top = (part.top * area.h - 1) / WindowCells::kRows + 1;
      // The copy is upside down: at a height of 100, rows 10 to 30 from below are at 70 to 90
      // there.
      glScissor(left, area.h - top, right - left, top - bottom);
      // The scissor limits `glClear` too, so the views' clears leave the other parts alone.
      DrawViews(list, &part);
    }
    glDisable(GL_SCISSOR_TEST);
    copy_.ShowAt(area.x, area.y);
    isKept_ = list.Views().front().clear.has_value();
  }

  void Upload(const DrawList& list) {
    textures_.Sweep();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Vertices().Bytes()), list.Vertices().Data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Indices().Bytes()), list.Indices().Data(),
                 GL_STREAM_DRAW);
    // Pieces refer to calls and indices by number, so they fit only the list uploaded last.
    pieces_.clear();
    for (size_t i = 0, view = 0; i < list.Calls().size(); ++i) {
      while (view + 1 < list.Views().size() && list.Views()[view + 1].firstCall <= i) ++view;
      AddPieces(list, i, list.Views()[view].worldToClip);
    }
  }

  /// Software drawing is several times faster with upright rectangles, which it finds only among so few triangles.
  void AddPieces(const DrawList& list, size_t number, const Matrix& worldToClip) {
    constexpr uint32_t kMostIndices = 16 * 6;
    const DrawList::Call& call = list.Calls()[number];
    // Six indices are one quad; `indexCount` has to be a multiple of that.
    for (uint32_t first = call.firstIndex; first < call.firstIndex + call.indexCount; first += 6) {
      bool isWhite = !call.textures[0] || !call.textures[0]->IsCoverage();  // letters have their own kind of texture
      // Reversed and outside the visible -1 to 1, so a quad beyond the edge stays out: with all
      // corners at x = 5, low.x remains 2.
      Vector2 low(2, 2), high(-2, -2);
      for (uint32_t index = first; index < first + 6; ++index) {
        const Vertex& vertex = list.Vertices()[list.Indices()[index]];
        const Vector3 place = worldToClip.Project(vertex.position);
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
        isWhite &= vertex.color == ~0u;
      }
      // The first test also keeps `back` from being called while there are no pieces. Without
      // software drawing, a call remains one piece, white only if all its quads are.
      const bool isNew = first == call.firstIndex ||
                         (isSoftware_ && (pieces_.back().isWhite != isWhite || pieces_.back().count == kMostIndices));
      if (isNew) pieces_.push_back({number, first, 0, isWhite, low, high});
      Piece& piece = pieces_.back();
      piece.count += 6;
      piece.isWhite &= isWhite;
      piece.low = {std::min(low.x, piece.low.x), std::min(low.y, piece.low.y)};
      piece.high = {std::max(high.x, piece.high.x), std::max(high.y, piece.high.y)};
    }
  }

  /// As the copy is. The smallest step higher, so that an edge through the middle of pixels takes the same ones.
  Matrix UpsideDown() const {
    // A pixel is 2 / height in clip space, so this is 1/256 of one.
    const float step = 2.0f / 256 / static_cast<float>(window_.Area().h);
    return {{1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, step, 0, 1}};
  }

  /// Without `part` into the window, otherwise that part into the copy.
  void DrawViews(const DrawList& list, const WindowCells::Area* part = nullptr) {
    const SDL_Rect area = window_.Area();
    // Parts share the pixels between them.
    const Vector2 pixel(2.0f / static_cast<float>(area.w), 2.0f / static_cast<float>(area.h));
    // Runs on through all views without starting again, since both pieces and views are in the
    // order of calls.
    auto piece = pieces_.begin();
    for (size_t i = 0; i < list.Views().size(); ++i) {
      const DrawList::View& view = list.Views()[i];
      size_t end = i + 1 < list.Views().size() ? list.Views()[i + 1].firstCall : list.Calls().size();
      if (view.clear) {
        glClearColor(view.clear->r, view.clear->g, view.clear->b, view.clear->a);
        glClear(GL_COLOR_BUFFER_BIT);
      }
      const Matrix toClip = part ? UpsideDown() * view.worldToClip : view.worldToClip;
      program_ = nullptr;  // each view has a matrix of its own
      for (; piece != pieces_.end() && piece->call < end; ++piece) {
        // Bounds and cells are both upright, so the flipped matrix plays no part here. The extra
        // pixel is for the rounding of the scissor, which reaches beyond the cells.
        const auto touched = WindowCells::Touched(piece->low - pixel, piece->high + pixel);
        if (!part || touched.Overlaps(*part)) Draw(list, toClip, *piece);
      }
    }
  }

  void Draw(const DrawList& list, const Matrix& toClip, const Piece& piece) {
    const DrawList::Call& call = list.Calls()[piece.call];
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

    const GlProgram& program = shaders_.Get(call.shader, call.textureCount == 1, piece.isWhite);
    // Uniforms belong to a program, so the matrix is set whenever another one is chosen.
    if (&program != program_) {
      program_ = &program;
      glUseProgram(program.id);
      glUniformMatrix4fv(program.worldToClip, 1, false, toClip.m.data());
    }
    // Set for each piece, as calls with the same program may have different effects. A negative
    // number means none.
    if (call.effect >= 0) SetEffect(program, list.Effects()[call.effect]);
    // Colours are expected to be multiplied by their alpha. With Multiply, an opaque 0.5 over 0.8
    // gives 0.4, and a source of zeros leaves 0.8.
    glBlendFunc(call.blend == Blend::Multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDrawElements(GL_TRIANGLES, static_cast<int>(piece.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(piece.first * sizeof(uint32_t)));
  }

  static void Bind(int unit, unsigned id) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
  }

  // `glUniform` acts on the program in use, so `glUseProgram` has to come first.
  static void SetEffect(const GlProgram& program, const Effect& effect) {
    glUniform1f(program.amount, effect.amount);
    glUniform1f(program.hue, effect.hue * kDegreesToRadians);
    glUniform4f(program.tint, effect.tint.r, effect.tint.g, effect.tint.b, effect.tint.a);
    glUniform4fv(program.lightU, 1, effect.lightU.data());
    glUniform4fv(program.lightV, 1, effect.lightV.data());
  }

  // The first member, so the context exists before the members that need it and outlives them.
  Window window_;
  const bool isSoftware_;
  const std::string driverName_ = fmt::format("{}, {}", DriverText(GL_RENDERER), DriverText(GL_VERSION));
  GlShaders shaders_;
  GlTextures textures_{isSoftware_};
  Pace pace_ = Pace::Full;
  const DrawList* list_ = nullptr;  // drawn last, or not worth it
  // The list's picture is waiting for the swap.
  bool isDrawn_ = false;
  ShownList shown_;
  GlFrameCopy copy_{isSoftware_};
  std::vector<Piece> pieces_;
  bool isKept_ = false;  // the copy has what the window shows
  // What `Changes` returned at the last swap; a different number makes the whole window outdated.
  uint64_t shownTextures_ = 0;
  bool wasFast_ = false;
  Clock::time_point shownAt_, slowShownAt_;  // slow: with all that had changed, however little
  Clock::time_point fastAt_;                 // something moved so fast that every frame counts, for two frames
  unsigned buffers_[2] = {};
  // Holds for one view within `DrawViews`, and saves choosing the same program again.
  const GlProgram* program_ = nullptr;
  std::future<void> firstPicture_;  // while another thread draws it
};

}  // namespace

std::unique_ptr<Graphics> OpenWindow(const WindowOptions& options) { return std::make_unique<GlWindow>(options); }

}  // namespace velkor
