/*
 * Teaches Resources to make textures, atlases, sprites and materials, and Components to make the
 * components that draw. The loaders call back into Resources: a sprite asks for atlases and then
 * for a texture, a material for the textures it names. The texture and atlas loaders keep a
 * reference to the TextureLoader, which must outlive their use.
 */
#include "engine/draw/resources.h"

#include "base/color.h"
#include "base/reflect/fields.h"
#include "base/reflect/record_check.h"
#include "engine/draw/atlas.h"
#include "engine/draw/camera.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture_loader.h"
#include "engine/resources.h"
#include "engine/scene/components.h"

namespace velkor {
namespace {

// Tries each slash from the left as the border between atlas and sprite. "a/b/c" looks for "b/c"
// in atlas "a", then for "c" in atlas "a/b", and last for the texture "a/b/c". The first match
// wins; an atlas that is missing or lacks the name is passed over.
Shared<Sprite> LoadSprite(Resources& resources, std::string_view path) {
  for (size_t slash = path.find('/'); slash != path.npos; slash = path.find('/', slash + 1)) {
    Shared<Atlas> atlas = resources.Load<Atlas>(path.substr(0, slash));
    if (Shared<Sprite> sprite = atlas ? atlas->Find(path.substr(slash + 1)) : Shared<Sprite>()) return sprite;
  }
  Shared<Texture> texture = resources.Load<Texture>(path);
  return texture ? Shared(new Sprite(texture)) : Shared<Sprite>();
}

struct MaterialHead {
  Shader shader = Shader::Plain;
  Blend blend = Blend::Normal;
  int queue = Material::kDefaultQueue;
};
void Describe(Fields& f, MaterialHead& head) { f("Shader", head.shader)("Blend", head.blend)("Queue", head.queue); }

}  // namespace

void AddDrawingComponents(Components& components) {
  components.Add<Camera>("Camera");
  components.Add<ClipRectangle>("ClipRectangle");
  components.Add<LineRenderer>("Line");
  components.Add<MeshRenderer>("Mesh");
  components.Add<SpriteRenderer>("Sprite");
}

void AddDrawingResources(Resources& resources, TextureLoader& textures) {
  resources.AddType<Texture>([&](Resources& from, std::string_view path) {
    std::optional<std::string> file = from.Read(path, {".png", ".jpg", ".webp"});
    return file ? textures.Load(std::move(*file)) : Shared<Texture>();
  });
  resources.AddType<Atlas>([&](Resources& from, std::string_view path) {
    std::optional<std::string> table = from.Read(path, {".atlas"});
    if (!table) return Shared<Atlas>();
    // Pages are looked up next to their table: for "ui/Fair" this is 3, so a page "x.png" is read
    // as "ui/x.png".
    size_t folderEnd = path.rfind('/') + 1;  // 0 without a folder
    return Shared(new Atlas(
        Json::Parse(*table),
        [&](const std::string& page) {
          std::string name(path.substr(0, folderEnd));
          std::optional<std::string> file = from.Read(name += page, {""});
          // A missing table gives a null atlas, but a table whose page is missing is an error.
          if (!file) throw ImageError("The page " + name + " is missing.");
          return std::move(*file);
        },
        textures));
  });
  resources.AddType<Sprite>(&LoadSprite);
  resources.AddType<Material>([](Resources& from, std::string_view path) {
    std::optional<std::string> json = from.Read(path, {".material"});
    return json ? ReadMaterial(Json::Parse(*json), from) : Shared<Material>();
  });
}

Shared<Material> ReadMaterial(const Json& json, Resources& resources) {
  const RecordCheck ignored;  // the shader knows the other keys
  auto head = Read<MaterialHead>(json);
  Shared<Material> material(new Material(head.shader, head.blend));
  material->SetQueue(head.queue);
  for (const auto& [key, value] : json.Members()) {
    // Names with an underscore belong to the shader. Others are skipped without an error, known to
    // MaterialHead or not.
    if (!key.starts_with('_')) continue;
    // The type under which the new material already has the key decides how the JSON value is
    // read, so the shader has to be set before this loop.
    if (material->Get<float>(key)) {
      material->Set(key, static_cast<float>(value.AsDouble()));
    } else if (material->Get<Color>(key)) {
      material->Set(key, Read<Color>(value));
    } else if (material->Get<Shared<Texture>>(key)) {
      material->Set(key, resources.Load<Texture>(value.AsText()));
    } else {
      throw JsonError("this shader takes no such value", std::string(key));
    }
  }
  return material;
}

// 1920 × 1080 has 1 pixel per unit and gets "large"; 1280 × 720 has about 0.67 and gets "small".
std::string_view ArtFolderFor(const Screen& screen) { return screen.PixelsPerUnit() > 0.7f ? "large" : "small"; }

}  // namespace velkor
