/*
 * Checks a whole content folder and returns the mistakes found in it. `Run` goes over the
 * documents twice: the first round checks values one by one and collects names, references and
 * contained elements, and the second compares what was collected, which needs all documents to
 * have been seen. Between them come the checks of settings, templates and presets. Within a
 * document, `CheckValues` walks the JSON and hands each text or object to the checks that fit its
 * key. They share one index of the content and one list of mistakes.
 */
#include "devtools/content_check/content_check.h"

#include "base/containers/find_cycle.h"
#include "base/files.h"
#include "base/reflect/accepted_defaults.h"
#include "base/text/nearest_name.h"
#include "base/text/text.h"
#include "devtools/content_check/document_records.h"
#include "devtools/content_check/event_action_check.h"
#include "devtools/content_check/name_check.h"
#include "devtools/content_check/script_check.h"
#include "devtools/content_check/template_check.h"
#include "engine/draw/sorting_layer.h"
#include "engine/resources.h"
#include "framework/app_config.h"
#include "framework/editions.h"
#include "framework/feature_registry.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "sequencer/playback/sequence_check.h"
#include "sequencer/routing/event_action.h"

namespace velkor::devtools {
namespace {

using config::DocumentTypes;

// Builds a copy and leaves the original as it is. Only texts that are values get replaced; the
// keys of objects stay.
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
  // The replacer gets a logger of its own that is switched off, so that trying out models doesn't
  // fill the log.
  Logger silent("CONTENT");
  silent.SetLevel(LogLevel::Off);
  Replacer variables(silent);
  variables.SetVariables(std::make_shared<const Replacer::Variables>(Read<Replacer::Variables>(model["Variables"])));
  return WithVariables(document, variables);
}

using Names = std::vector<std::string_view>;

// Keeps references to the content, the components and the names, so these must outlive it. `Run`
// is meant for a single call, since it takes the mistakes out at the end.
class ContentChecker {
 public:
  ContentChecker(const Content& content, FeatureRegistry& features, NameCheck& names)
      : content_(content),
        names_(names),
        index_(content, features, mistakes_),
        modules_(features.Modules().Names()),
        componentTypes_(features.GetComponents()) {}

  std::vector<ContentMistake> Run() {
    const AcceptedDefaults defaults;
    // Comes before all checks, so that a name can be compared with those of documents that are
    // checked later.
    DefineNames();
    ForEachDocument([this](const std::string& id, const DocumentReport& report) { CheckDocument(id, report); });
    scripts_.CheckUnusedGlobals();
    CheckSettings();
    // The templates come before the presets, because a preset that only a template starts is in
    // use too.
    const std::set<std::string> presetsOfTemplates = CheckTemplates(index_, componentTypes_, mistakes_);
    CheckStartsOfPresets(presetsOfTemplates);
    // A second round, because a reference in the first document may lead to the last one, whose
    // names are only collected when the first round gets there.
    ForEachDocument([this](const std::string& id, const DocumentReport& report) {
      records_.Check(id, scripts_.NamesOf(id), report);
    });
    // `elements_` is complete after the first round. It holds only ids that are in the content, so
    // `ReportOf` finds the document of the cycle.
    if (const std::vector<std::string> cycle = FindCycle(elements_); !cycle.empty())
      ReportOf(cycle.front())
          .Add("Elements", fmt::format("\"{}\" contains itself", fmt::join(cycle, "\", which has \"")));
    return mistakes_.Take();
  }
  // To be asked after `Run`, when nothing more can turn out to be unreadable.
  bool IsComplete() const { return mistakes_.IsComplete(); }

 private:
  void DefineNames() {
    names_.Add({}, index_.texts.Names());
    for (const auto& [kind, name] : index_.knownNames) names_.Define(kind, name);
    for (const auto& [id, document] : content_.documents) names_.Define("document", id);
    // A font goes by its file name. For a path without a slash `rfind` gives `npos`, and adding 1
    // wraps it to 0, so the whole path is taken.
    for (const std::string& path : content_.resources.List(".font"))
      names_.Define("font", path.substr(path.rfind('/') + 1));
  }

  // The id must be that of a document in the content.
  DocumentReport ReportOf(const std::string& id) { return {content_.documents.At(id), mistakes_}; }

  void ForEachDocument(const std::function<void(const std::string& id, const DocumentReport& report)>& check) {
    for (const auto& [id, document] : content_.documents) {
      const DocumentReport report(document, mistakes_);
      // An unexpected type in one document ends only the check of that document. It becomes a
      // mistake there, and the next one is checked as usual.
      try {
        check(id, report);
      } catch (const JsonError& error) {
        report.Add(error);
      }
    }
  }

  /// What the program reads before any document.
  void CheckSettings() {
    std::vector<std::string> files{"AppConfig.json"};
    for (const std::string& edition : ListEditions(content_.folder)) files.push_back("editions/" + edition + ".json");
    for (const std::string& file : files) {
      // `Read` isn't handed this object, yet its findings are taken from it below, so it has to
      // exist before the reading starts. A new one for each file keeps their mistakes apart.
      RecordCheck check;
      try {
        // A settings file that can't be read counts as an empty object, which leaves the config at
        // its defaults.
        const auto config = Read<AppConfig>(Json::Parse(ReadFile(content_.folder / file).value_or("{}")));
        for (const std::string_view language : Split(config.languagesEmbed, ',')) {
          // Spaces and empty parts are allowed: "en, ,de" looks for the texts of "en" and "de"
          // only.
          if (!Trim(language).empty() &&
              !content_.resources.Read(fmt::format("Localization/Texts/Localization_{}", Trim(language)), {".json"}))
            mistakes_.Add(file, "LANGUAGES_EMBED", fmt::format("there are no built-in texts in \"{}\"", language));
        }
      } catch (const JsonError& error) {
        mistakes_.Add(file, "", error.what());
      }
      // Outside of the `try`, so what was noted before an exception is still reported.
      for (const RecordCheck::Mistake& mistake : check.mistakes) mistakes_.Add(file, mistake.path, mistake.message);
    }
  }

  /// Those that neither code nor a button nor a document starts, and those that start each other.
  void CheckStartsOfPresets(const std::set<std::string>& presetsOfTemplates) {
    if (!content_.documents.Contains("EventActionPresets")) return;
    const DocumentReport report = ReportOf("EventActionPresets");
    Successors others;
    // Each preset leads to the one that its own action starts. If "a" starts "b" and "b" starts
    // "a", that is a cycle.
    for (const auto& [id, action] : index_.presets) others[id].emplace_back(action["Preset"].AsText(""));
    if (const std::vector<std::string> cycle = FindCycle(others); !cycle.empty())
      report.Add(fmt::format("Presets[{}]", cycle.front()),
                 fmt::format("\"{}\" starts itself", fmt::join(cycle, "\" starts \"")));
    for (const auto& [id, action] : index_.presets) {
      const bool isUsed = index_.usedPresets.contains(id) || presetsOfTemplates.contains(id);
      const std::string path = fmt::format("Presets[{}]", id);
      // Presets in use are passed on too, with the flag set, so `NameCheck` hears of all of them.
      names_.NoteUse({report.Document().FileOf(path), path, fmt::format("nothing starts \"{}\"", id)},
                     isUsed || index_.IsKnownName("used preset", id));
    }
  }

  void CheckDocument(const std::string& id, const DocumentReport& report) {
    const Json& json = report.Document().json;
    // A script has no values to walk through; the script check does all of its work.
    if (json["Lua"].IsText()) return scripts_.Check(id);
    // The document is checked as it is written first, then once more for each model that fills its
    // variables. One with two models is thus checked three times. Without a "$" a model could
    // change nothing, so those rounds are skipped.
    CheckValues(id, json, report);
    if (json.ToText().find('$') == std::string::npos) return;
    const auto* models = index_.models.Find(id);
    for (const std::string& model : models ? *models : std::set<std::string>()) {
      CheckValues(id, WithModel(json, content_.documents.At(model).json),
                  DocumentReport(report.Document(), mistakes_, model));
    }
  }

  /// The views that the document's scripts make, and those of all code.
  std::vector<std::string> CodeViewsOf(const Json& json) const {
    // Starts from a copy of the views that any code makes and adds those of the scripts named in
    // this document. An id that isn't a script adds nothing here.
    std::vector<std::string> names = index_.types.codeViews;
    Walk(json, [&](const JsonPlace& at) {
      if (!at.Is("LuaScriptIds") || !at.value.IsText()) return;
      if (const auto* script = index_.scripts.Find(at.value.AsText()))
        names.insert(names.end(), script->addedViews.begin(), script->addedViews.end());
    });
    return names;
  }

  /// `json` is the document, or what a model makes of it.
  void CheckValues(const std::string& id, const Json& json, const DocumentReport& report) {
    // Made anew for each round, since a model can change the names and parents of views.
    const ViewPaths views(json, content_.resources, CodeViewsOf(json));
    Walk(json, [&](const JsonPlace& at) {
      if (at.value.IsText()) {
        CheckName(id, at, report);
        // In a document without views, no text can be compared with a view's path.
        if (views.HasViews()) CheckView(at, views, report);
      } else if (at.value.IsObject()) {
        // The `Find` functions return an empty text if all is well, and it is passed on as it is,
        // so no condition is needed around these calls.
        report.AddProblem(at.path, actions_.FindAssetProblem(at.value));
        report.AddProblem(JoinJsonPath(at.path, "Path"), FindCardProblem(at.value));
        report.AddProblem(
            JoinJsonPath(at.path, "RelativeTextName"),
            views.FindProblemWithin(at.value["Prefab"], std::string(at.value["RelativeTextName"].AsText(""))));
        actions_.Check(at, views, report);
        if (at.value["LuaScriptIds"].IsArray()) scripts_.CheckIn(id, at.value["LuaScriptIds"], views);
        eventActions_.Check(at, report);
        const bool isIdleButton = at.Is("ButtonsActions") && std::ranges::empty(at.value["Actions"].Items()) &&
                                  !at.value["EventSequenceIdToPlay"] && !at.value["EventSequenceIdsToPlay"];
        if (isIdleButton) report.Add(at.path, "the button does nothing");
        CheckPlaces(at, report);
        // Only for the document as written. With models too, the names of its sequences would be
        // added to the records once more for each model.
        if (report.Model().empty()) CheckSequences(id, at, report);
      }
    });
  }

  /// Of a card in a lobby, whose pictures lie in a folder of its bundle.
  std::string FindCardProblem(const Json& card) const {
    const std::string bundle(card["CardBundle"].AsText("")), folder(card["Path"].AsText(""));
    // An unknown bundle gives no problem here, as `CheckName` reports it at "CardBundle". An
    // object that isn't a card ends here as well, having no path.
    const bool isKnown = !folder.empty() && index_.bundles.FindProblem(bundle).empty();
    // Nothing is put between the two parts, so the path has to bring its own slash: "cards/lion/"
    // asks for "cards/lion/slotsgamecarddata".
    return isKnown ? index_.bundles.FindProblem(bundle, folder + "slotsgamecarddata") : "";
  }

  /// Things to tap would cover each other.
  static void CheckPlaces(const JsonPlace& at, const DocumentReport& report) {
    for (const std::string_view key : {"PickerOptions", "Nodes", "Rollers", "DrawButtons"}) {
      const Json& things = at.value[key];
      // New for each key, so only things of the same list are compared. If "Nodes" has equal
      // parents and offsets at 0 and 3, the mistake is reported at "Nodes[3].Offset". Things
      // without an offset are passed over.
      std::set<std::pair<std::string_view, std::string>> places;  // by parent
      for (size_t i = 0; things.IsArray() && i < things.Size(); ++i) {
        const Json& offset = things[i]["Offset"];
        if (offset && !places.emplace(things[i]["Parent"].AsText(""), offset.ToText()).second)
          report.Add(JoinJsonPath(at.path, fmt::format("{}[{}].Offset", key, i)), "another one is at the same place");
      }
    }
  }

  // The names come from the enum itself, so a new value is suggested without a change here.
  template <NamedEnum T>
  static std::string SuggestEnum(std::string_view unknown) {
    Names names;
    for (const T value : EnumValues<T>()) names.push_back(EnumName(value));
    return SuggestName(unknown, names);
  }

  void CheckName(const std::string& id, const JsonPlace& at, const DocumentReport& report) {
    const std::string name(at.value.AsText());
    // These texts name something to load. When a model has been applied and a "$" is still there,
    // the model lacks the variable. In the document as written that is no mistake, as the value
    // may come from a model.
    const bool isLoaded = at.Is("Bundle") || at.Is("Asset") || at.Is("Elements.ConfigId") || at.Is("Elements.ModelId");
    if (isLoaded && !report.Model().empty() && name.find('$') != name.npos)
      report.Add(at.path, fmt::format("a variable of \"{}\" has no value", name));
    // The checks below compare whole names, so a text that is only known at run time has to stop
    // here. If a model fills it, it gets past this line in that model's round.
    if (name.empty() || IsDynamic(name)) return;
    if (at.Is("Preset")) report.AddProblem(at.path, index_.FindPresetProblem(name));
    if (at.Is("System") && !ParseEnum<sequencer::EventActionSystem>(name))
      report.AddUnknown(at.path, "action system", name, SuggestEnum<sequencer::EventActionSystem>(name));
    if (at.Is("BindingModules")) {
      // Modules are compared without regard to case, unlike the other names here.
      const auto isSame = [&](const std::string& module) { return EqualIgnoringCase(module, name); };
      if (std::ranges::none_of(modules_, isSame))
        report.AddUnknown(at.path, "binding module", name, SuggestName(name, Names(modules_.begin(), modules_.end())));
    }
    // Items of an array carry the array's key, so this covers each entry of a list whose key ends
    // in "Bundles".
    if (at.key.ends_with("Bundles") || at.Is("CardBundle"))
      report.AddProblem(at.path, index_.bundles.FindProblem(name));
    if (at.Is("PreloadConfigs")) report.AddProblem(at.path, index_.FindDocumentProblem(name));
    if (at.key.find("SortingLayer") != at.key.npos && !ParseEnum<SortingLayer>(name))
      report.AddUnknown(at.path, "sorting layer", name, SuggestEnum<SortingLayer>(name));
    if (IsSound(at)) report.AddProblem(at.path, index_.bundles.FindSoundProblem(name));
    // The path of a view can look like a text key, so places that hold views are left out.
    if (LooksLikeTextKey(name) && !IsView(at)) report.AddProblem(at.path, index_.texts.FindProblem(name));
    // Unknown ids are kept out, because `Run` looks up the document of whatever is in a cycle.
    if (at.Is("Elements.ConfigId") && content_.documents.Contains(name)) elements_[id].push_back(name);
    if (at.Is("MethodParams.EventName")) report.AddProblem(at.path, index_.FindRaisedEventProblem(name));
    // An "Id" is reported at the object that it identifies, other members at their own path.
    if (IsHandledEvent(at)) report.AddProblem(at.Is("Id") ? at.outer->path : at.path, index_.FindEventProblem(name));
    if (at.Is("EventSequenceIdToPlay") || at.Is("EventSequenceIdsToPlay")) CheckButtonEvent(at, report);
    // There is no early exit, as several rules can fit the same member. What is collected here is
    // compared in the second round.
    for (const DocumentTypes::Rule& rule : index_.types.byKey) {
      if (at.Is(rule.name)) records_.AddReference(at.path, name, rule, report);
    }
  }

  static void CheckButtonEvent(const JsonPlace& at, const DocumentReport& report) {
    // The outer object is the button, and the one around it holds both the buttons and the
    // sequences that they play. This is also true for an item of "EventSequenceIdsToPlay", which
    // shares the outer object of its array.
    const JsonPlace* owner = at.outer->outer;
    // With scripts in the owner the ids are left unchecked, so the list below is only decisive for
    // an owner without them.
    if (!owner || owner->value["LuaScriptIds"]) return;
    Names sequences;
    for (const Json& sequence : owner->value["EventSequences"].Items()) sequences.push_back(sequence["Id"].AsText(""));
    if (const std::string_view id = at.value.AsText(); std::ranges::find(sequences, id) == sequences.end())
      report.AddUnknown(at.path, "sequence", id, SuggestName(id, sequences));
  }

  static void CheckView(const JsonPlace& at, const ViewPaths& views, const DocumentReport& report) {
    const std::string text(at.value.AsText());
    // The outer object is "MethodParams" and the next one is the action, whose method decides what
    // the targets mean. `Is` has matched both keys, so neither pointer is null.
    const JsonPlace* action = at.Is("MethodParams.Targets") ? at.outer->outer : nullptr;
    if (action && action->value["Method"].AsText("") == "RootElementsEvent") return;  // ids of documents
    if (at.Is("Views.InstantiatableId")) report.AddProblem(at.path, views.FindInstantiatableProblem(text));
    // The first three must be direct members of "MethodParams", while the two transforms may lie
    // at any depth within it.
    const bool isTarget = at.Is("MethodParams.Target") || at.Is("MethodParams.Targets") ||
                          at.Is("MethodParams.Parent") ||
                          (at.IsWithin("MethodParams") && (at.Is("StartTransform") || at.Is("TargetTransform")));
    // In these places the text has to be a view, so any path that isn't found is a mistake. Other
    // texts may be anything and get the more general `FindPathProblem`, except for assets and
    // bundles, which `CheckName` and `FindAssetProblem` deal with.
    if (isTarget || at.Is("Views.Parent") || at.Is("ButtonsActions.GameObjectPath"))
      report.AddProblem(at.path, views.FindProblem(text));
    else if (!at.Is("Asset") && !at.Is("Bundle"))
      report.AddProblem(at.path, FindPathProblem(text, views));
  }

  void CheckSequences(const std::string& id, const JsonPlace& at, const DocumentReport& report) {
    for (const std::string_view key : {"EventSequences", "InitSequences"}) {
      if (at.value[key].IsArray())
        CheckSequences(id, at.path.empty() ? std::string(key) : JoinJsonPath(at.path, key), at.value[key], report);
    }
    // A sequence can also stand alone as an object. The items of "EventSequences" look the same,
    // but their key ends in "Sequences", and they were checked with their list.
    const bool isSingleSequence = at.value["Root"] && at.value["Items"] && !at.key.ends_with("Sequences");
    // Wrapped in an array of one, so that the same function can check it, with the path of the
    // object itself.
    if (isSingleSequence) CheckSequences(id, at.path, Json::Array({at.value}), report);
  }

  /// The names in them are compared with those of the document's record later.
  void CheckSequences(const std::string& id, const std::string& path, const Json& sequences,
                      const DocumentReport& report) {
    // Has to be alive during the check below, which fills its names without being handed it.
    RecordCheck check;
    for (const auto& [document, sequenceId, item, message] : index_.actions.Check(sequences)) {
      // For the path "EventSequences", the sequence "Intro" and the item "3" the mistake is at
      // "EventSequences[Intro].Items[3]". A sequence without an id is reported at the path of the
      // list.
      const std::string sequence = sequenceId.empty() ? path : fmt::format("{}[{}]", path, sequenceId);
      report.Add(item.empty() ? sequence : fmt::format("{}.Items[{}]", sequence, item), message);
    }
    // The names were found relative to the list, so they get its path in front before they join
    // the rest of the document's names.
    for (RecordCheck::Name& name : check.names) name.path = JoinJsonPath(path, name.path);
    records_.AddNames(id, std::move(check.names));
  }

  const Content& content_;
  NameCheck& names_;
  // The order of the members from here on matters, as they are initialized in this order: the
  // index adds mistakes while it is built, and the checks below take the index, and some of them
  // each other, by reference.
  MistakeList mistakes_{content_.isComplete};
  const ContentIndex index_;
  const std::vector<std::string> modules_;
  const Components& componentTypes_;
  const ActionCheck actions_{index_};
  ScriptCheck scripts_{index_, actions_, mistakes_, names_};
  DocumentRecords records_{index_, names_};
  EventActionCheck eventActions_{index_, records_, names_};
  Successors elements_;  // that each document contains
};

}  // namespace

// The content is only read during the run. Its flag is the starting value for the list of mistakes
// and is written back at the end, so the caller learns if files turned out to be unreadable on the
// way.
std::vector<ContentMistake> CheckContent(Content& content, FeatureRegistry& features, NameCheck& names) {
  ContentChecker checker(content, features, names);
  std::vector<ContentMistake> mistakes = checker.Run();
  content.isComplete = checker.IsComplete();
  return mistakes;
}

}  // namespace velkor::devtools
