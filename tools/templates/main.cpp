// velkor-templates <folder of resources>...
// Reads every template and animation in these folders and names each mistake with its file, object and field.

#include "base/async/workers.h"
#include "base/log/log.h"
#include "devtools/devtools_feature.h"
#include "engine/animation/animator_controller.h"
#include "engine/audio/audio.h"
#include "engine/draw/texture_loader.h"
#include "engine/templates/template_checks.h"
#include "startup/engine.h"
#include "startup/features.h"

#include <fmt/format.h>

using namespace velkor;

namespace {

/// Returns the number of animations with a mistake.
size_t CheckAnimations(const Components& components, Resources& resources) {
  size_t mistakes = 0;
  for (const std::string& path : resources.List(".animation")) {
    // The first error ends the reading of a file, so a file counts once at most and the next one
    // is still read. Exceptions of other types leave the function.
    try {
      ReadAnimation(Json::Parse(*resources.Read(path, {".animation"})), components, resources);
    } catch (const JsonError& error) {
      fmt::print("{}: {}\n", path, error.what());
      ++mistakes;
    }
  }
  return mistakes;
}

}  // namespace

int main(int argumentCount, char** arguments) {
  const std::span folders(arguments + 1, arguments + argumentCount);
  const bool exist =
      std::ranges::all_of(folders, [](const char* folder) { return std::filesystem::is_directory(folder); });
  // all_of is true for no folders at all, so that case needs its own test.
  if (folders.empty() || !exist) {
    fmt::print(stderr, "Usage: velkor-templates <folder of resources>...\n");
    return 2;
  }
  Logger::Get("ENGINE").SetLevel(LogLevel::Fatal);  // the same mistakes again
  // Locals are destroyed in reverse order, so the loader goes before the workers it was given, and
  // the templates before the resources.
  Workers workers;
  TextureLoader textures(workers);
  FeatureRegistry features;
  const Components& components = features.GetComponents();
  Resources resources;
  FrameLoop frames;
  Audio audio(frames);
  startup::AddAllFeatures(features);
  devtools::AddDevTools(features);
  startup::AddAllResources(resources, components, textures, audio);
  for (const char* folder : folders) resources.AddFolder(folder);

  Templates templates(frames, components, resources);
  std::vector<TemplateMistake> mistakes = templates.Check();
  // What Check found stays first in the list, and the findings for each loaded template follow.
  // One that yields null is skipped, so only Check can have reported it.
  for (const std::string& path : resources.List(Template::kEnding)) {
    const Shared<Template> loaded = resources.Load<Template>(path);
    if (loaded) std::ranges::move(CheckTemplate(path, *loaded), std::back_inserter(mistakes));
  }
  for (const TemplateMistake& mistake : mistakes) fmt::print("{}\n", mistake.ToText());
  // This prints the animations' mistakes itself, after those of the templates. Three template
  // mistakes and two faulty animation files make 5.
  const size_t count = mistakes.size() + CheckAnimations(components, resources);
  fmt::print("{} templates, {} mistakes\n", resources.List(Template::kEnding).size(), count);
  // Scripts can tell the results apart: 0 without mistakes, 1 with some, 2 for a wrong call.
  return count == 0 ? 0 : 1;
}
