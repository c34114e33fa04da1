// velkor-content <content folder>
// Reads the documents, texts, bundle tables and templates of a content folder and names each mistake with its file and
// key.

#include "base/async/workers.h"
#include "base/log/log.h"
#include "devtools/content_check/content_check.h"
#include "server/documents.h"
#include "startup/engine.h"
#include "startup/features.h"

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
  startup::AddAllResources(resources, features.GetComponents(), textures, audio);
  const Templates templates(frames, features.GetComponents(), resources);

  devtools::Content content{{}, arguments[1], resources};
  if (std::filesystem::is_directory(content.folder / "resources")) resources.AddFolder(content.folder / "resources");
  const auto read = server::ContentDocuments::Read(content.folder);
  for (const auto& [id, document] : read.byId) {
    std::vector<std::string> files;
    for (const auto& file : document.files) files.push_back(file.lexically_relative(content.folder).string());
    const bool isScript = document.files.front().extension() == ".lua";  // published as JSON within a string
    content.documents[id] = {isScript ? Json::Parse(document.json.AsText()) : document.json, std::move(files)};
  }

  std::vector<devtools::ContentMistake> mistakes = devtools::CheckContent(content, features);
  for (const auto& error : read.errors) {
    mistakes.push_back({error.file.lexically_relative(content.folder).string(), "", error.message});
  }
  for (const devtools::ContentMistake& mistake : mistakes) fmt::print("{}\n", mistake.ToText());
  fmt::print("{} documents, {} mistakes\n", content.documents.Size(), mistakes.size());
  return mistakes.empty() ? 0 : 1;
}
