/*
 * Builds sprites from a JSON table and the pages it names. The constructor loads all pages first,
 * because each row refers to one by its index and is checked against its size. Sprites share their
 * page's texture, so `Find` can hand one out before `IsReady` says that the pages are decoded. A
 * bad row throws, and no atlas comes into being.
 */
#include "engine/draw/atlas.h"

#include "base/reflect/fields.h"
#include "engine/draw/texture_loader.h"

namespace velkor {
namespace {

struct SpriteRow {
  size_t page = 0;
  std::array<float, 4> at{};  // x, y, width, height
  std::array<float, 2> size{};
  std::array<float, 4> border{};  // left, bottom, right, top
  std::optional<std::array<float, 4>> opaque;
};
void Describe(Fields& f, SpriteRow& row) {
  f("Page", row.page)("At", row.at)("Size", row.size)("Border", row.border)("Opaque", row.opaque);
}

Border ToBorder(const std::array<float, 4>& widths) { return {widths[0], widths[1], widths[2], widths[3]}; }

struct Table {
  std::vector<std::string> pages;
  OrderedMap<std::string, SpriteRow> sprites;
};
void Describe(Fields& f, Table& table) { f("Pages", table.pages)("Sprites", table.sprites); }

}  // namespace

Atlas::Atlas(const Json& json, const std::function<std::string(const std::string& page)>& readPage,
             TextureLoader& textures) {
  auto table = Read<Table>(json);
  for (const std::string& page : table.pages) pages_.push_back(textures.Load(readPage(page)));

  for (const auto& [name, row] : table.sprites) {
    // The path in the error leads to the entry, such as Sprites.Fox.Page.
    if (row.page >= pages_.size()) throw JsonError("there is no such page", "Sprites." + name + ".Page");
    const Shared<Texture>& page = pages_[row.page];
    auto width = static_cast<float>(page->Width()), height = static_cast<float>(page->Height());
    const auto [x, y, w, h] = row.at;
    // Written as the negation of what is right, so that a NaN, for which every comparison is
    // false, is refused as well.
    if (!(w > 0 && h > 0 && x >= 0 && y >= 0 && x + w <= width && y + h <= height)) {
      throw JsonError("this isn't a part of the page", "Sprites." + name + ".At");
    }
    const auto opaque = row.opaque ? std::optional(ToBorder(*row.opaque)) : std::nullopt;
    // Pixels become fractions of the page: on one of 240 by 100, [120, 50, 60, 25] gives 0.5, 0.5,
    // 0.25, 0.25.
    Rectangle uv{x / width, y / height, w / width, h / height};
    sprites_.emplace(name, new Sprite(page, uv, {row.size[0], row.size[1]}, ToBorder(row.border), opaque));
  }
}

Shared<Sprite> Atlas::Find(std::string_view name) const {
  auto found = sprites_.find(name);
  return found == sprites_.end() ? Shared<Sprite>() : found->second;
}

bool Atlas::IsReady() const {
  return std::ranges::all_of(pages_, [](const Shared<Texture>& page) { return page->IsReady(); });
}

}  // namespace velkor
