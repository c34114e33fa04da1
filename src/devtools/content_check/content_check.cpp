#include "devtools/content_check/content_check.h"

#include "base/files.h"
#include "base/reflect/unknown_keys.h"
#include "config/document_types.h"
#include "devtools/content_check/bundle_index.h"
#include "devtools/content_check/known_actions.h"
#include "devtools/content_check/text_check.h"
#include "devtools/content_check/view_paths.h"
#include "framework/feature_registry.h"
#include "sequencer/routing/event_action.h"

namespace velkor::devtools {
namespace {

using config::DocumentTypes;

/// Replaces "$Name$"; an unknown variable stays.
std::string WithVariables(std::string text, const Json& variables) {
  for (const auto& [name, value] : variables.Members()) {
    for (const std::string& token : {fmt::format("${}$", name), fmt::format("${}", name)}) {
      const size_t at = text.find(token);
      const bool isWhole = at != text.npos && (token.ends_with('$') || at + token.size() == text.size());
      if (isWhole) text.replace(at, token.size(), value.AsText(""));
    }
  }
  return text;
}

/// "META/PLAY". Anything else is shown as it is.
bool LooksLikeTextKey(const std::string& text) {
  return MatchesPattern("[A-Z][A-Z]*/[A-Z]*", text) && text.find(' ') == text.npos;
}

class ContentChecker {
 public:
  ContentChecker(const Content& content, FeatureRegistry& features)
      : content_(content),
        types_(features.Table<DocumentTypes>()),
        modules_(features.Modules().Names()),
        actions_(features),
        bundles_(content.folder, mistakes_),
        texts_(content, mistakes_) {}

  std::vector<ContentMistake> Run() {
    ForEachDocument([this](const std::string& id, const Json& json) { Index(id, json); });
    ForEachDocument([this](const std::string& id, const Json& json) { CheckDocument(id, json); });
    ForEachDocument([this](const std::string& id, const Json& json) { CheckRecords(id, json); });
    return std::move(mistakes_);
  }

 private:
  void ForEachDocument(const std::function<void(const std::string& id, const Json& json)>& check) {
    for (const auto& [id, document] : content_.documents) {
      files_ = document.files;
      try {
        check(id, document.json);
      } catch (const JsonError& error) {
        Report("", error.what());
      }
    }
  }

  /// Of several files, names those that contain what the message quotes, or else the key.
  void Report(std::string key, std::string message) {
    const size_t begin = message.find('"'), end = message.find('"', begin + 1);
    const std::string wanted =
        end == message.npos ? key.substr(key.rfind('.') + 1) : message.substr(begin, end - begin + 1);
    std::vector<std::string> files = files_;
    std::erase_if(files, [&](const std::string& file) {
      return ReadFile(content_.folder / file).value_or("").find(wanted) == std::string::npos;
    });
    mistakes_.push_back(
        {fmt::to_string(fmt::join(files.empty() ? files_ : files, ", ")), std::move(key), std::move(message)});
  }
  void Require(bool holds, const JsonPlace& at, std::string_view what) {
    if (!holds) Report(at.path, fmt::format("there is no {} \"{}\"", what, at.value.AsText("")));
  }

  /// Presets, and the models that go with each document: those that an object names beside it.
  void Index(const std::string& id, const Json& json) {
    Walk(json, [&](const JsonPlace& at) {
      if (id == "EventActionPresets" && at.Is("Presets")) {
        const std::string_view preset = at.value["PresetId"].AsText("");
        if (presets_.Contains(preset)) Report(at.path, fmt::format("there is more than one preset \"{}\"", preset));
        presets_[preset] = at.value["Action"];
      }
      const Content::Document* named =
          at.value.IsText() && at.outer ? content_.documents.Find(at.value.AsText()) : nullptr;
      if (!named || !named->json["Variables"].IsObject()) return;
      for (const auto& [key, sibling] : at.outer->value.Members()) {
        if (sibling.IsText()) models_[sibling.AsText()].push_back(named->json["Variables"]);
      }
    });
  }

  void CheckDocument(const std::string& id, const Json& json) {
    const ViewPaths views(json, content_.resources, types_.codeViews);
    Walk(json, [&](const JsonPlace& at) {
      if (at.value.IsText()) {
        CheckName(at);
        if (views.HasViews()) CheckView(at, views);
      } else if (at.value.IsObject()) {
        CheckAsset(id, at);
        CheckEventAction(at);
        CheckSequences(at);
      }
    });
  }

  void CheckName(const JsonPlace& at) {
    const std::string name(at.value.AsText());
    if (name.empty() || IsDynamic(name)) return;
    if (at.Is("Preset")) Require(presets_.Contains(name), at, "preset");
    if (at.Is("System")) Require(ParseEnum<sequencer::EventActionSystem>(name).has_value(), at, "action system");
    if (at.Is("BindingModules")) {
      const auto isSame = [&](const std::string& module) { return EqualIgnoringCase(module, name); };
      Require(std::ranges::any_of(modules_, isSame), at, "binding module");
    }
    if (at.Is("RequiredBundles") || at.Is("PreloadBundles") || at.Is("PersistentBundles")) {
      Require(bundles_.HasBundle(name), at, "bundle");
    }
    if (at.Is("PreloadConfigs")) Require(content_.documents.Contains(name), at, "document");
    if (at.Is("Text") && at.IsWithin("MethodParams") && LooksLikeTextKey(name)) Require(texts_.Has(name), at, "text");
    if (at.Is("EventSequenceIdToPlay") || at.Is("EventSequenceIdsToPlay")) CheckButtonEvent(at);
    for (const DocumentTypes::Rule& rule : types_.byKey) {
      if (at.Is(rule.name)) AddReference(at.path, name, rule);
    }
  }

  void CheckButtonEvent(const JsonPlace& at) {
    const JsonPlace* owner = at.outer->outer;
    if (!owner || owner->value["LuaScriptIds"]) return;
    const JsonItems sequences = owner->value["EventSequences"].Items();
    Require(std::ranges::any_of(sequences, [&](const Json& s) { return s["Id"] == at.value; }), at, "sequence");
  }

  void CheckView(const JsonPlace& at, const ViewPaths& views) {
    const std::string text(at.value.AsText());
    if (at.Is("Views.InstantiatableId")) Require(views.HasInstantiatable(text), at, "decoration or element");
    const bool isTarget = at.Is("MethodParams.Target") || at.Is("MethodParams.Targets") ||
                          at.Is("MethodParams.Parent") ||
                          (at.IsWithin("MethodParams") && (at.Is("StartTransform") || at.Is("TargetTransform")));
    if (isTarget || at.Is("Views.Parent") || at.Is("ButtonsActions.GameObjectPath")) {
      Require(views.CanExist(text), at, "view");
    }
  }

  void CheckAsset(const std::string& id, const JsonPlace& at) {
    if (!at.value["Bundle"].IsText() || !at.value["Asset"].IsText()) return;
    const std::vector<Json>* models = models_.Find(id);
    std::set<std::string> problems;
    for (const Json& variables : models ? *models : std::vector<Json>(1)) {
      const std::string bundle = WithVariables(std::string(at.value["Bundle"].AsText()), variables);
      const std::string asset = WithVariables(std::string(at.value["Asset"].AsText()), variables);
      if (!IsDynamic(bundle + asset)) problems.insert(bundles_.FindProblem(bundle, asset));
    }
    for (const std::string& problem : problems) {
      if (!problem.empty()) Report(at.path, problem);
    }
  }

  void CheckEventAction(const JsonPlace& at) {
    const std::string actionId(at.value["ActionId"].AsText(""));
    if (actionId.empty() || IsDynamic(actionId)) return;
    const Json* preset = presets_.Find(at.value["Preset"].AsText(""));
    const Json& action = preset ? *preset : at.value;
    for (const DocumentTypes::Rule& rule : types_.byAction) {
      if (action["System"].AsText("") == rule.name && action["SystemType"].AsText("") == rule.systemType) {
        AddReference(JoinJsonPath(at.path, "ActionId"), actionId, rule);
      }
    }
  }

  void CheckSequences(const JsonPlace& at) {
    for (const std::string_view key : {"EventSequences", "InitSequences"}) {
      if (!at.value[key].IsArray()) continue;
      for (const sequencer::SequenceMistake& mistake : actions_.Check(at.value[key])) {
        Report(fmt::format("{}[{}]", at.path.empty() ? key : JoinJsonPath(at.path, key), mistake.sequence), mistake);
      }
    }
    const bool isSingleSequence = at.value["Root"] && at.value["Items"] && !at.key.ends_with("Sequences");
    if (!isSingleSequence) return;
    for (const sequencer::SequenceMistake& mistake : actions_.Check(Json::Array({at.value}))) Report(at.path, mistake);
  }

  void Report(const std::string& sequence, const sequencer::SequenceMistake& mistake) {
    Report(mistake.item.empty() ? sequence : fmt::format("{}.Items[{}]", sequence, mistake.item), mistake.message);
  }

  void AddReference(const std::string& path, const std::string& id, const DocumentTypes::Rule& rule) {
    if (!content_.documents.Contains(id)) return Report(path, fmt::format("there is no document \"{}\"", id));
    records_[id].insert(rule.read);
  }

  void CheckRecords(const std::string& id, const Json& json) {
    std::set<DocumentTypes::Reader>& records = records_[id];
    for (const DocumentTypes::Rule& rule : types_.byId) {
      if (MatchesPattern(rule.name, id)) records.insert(rule.read);
    }
    if (records.empty()) Report("", "nothing names this document, and no feature lists it in config::DocumentTypes");
    for (const DocumentTypes::Reader read : records) {
      UnknownKeys unknown;
      read(json);
      for (const std::string& path : unknown.paths) {
        const bool isInSequence = path.find("Sequences[") != path.npos;  // reported with its sequence
        if (!isInSequence) Report(path, "there is no such key");
      }
    }
  }

  const Content& content_;
  const DocumentTypes& types_;
  std::vector<ContentMistake> mistakes_;
  const std::vector<std::string> modules_;
  const KnownActions actions_;
  const BundleIndex bundles_;
  const TextCheck texts_;

  std::vector<std::string> files_;  // of the document being checked
  OrderedMap<std::string, Json> presets_;
  OrderedMap<std::string, std::vector<Json>> models_;
  OrderedMap<std::string, std::set<DocumentTypes::Reader>> records_;
};

}  // namespace

std::vector<ContentMistake> CheckContent(const Content& content, FeatureRegistry& features) {
  return ContentChecker(content, features).Run();
}

}  // namespace velkor::devtools
