/*
 * Counts what the scene holds at one moment and shows it together with the memory of the process.
 * One task refreshes the label every half second. Another runs at creation and on each click of
 * the button: it logs the counts, waits, frees unused assets and logs again, so the two sets of
 * lines can be compared. Assets that no component in the scene refers to don't appear in the
 * counts.
 */
#include "devtools/overlays/detect_leaks.h"

#include "base/log/static_logger.h"
#include "devtools/gui/debug_form.h"
#include "engine/audio/audio_source.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"

#include <unistd.h>

#include <fstream>
#include <set>

namespace velkor::devtools {
namespace {

// The sets hold addresses, so ten sprites with one texture count as one. Meshes, in contrast, are
// counted per renderer.
struct Counts {
  explicit Counts(const Scene& scene) {
    for (const GameObject* root : scene.Roots()) Add(*root);
    // Renderers without a material and sources without a clip have inserted null, which isn't an
    // asset.
    for (auto* assets : {&textures, &clips, &materials}) assets->erase(nullptr);
  }

  void Add(const GameObject& object) {
    ++objects;
    for (const auto& component : object.Components()) {
      ++components;
      // These checks don't exclude each other: a sprite renderer adds both its material and its
      // texture.
      if (const auto* renderer = ComponentAs<Renderer>(*component)) materials.insert(renderer->SharedMaterial().Get());
      if (const auto* source = ComponentAs<AudioSource>(*component)) clips.insert(source->Clip().Get());
      const auto* sprite = ComponentAs<SpriteRenderer>(*component);
      if (sprite && sprite->GetSprite()) textures.insert(sprite->GetSprite()->texture.Get());
      if (ComponentAs<MeshRenderer>(*component)) ++meshes;
    }
    for (const GameObject* child : object.Children()) Add(*child);
  }

  std::vector<std::string> Lines(std::string_view totalLabel) const {
    const size_t total = textures.size() + clips.size() + meshes + materials.size() + objects + components;
    return {fmt::format("{}{}", totalLabel, total),        fmt::format("Textures {}", textures.size()),
            fmt::format("AudioClips {}", clips.size()),    fmt::format("Meshes {}", meshes),
            fmt::format("Materials {}", materials.size()), fmt::format("GameObjects {}", objects),
            fmt::format("Components {}", components)};
  }

  std::set<const void*> textures, clips, materials;
  size_t meshes = 0, objects = 0, components = 0;
};

/// 0 where the system doesn't tell.
long ResidentMegabytes() {
  // Both numbers stay 0 if the file can't be opened.
  long pages = 0, residentPages = 0;
  std::ifstream("/proc/self/statm") >> pages >> residentPages;
  // Pages become bytes, then megabytes: 25600 pages of 4096 bytes are 100.
  return residentPages * sysconf(_SC_PAGESIZE) >> 20;
}

}  // namespace

GameObject& DetectLeaks::Create(Uses<ui::ViewportManager> services) {
  GameObject& window = CreateDebugWindow(services, "DetectLeaks", {310, 390}, DebugDepth::Overlay);
  MakeDraggable(window, {1, -1});
  auto& overlay = window.AddComponent<DetectLeaks>();
  DebugForm form(window, {-140, 180}, 280);
  // Eight lines: the seven of `Counts::Lines` and the resident memory. The label must exist before
  // `CoShow` starts, which requires it by this name.
  form.AddLabel("Text", {}, 280, 8);
  // Each click starts a task of its own, even while an earlier one is still waiting.
  form.AddButton("Unload", "Unload", [&overlay] { overlay.StartTask(overlay.CoUnload()); }, 280);
  overlay.StartTask(overlay.CoShow());
  overlay.StartTask(overlay.CoUnload());
  return window;
}

Task<> DetectLeaks::CoShow() {
  while (true) {
    Object().Require<Text>("Text").SetText(
        fmt::format("{}\nResident {} MB", fmt::join(Counts(GetScene()).Lines("All "), "\n"), ResidentMegabytes()));
    co_await RealSeconds(0.5);
  }
}

Task<> DetectLeaks::CoUnload() {
  for (const std::string& line : Counts(GetScene()).Lines("Startunloading Count")) QvLog::Log(this, "{}", line);
  co_await Seconds(5);
  resources_->FreeUnused();
  // Walks the scene again, since `Counts` is a snapshot and the scene may have changed during the
  // wait.
  for (const std::string& line : Counts(GetScene()).Lines("stopunloading Count")) QvLog::Log(this, "{}", line);
}

}  // namespace velkor::devtools
