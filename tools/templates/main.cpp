// velkor-templates <folder of resources>...
// Reads every template in these folders and names each mistake with its file, object and field.

#include "base/log.h"
#include "base/workers.h"
#include "engine/draw/resources.h"
#include "engine/draw/texture_loader.h"
#include "engine/input/box_collider.h"
#include "engine/interface/components.h"
#include "engine/sound/audio.h"
#include "engine/templates.h"
#include "engine/text/resources.h"

#include <fmt/format.h>

using namespace velkor;

int main(int count, char** arguments) {
  Logger::Get("ENGINE").SetLevel(LogLevel::Fatal);  // the same mistakes again
  Workers workers;
  TextureLoader textures(workers);
  Components components;
  Resources resources;
  AddDrawingComponents(components);
  AddInputComponents(components);
  AddInterfaceComponents(components);
  AddDrawingResources(resources, textures);
  AddTextComponents(components);
  AddTextResources(resources);
  FrameLoop frames;
  Audio audio(frames);
  AddSoundResources(resources, audio);
  for (int i = 1; i < count; ++i) resources.AddFolder(arguments[i]);

  Templates templates(frames, components, resources);
  const size_t files = resources.List(Template::kEnding).size();
  const std::vector<TemplateMistake> mistakes = templates.Check();
  for (const TemplateMistake& mistake : mistakes) fmt::print("{}\n", mistake.ToText());
  fmt::print("{} templates, {} mistakes\n", files, mistakes.size());
  return mistakes.empty() ? 0 : 1;
}
