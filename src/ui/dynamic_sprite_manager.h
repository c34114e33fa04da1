#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "engine/draw/sprite_renderer.h"
#include "ui/forward.h"

#include <span>
#include <string>
#include <vector>

namespace velkor::ui {

/// Where a new sprite goes. Without a parent it stays at the scene's root.
struct SpritePlacement {
  std::string name = {};
  Ref<GameObject> parent = {};
  Vector3 localPosition = {};
};

/// Shows textures of asset bundles that are chosen at run time, one pixel a unit. A texture that can't be loaded gives
/// null, in lists at its own index.
class DynamicSpriteManager {
 public:
  INJECT(DynamicSpriteManager(Scene& scene, config::IAssetBundleLoader& bundles)) : scene_(scene), bundles_(bundles) {}

  Task<Shared<Texture>> CoLoadTextureFromAssetBundle(std::string bundle, std::string path);
  Task<std::vector<Shared<Texture>>> CoLoadTexturesFromAssetBundle(std::string bundle, std::vector<std::string> paths);

  static Shared<Sprite> CreateSpriteFromTexture(const Shared<Texture>& texture);
  /// Also null if the parent has been destroyed.
  Ref<SpriteRenderer> CreateSpriteRendererFromTexture(const Shared<Texture>& texture,
                                                      const SpritePlacement& placement = {});
  std::vector<Ref<SpriteRenderer>> CreateSpritesFromTextures(std::span<const Shared<Texture>> textures,
                                                             std::span<const SpritePlacement> placements);
  Task<Ref<SpriteRenderer>> CoCreateSpriteFromTextureInBundle(std::string bundle, std::string path,
                                                              SpritePlacement placement);
  Task<std::vector<Ref<SpriteRenderer>>> CoCreateSpritesFromTexturesInBundle(std::string bundle,
                                                                             std::vector<std::string> paths,
                                                                             std::vector<SpritePlacement> placements);
  static void DestroySprite(const Ref<SpriteRenderer>& sprite);

 private:
  Scene& scene_;
  config::IAssetBundleLoader& bundles_;
};

}  // namespace velkor::ui
