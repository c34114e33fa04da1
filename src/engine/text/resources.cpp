/*
 * Registers the text component and the font type, and builds a font from its JSON description, its
 * font file and its fallbacks, which are loaded as resources in their turn.
 */
#include "engine/text/resources.h"

#include "base/reflect/field_rules.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/text/text.h"

namespace velkor {
namespace {

struct FontTable {
  std::string file;
  int face = 0;
  std::vector<std::string> fallbacks;
};
void Describe(Fields& f, FontTable& t) { f("File", t.file)("Face", t.face)("Fallbacks", t.fallbacks, Names<"font">); }

}  // namespace

// Without a description the result is null, but a description whose font file is missing throws.
Shared<Font> ReadFont(Resources& resources, std::string_view name) {
  const std::string folder = "Fonts/";
  const auto json = resources.Read(folder + std::string(name), {".font"});
  if (!json) return {};
  const auto table = Read<FontTable>(Json::Parse(*json));
  const auto file = resources.FindFile(folder + table.file, {""});
  if (!file) throw std::runtime_error("The font file " + table.file + " is missing.");
  Shared<Font> font(new Font(std::string(name), Shared(new FontFile(file->string(), table.face))));
  // AddFallback puts each font before the others, so adding them from the last to the first keeps
  // the order of the description. Names that give no font are passed over.
  for (auto fallback = table.fallbacks.rbegin(); fallback != table.fallbacks.rend(); ++fallback) {
    if (Shared<Font> other = resources.Load<Font>(*fallback)) font->AddFallback(std::move(other));
  }
  return font;
}

void AddTextComponents(Components& components) { components.Add<Text>("Text"); }

void AddTextResources(Resources& resources) { resources.AddType<Font>(&ReadFont); }

}  // namespace velkor
