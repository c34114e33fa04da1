// velkor-content <content folder> [<build folder>]
// Reads all that authors write in a content folder and names each mistake with its file and key. With the build folder,
// which has the drawings and sounds, also those in templates and animations.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "base/reflect/record_check.h"
#include "devtools/content_check/content_check.h"
#include "devtools/content_check/name_check.h"
#include "devtools/content_check/wording_check.h"
#include "devtools/devtools_feature.h"
#include "engine/animation/animator_controller.h"
#include "engine/template_checks.h"
#include "engine/text/font.h"
#include "games/core/spins/reel_spin_events.h"
#include "server/documents.h"
#include "server/rules_types.h"
#include "startup/engine.h"
#include "startup/features.h"
#include "tools/content/rules_check.h"
#include "tools/content/slot_check.h"
#include "tools/content/slot_trial.h"

#include <set>

using namespace velkor;

namespace {

class Checker {
 public:
  Checker(std::filesystem::path folder, const std::filesystem::path& build) : folder_(std::move(folder)) {
    startup::AddAllFeatures(features_);
    devtools::AddDevTools(features_);
    startup::AddAllResources(resources_, features_.GetComponents(), textures_, audio_);
    if (std::filesystem::is_directory(folder_ / "resources")) resources_.AddFolder(folder_ / "resources");
    if (build.empty()) return;
    resources_.AddFolder(build / "art/large");
    resources_.AddFolder(build / "sound");
    CheckTemplates();
  }

  void CheckKeys() {
    const auto options = std::filesystem::directory_options::follow_directory_symlink;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_, options)) {
      static const std::set<std::filesystem::path> kEndings{".json", ".template", ".animation", ".font", ".material"};
      if (!kEndings.contains(entry.path().extension())) continue;
      const std::string text = ReadFile(entry.path()).value_or("");
      try {
        Json::Parse(text);
      } catch (const JsonError&) {
        continue;  // reported by whoever reads the file
      }
      for (const auto& [key, line] : devtools::FindRepeatedKeys(text))
        Report(fmt::format("{}: line {}: the object has \"{}\" twice",
                           entry.path().lexically_relative(folder_).string(), line, key));
    }
  }

  void CheckWords() {
    for (const devtools::ContentMistake& mistake : devtools::CheckWording(folder_)) Report(mistake.ToText());
  }

  void CheckRules() {
    for (const server::RulesTypes::File& file : server::CheckRules(folder_)) {
      for (const std::string& mistake : file.mistakes) Report(file.name + ": " + mistake);
      names_.Add({file.name}, file.names);
    }
    for (const std::string_view type : games::SpinEventTypes())
      names_.Add({}, {{{}, "measure", std::string(type), RecordCheck::Name::GlobalDefinition}});
  }

  void CheckDocuments(std::string_view edition) {
    const auto read = server::ContentDocuments::Read(folder_, edition);
    for (const auto& [file, message] : read.errors) {
      const bool namesPart = message.starts_with("parts/");
      Report(namesPart ? message : file.lexically_relative(folder_).string() + ": " + message);
    }
    for (const auto& [file, message] : read.lostEntries) {
      Report(file.lexically_relative(folder_).string() + ": " + message);
    }
    if (!read.errors.empty()) return;  // whatever names these documents would be reported, too

    devtools::Content content{{}, folder_, resources_};
    for (const auto& [id, document] : read.byId) {
      std::vector<std::string> files;
      for (const auto& file : document.files) files.push_back(file.lexically_relative(folder_).string());
      const bool isScript = document.files.front().extension() == ".lua";  // published as JSON within a string
      content.documents[id] = {isScript ? Json::Parse(document.json.AsText()) : document.json, std::move(files)};
    }
    for (const devtools::ContentMistake& mistake : devtools::CheckContent(content, features_, names_))
      Report(mistake.ToText());
    for (const devtools::ContentMistake& mistake : CheckSlotsAgainstRules(content)) Report(mistake.ToText());
    for (const devtools::ContentMistake& mistake : CheckDocumentsAgainstRules(content)) Report(mistake.ToText());
    if (std::exchange(hasTriedSlots_, true)) return;
    for (const devtools::ContentMistake& mistake : TrySlots(content)) Report(mistake.ToText());
  }

  /// After all rules and documents.
  void CheckNames() {
    for (const devtools::ContentMistake& mistake : names_.FindMistakes(folder_)) Report(mistake.ToText());
  }

  size_t MistakeCount() const { return mistakes_.size(); }

 private:
  /// Once: most are the same in every edition.
  void Report(const std::string& mistake) {
    if (mistakes_.insert(mistake).second) fmt::print("{}\n", mistake);
  }

  void CheckTemplates() {
    CheckFonts();
    for (const TemplateMistake& mistake : templates_.Check()) Report("resources/" + mistake.ToText());
    for (const std::string& path : resources_.List(Template::kEnding)) {
      const Shared<Template> loaded = resources_.Load<Template>(path);
      if (!loaded) continue;
      for (const TemplateMistake& mistake : CheckTemplate(path, *loaded)) Report("resources/" + mistake.ToText());
    }
    for (const std::string& path : resources_.List(".animation")) {
      try {
        ReadAnimation(Json::Parse(*resources_.Read(path, {".animation"})), features_.GetComponents(), resources_);
      } catch (const JsonError& error) {
        Report(fmt::format("resources/{}.animation: {}", path, error.what()));
      }
    }
  }

  void CheckFonts() {
    const std::vector<std::string> fonts = resources_.List(".font");
    RecordCheck check;
    std::vector<std::string> files;
    for (const std::string& font : fonts) {
      files.push_back(fmt::format("resources/{}.font", font));
      resources_.Load<Font>(font.substr(font.rfind('/') + 1));
    }
    names_.Add(files, check.names);
  }

  const std::filesystem::path folder_;
  Workers workers_;
  TextureLoader textures_{workers_};
  FeatureRegistry features_;
  Resources resources_;
  FrameLoop frames_;
  Audio audio_{frames_};
  Templates templates_{frames_, features_.GetComponents(), resources_};
  devtools::NameCheck names_;
  std::set<std::string> mistakes_;
  bool hasTriedSlots_ = false;  // in the first edition
};

}  // namespace

int main(int argumentCount, char** arguments) {
  const bool hasFolder = argumentCount == 2 || argumentCount == 3;
  if (!hasFolder || !std::filesystem::is_directory(std::filesystem::path(arguments[1]) / "documents")) {
    fmt::print(stderr, "Usage: velkor-content <content folder> [<build folder>]\nThe first has documents/ in it.\n");
    return 2;
  }
  Logger::Get("ENGINE").SetLevel(LogLevel::Fatal);  // the same mistakes again
  const std::filesystem::path folder = arguments[1];
  Checker checker(folder, argumentCount == 3 ? arguments[2] : "");
  checker.CheckKeys();
  checker.CheckWords();
  checker.CheckRules();
  std::vector<std::string> editions = ListEditions(folder);
  if (editions.empty()) editions.emplace_back(kDefaultEdition);
  for (const std::string& edition : editions) checker.CheckDocuments(edition);
  checker.CheckNames();
  fmt::print("{} mistake{}\n", checker.MistakeCount(), checker.MistakeCount() == 1 ? "" : "s");
  return checker.MistakeCount() == 0 ? 0 : 1;
}
