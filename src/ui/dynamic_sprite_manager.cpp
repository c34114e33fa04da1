/*
 * Brings textures from asset bundles into the scene as sprites. The methods that load and create
 * are a load followed by the matching synchronous step, so callers that already hold textures can
 * use the second half alone. A failed load travels through all steps as null instead of ending
 * them, which keeps each result at the index of its path.
 */
#include "ui/dynamic_sprite_manager.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"

namespace velkor::ui {

Task<Shared<Texture>> DynamicSpriteManager::CoLoadTextureFromAssetBundle(std::string bundle, std::string path) {
  co_return co_await bundles_.GetAssetFromBundle<Texture>({std::move(bundle), std::move(path)}, {.persistent = true});
}

Task<std::vector<Shared<Texture>>> DynamicSpriteManager::CoLoadTexturesFromAssetBundle(std::string bundle,
                                                                                       std::vector<std::string> paths) {
  std::vector<Shared<Texture>> textures;
  // The textures load one after the other. The bundle's name is copied for each call, since the
  // next path needs it too.
  for (const std::string& path : paths) textures.push_back(co_await CoLoadTextureFromAssetBundle(bundle, path));
  co_return textures;
}

Shared<Sprite> DynamicSpriteManager::CreateSpriteFromTexture(const Shared<Texture>& texture) {
  return texture ? Shared(new Sprite(texture)) : Shared<Sprite>();
}

Ref<SpriteRenderer> DynamicSpriteManager::CreateSpriteRendererFromTexture(const Shared<Texture>& texture,
                                                                          const SpritePlacement& placement) {
  // A parent that was never set means the scene's root, but one that has been destroyed means no
  // sprite. Without the difference, a late sprite would turn up at the root.
  if (!texture || placement.parent.IsGone()) return {};
  GameObject& object = scene_.Create(placement.name, placement.parent.Get());
  if (placement.parent) object.SetLocalPosition(placement.localPosition);
  auto& renderer = object.AddComponent<SpriteRenderer>();
  renderer.SetSprite(CreateSpriteFromTexture(texture));
  return renderer;
}

std::vector<Ref<SpriteRenderer>> DynamicSpriteManager::CreateSpritesFromTextures(
    std::span<const Shared<Texture>> textures, std::span<const SpritePlacement> placements) {
  std::vector<Ref<SpriteRenderer>> sprites;
  for (size_t i = 0; i < textures.size(); ++i) {
    // Missing placements are filled with the default one: with three textures and two placements,
    // the third sprite has no name and no parent. Surplus placements are ignored.
    sprites.push_back(
        CreateSpriteRendererFromTexture(textures[i], i < placements.size() ? placements[i] : SpritePlacement()));
  }
  return sprites;
}

Task<Ref<SpriteRenderer>> DynamicSpriteManager::CoCreateSpriteFromTextureInBundle(std::string bundle, std::string path,
                                                                                  SpritePlacement placement) {
  const Shared<Texture> texture = co_await CoLoadTextureFromAssetBundle(std::move(bundle), std::move(path));
  // The parent may be destroyed during the load, so it is checked only now, in the call.
  co_return CreateSpriteRendererFromTexture(texture, placement);
}

Task<std::vector<Ref<SpriteRenderer>>> DynamicSpriteManager::CoCreateSpritesFromTexturesInBundle(
    std::string bundle, std::vector<std::string> paths, std::vector<SpritePlacement> placements) {
  const auto textures = co_await CoLoadTexturesFromAssetBundle(std::move(bundle), std::move(paths));
  co_return CreateSpritesFromTextures(textures, placements);
}

void DynamicSpriteManager::DestroySprite(const Ref<SpriteRenderer>& sprite) {
  // Removes the whole object that was created for the sprite, not just its renderer.
  if (sprite) sprite->Object().Destroy();
}

}  // namespace velkor::ui
