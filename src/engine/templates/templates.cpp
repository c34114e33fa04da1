/*
 * Loads templates by path for the resources and keeps their trees in a separate scene, under an
 * inactive shelf. Load has Read build the tree, then passes the mistakes to the list of a running
 * check or, without one, to the log. Templates that others start from load the same way, so a
 * check collects their mistakes too.
 */
#include "engine/templates/templates.h"

#include "base/log/log.h"
#include "base/reflect/record_check.h"
#include "engine/templates/template_reader.h"

namespace velkor {

Template::~Template() {
  // The tree may have ended before the template does.
  if (root_) root_->Destroy();
}

Templates::Templates(FrameLoop& frames, const Components& components, Resources& resources)
    : components_(components), resources_(resources), library_(frames), shelf_(library_.Create("Templates")) {
  shelf_.SetActive(false);
  resources.AddType<Template>([this](Resources& from, std::string_view path) { return Load(from, path); });
}

Shared<Template> Templates::Load(Resources& from, std::string_view path) {
  std::vector<TemplateMistake> mistakes;
  Shared<Template> result = Read(from, path, mistakes);
  for (const TemplateMistake& mistake : mistakes) {
    if (found_) {
      found_->push_back(mistake);
    } else {
      Logger::Get("ENGINE").Error("Mistake in template {}", mistake.ToText());
    }
  }
  return result;
}

Shared<Template> Templates::Read(Resources& from, std::string_view path, std::vector<TemplateMistake>& mistakes) {
  const std::optional<std::string> text = from.Read(path, {Template::kEnding});
  if (!text) return {};
  try {
    TemplateReader reader(path, library_, components_, from, mistakes);
    return Shared(new Template(reader.Read(Json::Parse(*text), shelf_)));
  } catch (const JsonError& error) {
    // Text that can't be parsed leaves no template, just one mistake at the top object.
    mistakes.push_back({std::string(path), ".", error.what()});
    return {};
  }
}

std::vector<TemplateMistake> Templates::Check(std::string_view beginning) {
  // Has to live until the loading is done, as PatientReader asks for the current check at each
  // field.
  const RecordCheck rules;  // of the components' fields
  std::vector<TemplateMistake> mistakes;
  found_ = &mistakes;
  for (const std::string& path : resources_.List(Template::kEnding)) {
    if (path.starts_with(beginning)) resources_.Load<Template>(path);
  }
  // The list is local, so the pointer must not outlast this call.
  found_ = nullptr;
  return mistakes;
}

}  // namespace velkor
