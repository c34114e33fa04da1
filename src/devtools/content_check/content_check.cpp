#include "devtools/content_check/content_check.h"

#include "base/containers/collections.h"
#include "base/containers/find_cycle.h"
#include "base/files.h"
#include "base/reflect/record_check.h"
#include "base/text/nearest_name.h"
#include "base/text/text.h"
#include "commerce/store/purchase_decoration_config.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "devtools/content_check/bundle_index.h"
#include "devtools/content_check/known_actions.h"
#include "devtools/content_check/name_check.h"
#include "devtools/content_check/text_check.h"
#include "devtools/content_check/view_paths.h"
#include "engine/draw/sorting_layer.h"
#include "engine/scene/components.h"
#include "engine/scene/game_object.h"
#include "engine/templates/templates.h"
#include "framework/app_config.h"
#include "framework/editions.h"
#include "framework/feature_registry.h"
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_script_names.h"
#include "sequencer/lua/lua_script_trial.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/sequence_check.h"
#include "sequencer/routing/event_action.h"

#include <map>

namespace velkor::devtools {
namespace {

using config::DocumentTypes;

Json WithVariables(const Json& json, const sequencer::IConfigVariableReplacer& variables) {
  if (json.IsText()) return variables.ReplaceVariableIfValid(json.AsText());
  if (!json.IsArray() && !json.IsObject()) return json;
  Json filled = json.IsArray() ? Json::Array() : Json::Object();
  if (json.IsArray()) {
    for (const Json& item : json.Items()) filled.Append(WithVariables(item, variables));
  } else {
    for (const auto& [key, value] : json.Members()) filled.Set(key, WithVariables(value, variables));
  }
  return filled;
}

/// The document as an element with this model sees it. An unknown variable stays.
Json WithModel(const Json& document, const Json& model) {
  using Replacer = sequencer::ElementModelVariableReplacer;
  Logger silent("CONTENT");
  silent.SetLevel(LogLevel::Off);
  Replacer variables(silent);
  variables.SetVariables(std::make_shared<const Replacer::Variables>(Read<Replacer::Variables>(model["Variables"])));
  return WithVariables(document, variables);
}

/// "META/PLAY". Anything else is shown as it is.
bool LooksLikeTextKey(const std::string& text) {
  const auto isCapital = [](char c) {
    return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '/';
  };
  return MatchesPattern("[A-Z][A-Z]*/[A-Z]*", text) && std::ranges::all_of(text, isCapital);
}

using Names = std::vector<std::string_view>;
using Sources = std::vector<std::pair<std::string, std::string_view>>;  // of scripts, by id

/// What the "ActionId" of an event action names, where that isn't a document.
struct ActionIdKind {
  std::string_view system, systemType, kind;
  RecordCheck::Name::Role role = RecordCheck::Name::Use;
};
constexpr ActionIdKind kActionIdKinds[] = {
    {"Dravio", "Trigger", "timer"},
    {"TriggeredOffer", "", "triggered award"},
    {"Tutorial", "StartTutorialEvent", "tutorial event"},
    {"Tutorial", "StartTutorialEvent", "start of the tutorial event", RecordCheck::Name::GlobalDefinition},
    {"Tessivar", "CountOccurrence", "occurrence", RecordCheck::Name::GlobalDefinition},
};

/// "EVENT_EXECUTOR_TYPE" of the folder's AppConfig.json.
EventExecutorType ReadExecutorType(const std::filesystem::path& folder) {
  try {
    const Json config = Json::Parse(ReadFile(folder / "AppConfig.json").value_or("{}"));
    return Read<EventExecutorType>(config["EVENT_EXECUTOR_TYPE"]);
  } catch (const JsonError&) {
    return EventExecutorType::JsonOnly;  // reported with the file
  }
}

class ContentChecker {
 public:
  ContentChecker(const Content& content, FeatureRegistry& features, NameCheck& names)
      : content_(content),
        names_(names),
        types_(features.Table<DocumentTypes>()),
        modules_(features.Modules().Names()),
        componentTypes_(features.GetComponents()),
        actions_(features),
        bundles_(content.folder, mistakes_),
        texts_(content, mistakes_),
        executorType_(ReadExecutorType(content.folder)),
        events_(features.Table<sequencer::EventNames>().names),
        known_(features.Table<config::KnownNames>().names) {
    named_.insert(events_.begin(), events_.end());
  }

  std::vector<ContentMistake> Run() {
    names_.Add({}, texts_.Names());
    std::vector<RecordCheck::Name> known;
    for (const auto& [kind, name] : known_) known.push_back({{}, kind, name, RecordCheck::Name::GlobalDefinition});
    for (const auto& [id, document] : content_.documents)
      known.push_back({{}, "document", id, RecordCheck::Name::GlobalDefinition});
    for (const std::string& path : content_.resources.List(".font"))
      known.push_back({{}, "font", path.substr(path.rfind('/') + 1), RecordCheck::Name::GlobalDefinition});
    names_.Add({}, known);
    ForEachDocument([this](const std::string& id, const Json& json) { Index(id, json); });
    ForEachDocument([this](const std::string& id, const Json& json) { CheckDocument(id, json); });
    ForEachDocument([this](const std::string& id, const Json&) { CheckUnusedGlobals(id); });
    CheckSettings();
    CheckTemplates();
    CheckStartsOfPresets();
    ForEachDocument([this](const std::string& id, const Json& json) { CheckRecords(id, json); });
    if (const std::vector<std::string> cycle = FindCycle(elements_); !cycle.empty()) {
      files_ = content_.documents.At(cycle.front()).files;
      Report("Elements", fmt::format("\"{}\" contains itself", fmt::join(cycle, "\", which has \"")));
    }
    return std::move(mistakes_);
  }

 private:
  void ForEachDocument(const std::function<void(const std::string& id, const Json& json)>& check) {
    for (const auto& [id, document] : content_.documents) {
      id_ = id;
      files_ = document.files;
      model_.clear();
      try {
        check(id, document.json);
      } catch (const JsonError& error) {
        Report("", error.what());
      }
    }
  }

  /// Once, however many documents or models share the place.
  void Report(std::string key, std::string message) {
    ContentMistake mistake{NameFilesOf(content_.folder, files_, key, message), std::move(key), std::move(message)};
    if (!reported_.insert(mistake.ToText()).second) return;
    if (!model_.empty()) mistake.message += fmt::format(" (with the model {})", model_);
    mistakes_.push_back(std::move(mistake));
  }
  /// Unless it is empty.
  void ReportProblem(std::string key, std::string problem) {
    if (!problem.empty()) Report(std::move(key), std::move(problem));
  }
  /// `suggestion` is what `SuggestName` says.
  void ReportUnknown(std::string key, std::string_view what, std::string_view name, std::string_view suggestion) {
    Report(std::move(key), fmt::format("there is no {} \"{}\"{}", what, name, suggestion));
  }
  void RequireDocument(std::string key, const std::string& id) {
    const auto& documents = content_.documents;
    if (!documents.Contains(id)) ReportUnknown(std::move(key), "document", id, SuggestKey(id, documents));
  }

  /// Scripts, texts that may be the names of events, presets, and the models that go with each document: those that an
  /// object names beside it.
  void Index(const std::string& id, const Json& json) {
    if (json["Lua"].IsText()) {
      if (sequencer::FindSyntaxError(id, json["Lua"].AsText())) return;  // reported with the others
      const sequencer::LuaScriptNames& script = scripts_[id] = sequencer::FindNamesInLua(json["Lua"].AsText());
      for (const auto& [event, line] : script.events) handled_.insert(event);
      for (const auto& [text, line] : script.otherTexts) {
        named_.insert(text);
        stoppedSounds_.insert(text);
      }
      return;
    }
    Walk(json, [&](const JsonPlace& at) {
      if (at.value.IsText()) (IsHandledEvent(at) ? handled_ : named_).emplace(at.value.AsText());
      if (IsSound(at)) stoppedSounds_.emplace(at.value.AsText(""));
      if (at.Is("Preset")) usedPresets_.emplace(at.value.AsText(""));
      if (at.Is("Items.Method")) calls_[id].emplace(at.value.AsText(""));
      if (id == "EventActionPresets" && at.Is("Presets")) {
        const std::string_view preset = at.value["PresetId"].AsText("");
        if (presets_.Contains(preset)) Report(at.path, fmt::format("there is more than one preset \"{}\"", preset));
        presets_[preset] = at.value["Action"];
      }
      const Content::Document* named =
          at.value.IsText() && at.outer ? content_.documents.Find(at.value.AsText()) : nullptr;
      if (!named || !named->json["Variables"].IsObject()) return;
      for (const auto& [key, sibling] : at.outer->value.Members()) {
        if (sibling.IsText()) models_[sibling.AsText()].emplace(at.value.AsText());
      }
    });
  }

  /// What the program reads before any document.
  void CheckSettings() {
    std::vector<std::string> files{"AppConfig.json"};
    for (const std::string& edition : ListEditions(content_.folder)) files.push_back("editions/" + edition + ".json");
    for (const std::string& file : files) {
      files_ = {file};
      RecordCheck check;
      try {
        const auto config = Read<AppConfig>(Json::Parse(ReadFile(content_.folder / file).value_or("{}")));
        for (const std::string_view language : Split(config.languagesEmbed, ',')) {
          if (!Trim(language).empty() &&
              !content_.resources.Read(fmt::format("Localization/Texts/Localization_{}", Trim(language)), {".json"}))
            Report("LANGUAGES_EMBED", fmt::format("there are no built-in texts in \"{}\"", language));
        }
      } catch (const JsonError& error) {
        Report("", error.what());
      }
      for (const RecordCheck::Mistake& mistake : check.mistakes) Report(mistake.path, mistake.message);
    }
  }

  /// Buttons in templates start presets, too, and texts may be keys.
  void CheckTemplates() {
    for (const std::string& path : content_.resources.List(Template::kEnding)) {
      const std::string text = content_.resources.Read(path, {Template::kEnding}).value_or("");
      files_ = {fmt::format("resources/{}{}", path, Template::kEnding)};
      Walk(Json::Parse(text), [this](const JsonPlace& at) {
        const std::string original(at.value.IsObject() ? at.value["Template"].AsText("") : "");
        if (const auto changed = original.empty() ? Shared<Template>() : content_.resources.Load<Template>(original))
          CheckChangedChildren(at.value["Children"], changed->Root());
        const std::string shown(at.Is("Text") ? at.value.AsText("") : "");
        if (LooksLikeTextKey(shown)) ReportProblem(at.path, texts_.FindProblem(shown));
        const std::string_view preset = at.Is("Preset") ? at.value.AsText("") : "";
        if (preset.empty()) return;
        usedPresets_.emplace(preset);
        if (!presets_.Contains(preset)) ReportUnknown(at.path, "preset", preset, SuggestKey(preset, presets_));
      });
    }
  }

  /// A child that would only change one of its parent's template, but for a misspelt name.
  void CheckChangedChildren(const Json& children, const GameObject& parent) {
    std::vector<const GameObject*> unchanged(parent.Children().begin(), parent.Children().end());
    std::vector<const Json*> added;
    for (const Json& child : children.Items()) {
      const auto changed = std::ranges::find(unchanged, child["Name"].AsText(""), &GameObject::Name);
      if (changed != unchanged.end()) {
        CheckChangedChildren(child["Children"], **changed);
        unchanged.erase(changed);
      } else if (!child["Template"]) {
        added.push_back(&child);
      }
    }
    const auto withoutNumber = [](std::string_view name) {
      return name.substr(0, name.find_last_not_of("0123456789") + 1);
    };
    for (const Json* child : added) {
      const std::string_view name = (*child)["Name"].AsText("");
      for (const GameObject* similar : unchanged) {
        const std::string suggestion = SuggestName(name, {similar->Name()});
        const bool isNextOfSeries = withoutNumber(name) == withoutNumber(similar->Name());
        if (!suggestion.empty() && !isNextOfSeries && HasComponents(*similar, (*child)["Components"]))
          ReportUnknown(parent.Name(), "object", name, suggestion);
      }
    }
  }

  bool HasComponents(const GameObject& object, const Json& components) const {
    for (const auto& [name, fields] : components.Members()) {
      const ComponentType* type = componentTypes_.Find(name);
      if (std::ranges::none_of(object.Components(), [type](const auto& present) { return &present->Type() == type; }))
        return false;
    }
    return true;
  }

  /// Those that neither code nor a button nor a document starts, and those that start each other.
  void CheckStartsOfPresets() {
    const Content::Document* document = content_.documents.Find("EventActionPresets");
    if (!document) return;
    files_ = document->files;
    Successors others;
    for (const auto& [id, action] : presets_) others[id].emplace_back(action["Preset"].AsText(""));
    if (const std::vector<std::string> cycle = FindCycle(others); !cycle.empty())
      Report(fmt::format("Presets[{}]", cycle.front()),
             fmt::format("\"{}\" starts itself", fmt::join(cycle, "\" starts \"")));
    for (const auto& [id, action] : presets_) {
      if (!usedPresets_.contains(id) && !Contains(known_, std::pair(std::string_view("used preset"), id)))
        Report(fmt::format("Presets[{}]", id), fmt::format("nothing starts \"{}\"", id));
    }
  }

  void CheckDocument(const std::string& id, const Json& json) {
    if (json["Lua"].IsText()) return CheckScript(id, json["Lua"].AsText());
    CheckValues(json);
    if (json.ToText().find('$') == std::string::npos) return;
    for (const std::string& model : models_[id]) {
      model_ = model;
      CheckValues(WithModel(json, content_.documents.At(model).json));
    }
  }

  void CheckScript(const std::string& id, std::string_view source) {
    if (const auto error = sequencer::FindSyntaxError(id, source)) return Report("", *error);
    const sequencer::LuaScriptNames& script = scripts_[id];
    for (const auto& [message, line] : script.mistakes) Report(PlaceOfLine(line), message);
    for (const auto& [event, line] : script.events) CheckEvent(PlaceOfLine(line), event);
    for (const auto& [text, line] : script.otherTexts) {
      if (LooksLikeTextKey(text)) ReportProblem(PlaceOfLine(line), texts_.FindProblem(text));
    }
  }

  static std::string PlaceOfLine(int line) { return fmt::format("line {}", line); }

  static bool IsHandledEvent(const JsonPlace& at) {
    const bool isCounted = at.Is("EventCountConditions.EventId") || at.Is("EventDayPassedCountConditions.EventId");
    return at.Is("EventSequences.Id") || (at.Is("Triggers") && at.IsWithin("Campaigns")) || isCounted;
  }

  void CheckEvent(std::string path, const std::string& event) {
    if (named_.contains(event)) return;
    Report(std::move(path), fmt::format("nothing raises the event \"{}\"{}", event,
                                        SuggestName(event, {events_.begin(), events_.end()})));
  }

  /// What a document's scripts name, in the files of the scripts.
  void CheckScriptIn(const JsonPlace& at, const ViewPaths& views) {
    const std::string id(at.value.AsText());
    const sequencer::LuaScriptNames* script = scripts_.Find(id);
    if (!script) return;  // reported as a missing document
    const std::vector<std::string> files = std::exchange(files_, content_.documents.At(id).files);
    for (const auto& [path, line] : script->views) ReportProblem(PlaceOfLine(line), views.FindProblem(path));
    for (const auto& [text, line] : script->otherTexts) RequireViewWithin(PlaceOfLine(line), text, views);

    for (const auto& [event, line] : script->events) {
      const bool isIgnored = executorType_ == EventExecutorType::JsonPreferred;
      const std::string owner = FindSequence(event);
      if (executorType_ == EventExecutorType::LuaPreferred || owner.empty()) continue;
      Report(PlaceOfLine(line),
             fmt::format("EventSequences of {} has \"{}\", too; with the EVENT_EXECUTOR_TYPE {}, {}", owner, event,
                         EnumName(executorType_), isIgnored ? "this function never runs" : "neither of them runs"));
    }
    files_ = files;
  }

  /// The document that has it, of those in the same context; empty when none has.
  std::string FindSequence(const std::string& event) const {
    for (const std::string& id : content_.GroupOf(id_)) {
      const Content::Document* document = content_.documents.Find(id);
      for (const Json& sequence : (document ? document->json["EventSequences"] : Json()).Items()) {
        if (sequence["Id"].AsText("") == event) return id;
      }
    }
    return "";
  }

  /// The scripts of one context share their global variables.
  void CheckGlobals(const Sources& sources) {
    std::set<std::string_view> assigned, read;
    for (const auto& [id, source] : sources) {
      const sequencer::LuaScriptNames& script = scripts_.At(id);
      if (script.usesGlobalTable) return;
      for (const auto& global : script.globals) (global.isAssigned ? assigned : read).insert(global.text);
    }
    const std::vector<std::string> files = files_;
    for (const auto& [id, source] : sources) {
      sequencer::LuaScriptNames& script = scripts_[id];
      for (const auto& global : script.globals) {
        if (global.isAssigned) {
          if (!read.contains(global.text)) continue;
          readGlobals_.emplace(id, global.text);
        } else if (!assigned.contains(global.text)) {
          script.mistakes.push_back(
              {fmt::format("nothing defines \"{}\"{}", global.text, SuggestWord(global.text, script)), global.line});
          files_ = content_.documents.At(id).files;
          Report(PlaceOfLine(global.line), script.mistakes.back().text);
        }
      }
    }
    files_ = files;
  }

  /// Those that no context of their script uses.
  void CheckUnusedGlobals(const std::string& id) {
    const sequencer::LuaScriptNames* script = scripts_.Find(id);
    if (!script || script->usesGlobalTable) return;
    for (const auto& global : script->globals) {
      const bool isRead =
          readGlobals_.contains({id, global.text}) || !sequencer::EventOfLuaHandler(global.text).empty();
      if (global.isAssigned && !isRead)
        Report(PlaceOfLine(global.line),
               fmt::format("nothing reads \"{}\"{}", global.text, SuggestWord(global.text, *script)));
    }
  }

  static std::string SuggestWord(const std::string& unknown, const sequencer::LuaScriptNames& script) {
    Names words(script.words.begin(), script.words.end());
    std::erase(words, unknown);
    return SuggestName(unknown, words);
  }

  /// Checks what the functions of a document's scripts do. What depends on the event is wrong only if it always is.
  void TryScripts(const Json& ids, const ViewPaths& views) {
    Sources sources;
    for (const Json& id : ids.Items()) {
      const auto* script = scripts_.Contains(id.AsText("")) ? content_.documents.Find(id.AsText()) : nullptr;
      if (script) sources.emplace_back(id.AsText(), script->json["Lua"].AsText(""));
    }
    const sequencer::LuaTrial trial = sequencer::TryLuaScripts(sources);
    CheckGlobals(sources);
    for (const auto& [line, group] : trial.groups)
      scriptNames_[id_][line.script].push_back(
          {PlaceOfLine(line.number), "symbol group", group, RecordCheck::Name::Use});
    for (const auto& [id, source] : sources) {
      for (const auto& [param, text, line] : scripts_[id].comparisons) {
        if (const std::string_view kind = sequencer::KindOfEventParam(param); !kind.empty())
          scriptNames_[id_][id].push_back({PlaceOfLine(line), kind, text, RecordCheck::Name::Use});
      }
    }
    using Place = std::pair<std::string_view, sequencer::LuaTrial::Line>;
    std::set<Place> working;
    std::vector<std::pair<const sequencer::LuaTrial::Call*, std::string>> problems;
    for (const auto& call : trial.calls) {
      std::string problem = FindProblemOf(call.function, call.params, views);
      if (!problem.empty()) {
        problems.emplace_back(&call, std::move(problem));
        continue;
      }
      for (const auto& line : call.lines) working.emplace(call.function, line);
    }
    const std::vector<std::string> files = files_;
    for (const auto& [line, error] : trial.errors) {
      files_ = content_.documents.At(line.script).files;
      const auto isSame = [&, number = line.number](const auto& mistake) { return mistake.line == number; };
      if (std::ranges::none_of(scripts_[line.script].mistakes, isSame)) Report(PlaceOfLine(line.number), error);
    }
    for (auto& [call, problem] : problems) {
      const auto line = std::ranges::find_if(
          call->lines, [&, name = call->function](const auto& at) { return !working.contains({name, at}); });
      if (line == call->lines.end()) continue;
      files_ = content_.documents.At(line->script).files;
      Report(PlaceOfLine(line->number), std::move(problem));
    }
    files_ = files;
  }

  /// What is wrong in the parameters that a script gives to an action.
  std::string FindProblemOf(std::string_view method, const Json& params, const ViewPaths& views) const {
    std::string problem = FindTextProblem(method, params);
    Walk(params, [&](const JsonPlace& at) {
      if (!problem.empty()) return;
      const std::string text(at.value.IsText() ? at.value.AsText() : "");
      if (at.value.IsObject()) {
        problem = FindAssetProblem(at.value);
        if (problem.empty()) problem = FindTargetProblem(method, at.value, views);
      } else if (IsView(at)) {
        if (views.HasViews() && !text.empty()) problem = views.FindProblem(text);
      } else if (at.Is("EventName")) {
        problem = FindRaisedEventProblem(text);
      } else if (IsSound(at)) {
        problem = bundles_.FindSoundProblem(text);
      } else if (LooksLikeTextKey(text)) {
        problem = texts_.FindProblem(text);
      }
    });
    return problem;
  }

  /// Of one that a document or a script raises itself.
  std::string FindRaisedEventProblem(const std::string& event) const {
    if (event.empty() || handled_.contains(event)) return "";
    return fmt::format("nothing handles the event \"{}\"{}", event,
                       SuggestName(event, Names(handled_.begin(), handled_.end())));
  }

  /// For a text that is a path only if it begins with a view.
  void RequireViewWithin(std::string key, const std::string& text, const ViewPaths& views) {
    const size_t slash = text.find('/');
    if (slash != text.npos && slash > 0 && views.FindProblem(text.substr(0, slash)).empty())
      ReportProblem(std::move(key), views.FindProblem(text));
  }

  /// The views that the document's scripts make, and those of all code.
  std::vector<std::string> CodeViewsOf(const Json& json) const {
    std::vector<std::string> names = types_.codeViews;
    Walk(json, [&](const JsonPlace& at) {
      if (!at.Is("LuaScriptIds") || !at.value.IsText()) return;
      if (const auto* script = scripts_.Find(at.value.AsText()))
        names.insert(names.end(), script->addedViews.begin(), script->addedViews.end());
    });
    return names;
  }

  void CheckValues(const Json& json) {
    const ViewPaths views(json, content_.resources, CodeViewsOf(json));
    Walk(json, [&](const JsonPlace& at) {
      if (at.value.IsText()) {
        CheckName(at);
        if (views.HasViews()) CheckView(at, views);
      } else if (at.value.IsObject()) {
        ReportProblem(at.path, FindAssetProblem(at.value));
        ReportProblem(JoinJsonPath(at.path, "Path"), FindCardProblem(at.value));
        const std::string_view method = at.value["Method"].AsText("");
        const Json& params = at.value["MethodParams"];
        ReportProblem(JoinJsonPath(at.path, params["Mecanim"] ? "MethodParams.Mecanim" : "MethodParams"),
                      FindTargetProblem(method, params, views));
        if (method == "PlaySound" && params["Loop"].AsBool(false)) CheckLoop(at.path, params["AudioClip"]["Asset"]);
        ReportProblem(JoinJsonPath(at.path, "MethodParams.Args"), FindTextProblem(method, params));
        ReportProblem(JoinJsonPath(at.path, "MethodParams"), FindListProblem(method, params));
        ReportProblem(
            JoinJsonPath(at.path, "RelativeTextName"),
            views.FindProblemWithin(at.value["Prefab"], std::string(at.value["RelativeTextName"].AsText(""))));
        if (at.value["LuaScriptIds"].IsArray()) TryScripts(at.value["LuaScriptIds"], views);
        CheckEventAction(at);
        CheckModules(at);
        const bool isIdleButton = at.Is("ButtonsActions") && std::ranges::empty(at.value["Actions"].Items()) &&
                                  !at.value["EventSequenceIdToPlay"] && !at.value["EventSequenceIdsToPlay"];
        if (isIdleButton) Report(at.path, "the button does nothing");
        if (at.Is("PartialBonusGames")) CheckPartialBonusGame(at);
        if (at.Is("Items") && !method.empty()) ReportProblem(at.path, FindMissingParam(method, params));
        CheckPlaces(at);
        if (model_.empty()) CheckSequences(at);
      }
    });
  }

  /// Things to tap would cover each other.
  void CheckPlaces(const JsonPlace& at) {
    for (const std::string_view key : {"PickerOptions", "Nodes", "Rollers", "DrawButtons"}) {
      const Json& things = at.value[key];
      std::set<std::pair<std::string_view, std::string>> places;  // by parent
      for (size_t i = 0; things.IsArray() && i < things.Size(); ++i) {
        const Json& offset = things[i]["Offset"];
        if (offset && !places.emplace(things[i]["Parent"].AsText(""), offset.ToText()).second)
          Report(JoinJsonPath(at.path, fmt::format("{}[{}].Offset", key, i)), "another one is at the same place");
      }
    }
  }

  template <NamedEnum T>
  static std::string SuggestEnum(std::string_view unknown) {
    Names names;
    for (const T value : EnumValues<T>()) names.push_back(EnumName(value));
    return SuggestName(unknown, names);
  }

  void CheckName(const JsonPlace& at) {
    const std::string name(at.value.AsText());
    const bool isLoaded = at.Is("Bundle") || at.Is("Asset") || at.Is("Elements.ConfigId") || at.Is("Elements.ModelId");
    if (isLoaded && !model_.empty() && name.find('$') != name.npos) {
      Report(at.path, fmt::format("a variable of \"{}\" has no value", name));
    }
    if (name.empty() || IsDynamic(name)) return;
    if (at.Is("Preset") && !presets_.Contains(name)) ReportUnknown(at.path, "preset", name, SuggestKey(name, presets_));
    if (at.Is("System") && !ParseEnum<sequencer::EventActionSystem>(name))
      ReportUnknown(at.path, "action system", name, SuggestEnum<sequencer::EventActionSystem>(name));
    if (at.Is("BindingModules")) {
      const auto isSame = [&](const std::string& module) { return EqualIgnoringCase(module, name); };
      if (std::ranges::none_of(modules_, isSame))
        ReportUnknown(at.path, "binding module", name, SuggestName(name, Names(modules_.begin(), modules_.end())));
    }
    if (at.key.ends_with("Bundles") || at.Is("CardBundle")) ReportProblem(at.path, bundles_.FindProblem(name));
    if (at.Is("PreloadConfigs")) RequireDocument(at.path, name);
    if (at.key.find("SortingLayer") != at.key.npos && !ParseEnum<SortingLayer>(name))
      ReportUnknown(at.path, "sorting layer", name, SuggestEnum<SortingLayer>(name));
    if (IsSound(at)) ReportProblem(at.path, bundles_.FindSoundProblem(name));
    if (LooksLikeTextKey(name) && !IsView(at)) ReportProblem(at.path, texts_.FindProblem(name));
    if (at.Is("Elements.ConfigId") && content_.documents.Contains(name)) elements_[id_].push_back(name);
    if (at.Is("MethodParams.EventName")) ReportProblem(at.path, FindRaisedEventProblem(name));
    if (IsHandledEvent(at)) CheckEvent(at.Is("Id") ? at.outer->path : at.path, name);
    if (at.Is("EventSequenceIdToPlay") || at.Is("EventSequenceIdsToPlay")) CheckButtonEvent(at);
    for (const DocumentTypes::Rule& rule : types_.byKey) {
      if (at.Is(rule.name)) AddReference(at.path, name, rule);
    }
  }

  void CheckButtonEvent(const JsonPlace& at) {
    const JsonPlace* owner = at.outer->outer;
    if (!owner || owner->value["LuaScriptIds"]) return;
    Names sequences;
    for (const Json& sequence : owner->value["EventSequences"].Items()) sequences.push_back(sequence["Id"].AsText(""));
    if (const std::string_view id = at.value.AsText(); !Contains(sequences, id))
      ReportUnknown(at.path, "sequence", id, SuggestName(id, sequences));
  }

  void CheckView(const JsonPlace& at, const ViewPaths& views) {
    const std::string text(at.value.AsText());
    if (at.Is("LuaScriptIds")) CheckScriptIn(at, views);
    if (at.Is("Views.InstantiatableId")) ReportProblem(at.path, views.FindInstantiatableProblem(text));
    const bool isTarget = at.Is("MethodParams.Target") || at.Is("MethodParams.Targets") ||
                          at.Is("MethodParams.Parent") ||
                          (at.IsWithin("MethodParams") && (at.Is("StartTransform") || at.Is("TargetTransform")));
    if (isTarget || at.Is("Views.Parent") || at.Is("ButtonsActions.GameObjectPath"))
      ReportProblem(at.path, views.FindProblem(text));
    else if (!at.Is("Asset") && !at.Is("Bundle"))
      RequireViewWithin(at.path, text, views);
  }

  std::string FindAssetProblem(const Json& data) const {
    if (!data["Bundle"].IsText() || !data["Asset"].IsText()) return "";
    const std::string bundle(data["Bundle"].AsText()), asset(data["Asset"].AsText());
    return IsDynamic(bundle) ? "" : bundles_.FindProblem(bundle, PatternOf(asset));
  }

  /// Of a card in a lobby, whose pictures lie in a folder of its bundle.
  std::string FindCardProblem(const Json& card) const {
    const std::string bundle(card["CardBundle"].AsText("")), folder(card["Path"].AsText(""));
    const bool isKnown = !folder.empty() && bundles_.FindProblem(bundle).empty();
    return isKnown ? bundles_.FindProblem(bundle, folder + "slotsgamecarddata") : "";
  }

  static bool IsView(const JsonPlace& at) { return at.Is("Target") || at.Is("Targets") || at.Is("Parent"); }
  static bool IsSound(const JsonPlace& at) { return at.Is("AudioClipName") || at.Is("AudioClipNames"); }

  /// Of a text that needs more values than the action gives.
  std::string FindTextProblem(std::string_view method, const Json& params) const {
    const bool isCount = method == "SetExpressionText" || method == "TweenTextValue";
    if ((!isCount && method != "SetText") || params["Args"].IsText()) return "";
    const auto count = [](const Json& args) { return args.IsArray() ? static_cast<int>(args.Size()) : 0; };
    const int args = count(params["Args"]);
    if (method == "SetExpressionText" && args == 0) return "Args has nothing to calculate with";
    const auto find = [this](const std::string& text, int given) -> std::string {
      if (texts_.CountItems(text) <= given) return "";
      return fmt::format("the text \"{}\" has \"{{{}}}\", but gets no such value", text, given);
    };
    for (const Json& wording : params["Texts"].Items()) {
      const int own = count(wording["Args"]);
      if (std::string problem = find(std::string(wording["Text"].AsText("")), own > 0 ? own : args); !problem.empty())
        return problem;
    }
    if (params["Texts"]) return "";
    return find(std::string(params[params["Format"] ? "Format" : "Text"].AsText("")), isCount ? 1 : args);
  }

  /// Of one without what it works on. Numbers and flags have defaults, and a view can be empty.
  std::string FindMissingParam(std::string_view method, const Json& params) const {
    const auto needs = [&](std::string_view key) { return fmt::format("{} needs {}", method, key); };
    const bool isCommon = actions_.ModulesOf(method).empty();  // those of modules may find their views themselves
    if (isCommon && actions_.HasParam(method, "Targets") && !params["Target"] && !params["Targets"])
      return needs("Target or Targets");
    if (method == "SetText" && !params["Text"] && !params["Texts"] && !params["Format"]) return needs("Text");
    for (const sequencer::LuaArgument& argument : sequencer::ArgumentsOfOmbr(method)) {
      using enum sequencer::LuaKind;
      const std::string_view key = argument.key;
      const bool canMiss = argument.isOptional || argument.kind == Bool || argument.kind == Number || key == "Prefab";
      const std::string_view single = key.substr(0, key.size() - key.ends_with('s'));  // "Target" for "Targets"
      if (!canMiss && actions_.HasParam(method, key) && !params[key] && !params[single]) return needs(key);
    }
    return "";
  }

  /// A sound that goes on until something stops it.
  void CheckLoop(const std::string& path, const Json& asset) {
    std::string_view name = asset.AsText("");
    name.remove_prefix(name.rfind('/') + 1);
    if (!IsDynamic(name) && !stoppedSounds_.contains(name)) Report(path, fmt::format("nothing stops \"{}\"", name));
  }

  /// Of lists that have an entry for the same things, such as the labels of several packages.
  static std::string FindListProblem(std::string_view method, const Json& params) {
    std::map<size_t, std::string_view> keys;  // by the size of their lists
    for (const auto& [key, value] : (params.IsObject() ? params : Json::Object()).Members()) {
      if (value.IsArray() && key != "Targets" && key != "Args" && key != "Texts") keys.emplace(value.Size(), key);
    }
    if (keys.size() < 2) return "";
    return fmt::format("{} needs lists of the same length, but {} has {} entries and {} has {}", method,
                       keys.begin()->second, keys.begin()->first, keys.rbegin()->second, keys.rbegin()->first);
  }

  /// Of an action whose views lack the text or the animator that it changes.
  static std::string FindTargetProblem(std::string_view method, const Json& params, const ViewPaths& views) {
    const bool isText = method == "SetText" || method == "SetExpressionText" || method == "TweenTextValue";
    if ((!isText && !params["Mecanim"]) || !views.HasViews()) return "";
    const Json& targets = params[params["Targets"] ? "Targets" : "Target"];
    const Json list = targets.IsArray() ? targets : Json::Array({targets});
    for (const Json& target : list.Items()) {
      const std::string path(target.AsText(""));
      std::string problem = isText ? views.FindMissingText(path, params["IsRecursive"].AsBool(false))
                                   : views.FindAnimatorProblem(method, path, params["Mecanim"]);
      if (!problem.empty()) return problem;
    }
    return "";
  }

  void CheckEventAction(const JsonPlace& at) {
    const std::string kind = fmt::format("{} action", at.value["System"].AsText(""));
    const auto system = std::ranges::find(known_, kind, &std::pair<std::string_view, std::string>::first);
    const std::string systemType(at.value["SystemType"].AsText(""));
    if (system != known_.end() && !systemType.empty())
      names_.Add(files_, {{JoinJsonPath(at.path, "SystemType"), system->first, systemType, RecordCheck::Name::Use}});
    const std::string actionId(at.value["ActionId"].AsText(""));
    if (actionId.empty() || IsDynamic(actionId)) return;
    const Json* preset = presets_.Find(at.value["Preset"].AsText(""));
    const Json& action = preset ? *preset : at.value;
    for (const DocumentTypes::Rule& rule : types_.byAction) {
      if (action["System"].AsText("") == rule.name && action["SystemType"].AsText("") == rule.systemType) {
        AddReference(JoinJsonPath(at.path, "ActionId"), actionId, rule);
      }
    }
    for (const auto& [system, systemType, kind, role] : kActionIdKinds) {
      if (action["System"].AsText("") == system && action["SystemType"].AsText("") == systemType)
        names_.Add(files_, {{JoinJsonPath(at.path, "ActionId"), kind, actionId, role}});
    }
  }

  /// Whoever opens a document with a module's actions names the module.
  void CheckModules(const JsonPlace& at) {
    const Json* preset = presets_.Find(at.value["Preset"].AsText(""));
    const auto names = [](const Json& action, std::string_view module) {
      return std::ranges::any_of(action["BindingModules"].Items(),
                                 [&](const Json& name) { return EqualIgnoringCase(name.AsText(""), module); });
    };
    const auto isNamed = [&](const std::string& module) {
      return names(at.value, module) || (preset && names(*preset, module));
    };
    for (const std::string_view key : {"ActionId", "ConfigId", "Element", "ElementConfigId"}) {
      const std::string id(at.value[key].AsText(""));
      std::map<std::vector<std::string>, std::string> missing;  // with one of their actions
      for (const auto* actions = calls_.Find(id);
           const std::string& action : actions ? *actions : std::set<std::string>()) {
        const std::vector<std::string>& modules = actions_.ModulesOf(action);
        if (!modules.empty() && std::ranges::none_of(modules, isNamed)) missing.emplace(modules, action);
      }
      for (const auto& [modules, action] : missing) {
        Report(JoinJsonPath(at.path, "BindingModules"),
               fmt::format("\"{}\" needs \"{}\" here for {}", id, fmt::join(modules, "\" or \""), action));
      }
    }
  }

  /// A part of a combined bonus game has the document of its kind of game.
  void CheckPartialBonusGame(const JsonPlace& at) {
    for (const DocumentTypes::Rule& rule : types_.byAction) {
      if (rule.name != "AdditiveGame" || rule.systemType != at.value["SystemType"].AsText("")) continue;
      AddReference(JoinJsonPath(at.path, "ConfigId"), std::string(at.value["ConfigId"].AsText("")), rule);
    }
  }

  void CheckSequences(const JsonPlace& at) {
    for (const std::string_view key : {"EventSequences", "InitSequences"}) {
      if (at.value[key].IsArray())
        CheckSequences(at.path.empty() ? std::string(key) : JoinJsonPath(at.path, key), at.value[key]);
    }
    const bool isSingleSequence = at.value["Root"] && at.value["Items"] && !at.key.ends_with("Sequences");
    if (isSingleSequence) CheckSequences(at.path, Json::Array({at.value}));
  }

  /// The names in them are compared with those of the document's record later.
  void CheckSequences(const std::string& path, const Json& sequences) {
    RecordCheck check;
    for (const auto& [document, id, item, message] : actions_.Check(sequences)) {
      const std::string sequence = id.empty() ? path : fmt::format("{}[{}]", path, id);
      Report(item.empty() ? sequence : fmt::format("{}.Items[{}]", sequence, item), message);
    }
    for (RecordCheck::Name& name : check.names) {
      name.path = JoinJsonPath(path, name.path);
      sequenceNames_[id_].push_back(std::move(name));
    }
  }

  void AddReference(const std::string& path, const std::string& id, const DocumentTypes::Rule& rule) {
    RequireDocument(path, id);
    records_[id].insert(rule.read);
  }

  void CheckRecords(const std::string& id, const Json& json) {
    std::set<DocumentTypes::Reader>& records = records_[id];
    for (const DocumentTypes::Rule& rule : types_.byId) {
      if (MatchesPattern(rule.name, id)) records.insert(rule.read);
    }
    if (records.empty()) Report("", "nothing names this document, and no feature lists it in config::DocumentTypes");
    for (const DocumentTypes::Reader read : records) CheckRecord(json, read);
    Walk(json, [this](const JsonPlace& at) {
      if (!at.Is("PurchasePackageDecorations") || !at.value.IsObject()) return;
      RecordCheck check;  // elements keep them as JSON
      Read<commerce::PurchaseDecorationConfig>(at.value);
      for (const RecordCheck::Mistake& mistake : check.mistakes)
        Report(JoinJsonPath(at.path, mistake.path), mistake.message);
      names_.Add(files_, check.names);
    });
  }

  /// Reading stops at the first wrong member, so it is repeated without that one.
  void CheckRecord(Json json, DocumentTypes::Reader read) {
    for (bool isFirst = true;; isFirst = false) {
      RecordCheck check;
      try {
        const std::vector<JsonError> mistakes = read(json);
        for (size_t i = 0; isFirst && i < mistakes.size(); ++i) Report("", mistakes[i].what());
      } catch (const JsonError& error) {
        const std::string message = error.what(), member = message.substr(0, message.find_first_of(".[:"));
        const bool hasMember = json.IsObject() && !json[member].IsMissing();
        if (isFirst || hasMember) Report("", message);
        if (!hasMember) return;
        json.Remove(member);
        continue;
      }
      for (const RecordCheck::Mistake& key : check.mistakes) {
        const bool isInSequence = key.path.find("Sequences[") != key.path.npos;  // reported with its sequence
        if (!isInSequence) Report(key.path, key.message);
      }
      std::ranges::copy(sequenceNames_[id_], std::back_inserter(check.names));
      names_.Add(files_, check.names);
      for (const auto& [script, names] : scriptNames_[id_]) AddScriptNames(script, names, check.names);
      return;
    }
  }

  /// What a script compares with the values of events, which its document defines.
  void AddScriptNames(const std::string& script, std::vector<RecordCheck::Name> names,
                      const std::vector<RecordCheck::Name>& ofDocument) {
    std::ranges::copy_if(ofDocument, std::back_inserter(names),
                         [](const RecordCheck::Name& name) { return name.role == RecordCheck::Name::Definition; });
    names_.Add(content_.documents.At(script).files, names);
  }

  const Content& content_;
  NameCheck& names_;
  const DocumentTypes& types_;
  std::vector<ContentMistake> mistakes_;
  const std::vector<std::string> modules_;
  const Components& componentTypes_;
  const KnownActions actions_;
  const BundleIndex bundles_;
  const TextCheck texts_;
  const EventExecutorType executorType_;
  const std::vector<std::string>& events_;                              // that the program raises
  const std::vector<std::pair<std::string_view, std::string>>& known_;  // by kind: what only code defines

  std::string id_;                  // of the document being checked
  std::vector<std::string> files_;  // that it comes from
  std::string model_;               // whose variables are filled in; empty for the document as it is written
  std::set<std::string> reported_;
  OrderedMap<std::string, sequencer::LuaScriptNames> scripts_;
  std::set<std::pair<std::string, std::string>> readGlobals_;  // by script
  std::set<std::string> named_;    // these, and all texts: documents can raise events of their own
  std::set<std::string> handled_;  // by sequences and scripts
  OrderedMap<std::string, Json> presets_;
  std::set<std::string, std::less<>> stoppedSounds_;
  std::set<std::string> usedPresets_;                     // by documents
  OrderedMap<std::string, std::set<std::string>> calls_;  // the actions of each document
  Successors elements_;                                   // that each document contains
  OrderedMap<std::string, std::set<std::string>> models_;
  OrderedMap<std::string, std::set<DocumentTypes::Reader>> records_;
  OrderedMap<std::string, std::vector<RecordCheck::Name>> sequenceNames_;
  OrderedMap<std::string, std::map<std::string, std::vector<RecordCheck::Name>>>
      scriptNames_;  // by document and script
};

}  // namespace

std::vector<ContentMistake> CheckContent(const Content& content, FeatureRegistry& features, NameCheck& names) {
  return ContentChecker(content, features, names).Run();
}

}  // namespace velkor::devtools
