#include "engine/draw/texture_loader.h"

#include "engine/draw/graphics.h"

namespace velkor {

Shared<Texture> TextureLoader::Load(std::string file) {
  // Without a window nothing is ever handed over.
  std::erase_if(waiting_, [](const Shared<Texture>& texture) { return texture.IsOnlyOne(); });
  const Shared<Texture>& texture = waiting_.emplace_back(new Texture(std::move(file), workers_));
  if (decodesAtOnce_) texture->IsReady();
  return texture;
}

void TextureLoader::HandOver(Graphics& graphics) {
  std::erase_if(waiting_, [](const Shared<Texture>& texture) { return texture.IsOnlyOne() || texture->HasFailed(); });
  auto ready = std::ranges::find_if(waiting_, [](const Shared<Texture>& texture) { return texture->IsReady(); });
  if (ready == waiting_.end()) return;
  graphics.Prepare(**ready);
  waiting_.erase(ready);
}

}  // namespace velkor
