/*
 * Keeps a list of the textures in use, so that equal files share one, and passes decoded ones to
 * the graphics. An entry waits from Load until HandOver has had it prepared, and leaves the list
 * when nobody else holds its texture or its decoding fails.
 */
#include "engine/draw/texture_loader.h"

#include "base/async/task_loop.h"
#include "base/limits.h"
#include "engine/draw/graphics.h"

#include <chrono>

namespace velkor {

void CheckWebImage(std::string_view file) {
  const auto [width, height] = ReadImageSize(file);
  if (static_cast<size_t>(width) * static_cast<size_t>(height) > limits::kWebImagePixels)
    throw ImageError(fmt::format("{} × {} pixels are more than the screen can show.", width, height));
  // A few kilobytes of it can take 400 MB and seconds to decode.
  if (file.starts_with("RIFF")) throw ImageError("Only the game's own images may be WebP.");
}

Shared<Texture> TextureLoader::Load(std::string file) {
  FreeUnused();  // without a window nothing is ever handed over
  // Both are taken before the file is moved into the texture below.
  const size_t size = file.size(), hash = std::hash<std::string>()(file);
  for (const Loaded& loaded : textures_) {
    if (loaded.size == size && loaded.hash == hash) return loaded.texture;
  }
  const Shared<Texture> texture(new Texture(std::move(file), workers_));
  textures_.push_back({texture, size, hash});
  // Called for its side effect: the first question starts the decoding.
  if (decodesAtOnce_) texture->IsReady();
  return texture;
}

Shared<Texture> TextureLoader::LoadWebImage(std::string file) {
  CheckWebImage(file);
  return Load(std::move(file));
}

void TextureLoader::HandOver(Graphics& graphics) {
  FreeUnused();
  // Failed ones leave the list, or IsBusy would stay true for as long as somebody holds them.
  std::erase_if(textures_, [](const Loaded& loaded) { return loaded.isWaiting && loaded.texture->HasFailed(); });
  const auto ready = std::ranges::find_if(
      textures_, [](const Loaded& loaded) { return loaded.isWaiting && loaded.texture->IsReady(); });
  if (ready == textures_.end()) return;
  // If Prepare returns false, the entry goes on waiting and is tried again at a later call.
  ready->isWaiting = !graphics.Prepare(*ready->texture);
}

Task<> TextureLoader::CoWaitUntilReady() const {
  if (simulatedSeconds_) co_await RealSeconds(simulatedSeconds_());
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::seconds(1);
  while (decodesAtOnce_ && IsBusy() && Clock::now() < end) co_await NextFrame();
}

void TextureLoader::FreeUnused() {
  // The list's own reference is then the last one.
  std::erase_if(textures_, [](const Loaded& loaded) { return loaded.texture.IsOnlyOne(); });
}

}  // namespace velkor
