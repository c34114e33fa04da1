#pragma once

#include "engine/draw/sprite.h"
#include "engine/forward.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// Sprites packed into pages. `velkor-art` writes them, with this table:
///
///   { "Pages": ["Lobby-0.webp"],
///     "Sprites": { "Fox": { "Page": 0, "At": [2, 2, 120, 100], "Size": [180, 150] },
///                  "Bar": { "Page": 0, "At": [126, 2, 60, 40], "Size": [90, 60], "Border": [30, 20, 30, 20],
///                           "Opaque": [8, 8, 8, 8] } } }
///
/// "At" is in the page's pixels, from its upper left corner; the rest is in units. The border's widths are those at the
/// left, the bottom, the right and the top; so are those of the edges around the opaque part.
class Atlas final : public RefCounted {
 public:
  /// The pages are decoded on worker threads. Throws `JsonError` or `ImageError` when something is wrong.
  Atlas(const Json& table, const std::function<std::string(const std::string& page)>& readPage,
        TextureLoader& textures);

  /// Null when there is none of that name.
  Shared<Sprite> Find(std::string_view name) const;
  /// Whether all pages are decoded, so that every sprite shows at once.
  bool IsReady() const;
  const std::vector<Shared<Texture>>& Pages() const { return pages_; }

 private:
  std::vector<Shared<Texture>> pages_;
  std::map<std::string, Shared<Sprite>, std::less<>> sprites_;
};

}  // namespace velkor
