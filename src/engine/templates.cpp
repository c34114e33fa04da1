/*
 * Turns JSON files into templates whose objects live in a scene of their own, below an inactive
 * shelf. The constructor registers a loader, so that a request for a template by path arrives in
 * Load, which reads and parses the text, lets Read build the tree and logs the mistakes. Check
 * also goes through Read, for each JSON file below a folder, but returns the mistakes instead.
 */
#include "engine/templates.h"

#include "base/log.h"
#include "engine/template_reader.h"

#include <algorithm>

namespace velkor {

Template::~Template() {
  if (root_) root_->Destroy();
}

Templates::Templates(FrameLoop& frames, const Components& components, Resources& resources)
    : components_(components), resources_(resources), library_(frames), shelf_(library_.Create("Templates")) {
  shelf_.SetActive(false);
  // The loader holds `this`, so this object must stay in place as long as templates can be loaded.
  resources.AddType<Template>([this](std::string_view path) { return Load(path); });
}

Shared<Template> Templates::Load(std::string_view path) {
  const std::optional<std::string> text = resources_.Read(path, {".json"});
  if (!text) return {};
  std::vector<TemplateMistake> mistakes;
  Shared<Template> result = Read(path, Json::Parse(*text), mistakes);
  for (const TemplateMistake& mistake : mistakes) {
    Logger::Get("ENGINE").Error("Mistake in template {}", mistake.ToText());
  }
  return result;
}

Shared<Template> Templates::Read(std::string_view name, const Json& json, std::vector<TemplateMistake>& mistakes) {
  TemplateReader reader(name, library_, components_, resources_, mistakes);
  return Shared(new Template(reader.Read(json, shelf_)));
}

std::vector<TemplateMistake> Templates::Check(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() == ".json") files.push_back(entry.path());
  }
  // A directory is listed in no fixed order; sorting keeps the report the same from run to run.
  std::ranges::sort(files);
  std::vector<TemplateMistake> mistakes;
  for (const std::filesystem::path& file : files) {
    // Below the folder, "Dialogs/Gift.json" becomes "Dialogs/Gift", as the ending is given
    // separately when reading.
    const std::string name = file.lexically_relative(folder).replace_extension().generic_string();
    try {
      const std::optional<std::string> text = resources_.Read(name, {".json"});
      if (text) Read(name, Json::Parse(*text), mistakes);
    } catch (const std::exception& error) {
      // A file that throws costs one entry, and the remaining files are still read.
      mistakes.push_back({name, ".", error.what()});
    }
  }
  return mistakes;
}

}  // namespace velkor
