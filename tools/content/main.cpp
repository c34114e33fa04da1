// velkor-content <content folder> <build folder>
// Reads all that authors write in a content folder and names each mistake with its file and key. The build folder has
// the drawings, fonts and sounds.

#include "base/async/workers.h"
#include "base/exceptions.h"
#include "base/files.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "base/reflect/record_check.h"
#include "devtools/content_check/content_check.h"
#include "devtools/content_check/name_check.h"
#include "devtools/content_check/wording_check.h"
#include "devtools/devtools_feature.h"
#include "engine/animation/animator_controller.h"
#include "engine/draw/resources.h"
#include "engine/template_checks.h"
#include "engine/text/resources.h"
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

// Holds what outlives a single edition: the loaded resources, the names gathered so far, the texts
// already printed and whether all could be read. The constructor checks the JSON and the
// templates; then come the words, the rules and each edition, and CheckNames last, since it judges
// what the others gathered.
class Checker {
 public:
  Checker(std::filesystem::path folder, const std::filesystem::path& build) : folder_(std::move(folder)) {
    // Must run before CheckTemplates, which uses the unreadable_ list to drop messages that merely
    // follow from a broken file. The features come before the resources, which need their
    // components, and the folders before anything is listed from them.
    CheckJson();
    startup::AddAllFeatures(features_);
    devtools::AddDevTools(features_);
    startup::AddAllResources(resources_, features_.GetComponents(), textures_, audio_);
    if (std::filesystem::is_directory(folder_ / "resources")) resources_.AddFolder(folder_ / "resources");
    resources_.AddFolder(build / "art/large");
    resources_.AddFolder(build / "sound");
    CheckTemplates();
  }

  /// Also that of files which nothing reads.
  void CheckJson() {
    // Without this option the iterator would not enter linked folders, and their files would go
    // unchecked.
    const auto options = std::filesystem::directory_options::follow_directory_symlink;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_, options)) {
      static const std::set<std::filesystem::path> kEndings{".json", ".template", ".animation", ".font", ".material"};
      if (!kEndings.contains(entry.path().extension()) || !entry.is_regular_file()) continue;
      const std::string text = ReadFile(entry.path()).value_or("");
      const std::string file = entry.path().lexically_relative(folder_).string();
      try {
        Json::Parse(text);
      } catch (const JsonError& error) {
        isComplete_ = false;
        ReportUnreadable(file, error);
        continue;
      }
      // Only for text that has parsed; a broken file gets its one report above.
      for (const auto& [key, line] : devtools::FindRepeatedKeys(text))
        Report({file, devtools::PlaceOfLine(line), fmt::format("the object has \"{}\" twice", key)});
    }
  }

  void CheckWords() { Report(devtools::CheckWording(folder_)); }

  void CheckRules() {
    for (const server::RulesTypes::File& file : server::CheckRules(folder_)) {
      for (const std::string& mistake : file.mistakes) Report({file.name, "", mistake});
      names_.Add({{}, {{file.name, {}}}}, file.names);
    }
    // These measures come from code, not from a file, so they have to be defined here for the
    // names that refer to them.
    for (const std::string_view type : games::SpinEventTypes()) names_.Define("measure", std::string(type));
  }

  void CheckDocuments(std::string_view edition) {
    const auto read = server::ContentDocuments::Read(folder_, edition);
    // Both lists are printed alike, but only `errors` makes the content incomplete below.
    for (const auto* mistakes : {&read.errors, &read.lostEntries}) {
      for (const auto& [file, message] : *mistakes) Report({file.lexically_relative(folder_).string(), "", message});
    }
    // Once false it stays false for the later editions too, which then also skip the comparisons
    // with the rules.
    isComplete_ &= read.errors.empty();

    devtools::Content content{{}, folder_, resources_, isComplete_};
    for (const auto& [id, document] : read.byId) {
      const bool isScript = document.files.front().extension() == ".lua";  // published as JSON within a string
      devtools::Content::Document& checked = content.documents[id];
      // The JSON of a script is a text that holds JSON, so it is parsed a second time. Its source
      // file is Lua and gets an empty value below, since ReadJson would fail on it.
      checked.json = isScript ? Json::Parse(document.json.AsText()) : document.json;
      for (const auto& file : document.files)
        checked.files.push_back({file.lexically_relative(folder_).string(), isScript ? Json() : ReadJson(file)});
    }
    Report(devtools::CheckContent(content, features_, names_));
    isComplete_ &= content.isComplete;
    if (!isComplete_) return;  // machines may lack what is in the other files
    Report(CheckSlotsAgainstRules(content));
    Report(CheckDocumentsAgainstRules(content, read.fromRules));
    // std::exchange sets the flag while testing it, so the trial runs for the first edition that
    // gets here and for no later one.
    if (!std::exchange(hasTriedSlots_, true)) Report(TrySlots(content));
  }

  /// After all rules and documents.
  void CheckNames() {
    // With a file unread, the names it defines would look undefined wherever they are used.
    if (isComplete_) Report(names_.FindMistakes());
  }

  size_t MistakeCount() const { return mistakes_.size(); }

 private:
  /// Once: most are the same in every edition.
  void Report(const devtools::ContentMistake& mistake) {
    // The set compares finished texts, so mistakes that print alike count once. MistakeCount and
    // the exit code rest on this.
    if (const std::string text = mistake.ToText(); mistakes_.insert(text).second) fmt::print("{}\n", text);
  }
  void Report(const std::vector<devtools::ContentMistake>& mistakes) {
    for (const devtools::ContentMistake& mistake : mistakes) Report(mistake);
  }
  void ReportUnreadable(const std::filesystem::path& file, const std::exception& error) {
    Report({file, "", error.what()});
    // For "resources/art/stone.material" the list gets "art/stone" and "stone", each in quotes.
    // The quotes keep "stone" from matching a message about "stonewall".
    const std::filesystem::path resource = file.lexically_relative("resources");
    unreadable_.push_back(fmt::format("\"{}\"", std::filesystem::path(resource).replace_extension().string()));
    unreadable_.push_back(fmt::format("\"{}\"", resource.stem().string()));  // a font's name
  }
  /// Without those that only say that a file which can't be read is missing.
  void Report(const std::vector<TemplateMistake>& mistakes) {
    for (const auto& [file, object, message] : mistakes) {
      const auto isNamed = [&text = message](const std::string& name) { return text.find(name) != text.npos; };
      if (std::ranges::none_of(unreadable_, isNamed))
        Report({fmt::format("resources/{}{}", file, Template::kEnding), object == "." ? "" : object, message});
    }
  }

  static Json ReadJson(const std::filesystem::path& file) { return Json::Parse(ReadFile(file).value_or("")); }

  void CheckTemplates() {
    CheckFonts();
    // Takes only paths that List gave for the same ending, since the result of Read is
    // dereferenced without a test.
    const auto read = [this](const std::string& path, const char* ending) {
      return Json::Parse(*resources_.Read(path, {ending}));
    };
    // What ReadMaterial and ReadAnimation return is dropped. Only a throw matters, which
    // CheckResources turns into a report.
    CheckResources(".material", [&](const std::string& path) { ReadMaterial(read(path, ".material"), resources_); });
    CheckResources(".animation", [&](const std::string& path) {
      ReadAnimation(read(path, ".animation"), features_.GetComponents(), resources_);
    });
    Report(templates_.Check());
    for (const std::string& path : resources_.List(Template::kEnding)) {
      // A template that doesn't load makes the content incomplete, and only a loaded one can be
      // passed to CheckTemplate.
      const Shared<Template> loaded = resources_.Load<Template>(path);
      isComplete_ &= static_cast<bool>(loaded);
      if (loaded) Report(CheckTemplate(path, *loaded));
    }
  }

  void CheckFonts() {
    CheckResources(".font", [this](const std::string& path) {
      // Must exist before ReadFont is called, as it collects the names while the font is read. If
      // ReadFont throws, no names are added.
      RecordCheck check;
      // The font is read by its bare name: "menu/title" gives "title". Without a slash, rfind
      // gives npos, and npos + 1 is 0, so the whole path is taken.
      ReadFont(resources_, path.substr(path.rfind('/') + 1));
      names_.Add({{}, {{fmt::format("resources/{}.font", path), {}}}}, check.names);
    });
  }

  /// Before the templates, which only lack what can't be read.
  void CheckResources(std::string_view ending, const std::function<void(const std::string& path)>& read) {
    for (const std::string& path : resources_.List(ending)) {
      // Within the loop, so that one broken file doesn't hide the mistakes of the next.
      try {
        read(path);
      } catch (const std::exception& error) {
        ReportUnreadable(fmt::format("resources/{}{}", path, ending), error);
      }
    }
  }

  const std::filesystem::path folder_;
  // The order of these members matters, since they are constructed from top to bottom: textures_
  // takes workers_, audio_ takes frames_, and templates_ takes frames_, features_ and resources_.
  Workers workers_;
  TextureLoader textures_{workers_};
  FeatureRegistry features_;
  Resources resources_;
  FrameLoop frames_;
  Audio audio_{frames_};
  Templates templates_{frames_, features_.GetComponents(), resources_};
  devtools::NameCheck names_;
  std::set<std::string> mistakes_;
  bool isComplete_ = true;               // all files can be read
  std::vector<std::string> unreadable_;  // the names of the others, in quotes
  bool hasTriedSlots_ = false;           // in the first edition
};

}  // namespace

// Exits with 0 when there are no mistakes, 1 when there are some, and 2 when the arguments are
// wrong or an exception ends the run, so that a script can tell bad content from a failed check.
int main(int argumentCount, char** arguments) try {
  if (argumentCount != 3 || !std::filesystem::is_directory(std::filesystem::path(arguments[1]) / "documents")) {
    fmt::print(stderr, "Usage: velkor-content <content folder> <build folder>\nThe first has documents/ in it.\n");
    return 2;
  }
  // Before the Checker exists, because its constructor already loads the templates.
  Logger::Get("ENGINE").SetLevel(LogLevel::Fatal);  // the same mistakes again
  const std::filesystem::path folder = arguments[1];
  Checker checker(folder, arguments[2]);
  checker.CheckWords();
  checker.CheckRules();
  std::vector<std::string> editions = ListEditions(folder);
  // A folder without editions is still checked once.
  if (editions.empty()) editions.emplace_back(kDefaultEdition);
  for (const std::string& edition : editions) checker.CheckDocuments(edition);
  checker.CheckNames();
  fmt::print("{} mistake{}\n", checker.MistakeCount(), checker.MistakeCount() == 1 ? "" : "s");
  return checker.MistakeCount() == 0 ? 0 : 1;
} catch (const std::exception& error) {  // such as a file that somebody has deleted meanwhile
  fmt::print(stderr, "velkor-content: {}\n", MessageOf(error));
  return 2;
}
