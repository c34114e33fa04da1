// velkor-content <content folder>
// Reads the documents, texts, bundle tables and templates of a content folder and names each mistake with its file and
// key.

#include "base/async/workers.h"
#include "base/log/log.h"
#include "devtools/content_check/content_check.h"
#include "devtools/devtools_feature.h"
#include "server/documents.h"
#include "startup/engine.h"
#include "startup/features.h"

#include <set>

using namespace velkor;

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2 || !std::filesystem::is_directory(std::filesystem::path(arguments[1]) / "documents")) {
    fmt::print(stderr, "Usage: velkor-content <content folder>\nThat is the folder with documents/ in it.\n");
    return 2;
  }
  Logger::Get("ENGINE").SetLevel(LogLevel::Fatal);  // mistakes within templates are for velkor-templates
  Workers workers;
  TextureLoader textures(workers);
  FeatureRegistry features;
  Resources resources;
  FrameLoop frames;
  Audio audio(frames);
  startup::AddAllFeatures(features);
  devtools::AddDevTools(features);
  startup::AddAllResources(resources, features.GetComponents(), textures, audio);
  const Templates templates(frames, features.GetComponents(), resources);

  const std::filesystem::path folder = arguments[1];
  if (std::filesystem::is_directory(folder / "resources")) resources.AddFolder(folder / "resources");
  std::vector<std::string> editions = ListEditions(folder);
  if (editions.empty()) editions.emplace_back(kDefaultEdition);

  std::set<std::string> ids, mistakes;  // most are the same in every edition
  for (const std::string& edition : editions) {
    devtools::Content content{{}, folder, resources};
    const auto read = server::ContentDocuments::Read(folder, edition);
    for (const auto& [id, document] : read.byId) {
      std::vector<std::string> files;
      for (const auto& file : document.files) files.push_back(file.lexically_relative(folder).string());
      const bool isScript = document.files.front().extension() == ".lua";  // published as JSON within a string
      content.documents[id] = {isScript ? Json::Parse(document.json.AsText()) : document.json, std::move(files)};
      ids.insert(id);
    }
    std::vector<devtools::ContentMistake> found = devtools::CheckContent(content, features);
    for (const auto& error : read.errors)
      found.push_back({error.file.lexically_relative(folder).string(), "", error.message});
    for (const devtools::ContentMistake& mistake : found) {
      if (mistakes.insert(mistake.ToText()).second) fmt::print("{}\n", mistake.ToText());
    }
  }
  fmt::print("{} documents, {} mistakes\n", ids.size(), mistakes.size());
  return mistakes.empty() ? 0 : 1;
}
