/*
 * Checks the actions in content data against an index of known bundles, sounds, texts, events and
 * action parameters, and against the paths of the views. Each finder returns a description of the
 * first problem it meets, or an empty string. Check runs several finders on one action and reports
 * each result at the matching path, while FindProblem walks through all nested parameters and
 * returns a single result.
 */
#include "devtools/content_check/action_check.h"

#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_libraries.h"

#include <map>

namespace velkor::devtools {
namespace {

/// Of lists that have an entry for the same things, such as the labels of several packages.
std::string FindListProblem(std::string_view method, const Json& params) {
  // emplace keeps the first key for each size, so fewer than two entries means that no lengths
  // differ. With 3 Bundles and 2 Labels, the message names Labels with 2 and Bundles with 3: the
  // shortest and the longest list.
  std::map<size_t, std::string_view> keys;  // by the size of their lists
  for (const auto& [key, value] : (params.IsObject() ? params : Json::Object()).Members()) {
    // The three named lists may have lengths of their own, so they are left out of the comparison.
    if (value.IsArray() && key != "Targets" && key != "Args" && key != "Texts") keys.emplace(value.Size(), key);
  }
  if (keys.size() < 2) return "";
  return fmt::format("{} needs lists of the same length, but {} has {} entries and {} has {}", method,
                     keys.begin()->second, keys.begin()->first, keys.rbegin()->second, keys.rbegin()->first);
}

/// Of an action whose views lack the text or the animator that it changes.
std::string FindTargetProblem(std::string_view method, const Json& params, const ViewPaths& views) {
  const bool isText = method == "SetText" || method == "SetExpressionText" || method == "TweenTextValue";
  // Without known views there is nothing to compare a path with, so silence here does not mean
  // that the path exists.
  if ((!isText && !params["Mecanim"]) || !views.HasViews()) return "";
  const Json& targets = params[params["Targets"] ? "Targets" : "Target"];
  // A single target is wrapped in a list so that one loop serves both spellings. If both are
  // given, only Targets is looked at.
  const Json list = targets.IsArray() ? targets : Json::Array({targets});
  for (const Json& target : list.Items()) {
    const std::string path(target.AsText(""));
    std::string problem = isText ? views.FindMissingText(path, params["IsRecursive"].AsBool(false))
                                 : views.FindAnimatorProblem(method, path, params["Mecanim"]);
    if (!problem.empty()) return problem;
  }
  return "";
}

}  // namespace

bool IsView(const JsonPlace& at) { return at.Is("Target") || at.Is("Targets") || at.Is("Parent"); }

void ActionCheck::Check(const JsonPlace& item, const ViewPaths& views, const DocumentReport& report) const {
  const std::string_view method = item.value["Method"].AsText("");
  const Json& params = item.value["MethodParams"];
  const std::string place = JoinJsonPath(item.path, "MethodParams");
  report.AddProblem(params["Mecanim"] ? place + ".Mecanim" : place, FindTargetProblem(method, params, views));
  report.AddProblem(item.path, FindLoopProblem(method, params));
  report.AddProblem(place + ".Args", FindTextProblem(method, params));
  report.AddProblem(place, FindListProblem(method, params));
  // Parameters are demanded only of entries of an "Items" list that name a method.
  if (item.Is("Items") && !method.empty()) report.AddProblem(item.path, FindMissingParam(method, params));
}

std::string ActionCheck::FindProblem(std::string_view method, const Json& params, const ViewPaths& views) const {
  std::string problem = FindTextProblem(method, params);
  // The callback cannot end the walk, so it returns at once when a problem is known. That keeps
  // the first one, and a text problem found above comes before all others.
  Walk(params, [&](const JsonPlace& at) {
    if (!problem.empty()) return;
    const std::string text(at.value.IsText() ? at.value.AsText() : "");
    // The order of the branches matters: a view, an event or a sound is judged by its key, and
    // only what is left is tested for looking like a text key.
    if (at.value.IsObject()) {
      problem = FindAssetProblem(at.value);
      if (problem.empty()) problem = FindTargetProblem(method, at.value, views);
    } else if (IsView(at)) {
      if (views.HasViews() && !text.empty()) problem = views.FindProblem(text);
    } else if (at.Is("EventName")) {
      problem = index_.FindRaisedEventProblem(text);
    } else if (IsSound(at)) {
      problem = index_.bundles.FindSoundProblem(text);
    } else if (LooksLikeTextKey(text)) {
      problem = index_.texts.FindProblem(text);
    }
  });
  return problem;
}

std::string ActionCheck::FindAssetProblem(const Json& data) const {
  if (!data["Bundle"].IsText() || !data["Asset"].IsText()) return "";
  const std::string bundle(data["Bundle"].AsText()), asset(data["Asset"].AsText());
  const bool isNone = bundle.empty() && asset.empty();  // as good as left out
  // A bundle whose name is dynamic cannot be looked up here, so it passes.
  return isNone || IsDynamic(bundle) ? "" : index_.bundles.FindProblem(bundle, PatternOf(asset));
}

/// Of a text that needs more values than the action gives.
std::string ActionCheck::FindTextProblem(std::string_view method, const Json& params) const {
  const bool isCount = method == "SetExpressionText" || method == "TweenTextValue";
  // Args given as text has no length to count, so such an action is not checked.
  if ((!isCount && method != "SetText") || params["Args"].IsText()) return "";
  const auto count = [](const Json& args) { return args.IsArray() ? static_cast<int>(args.Size()) : 0; };
  const int args = count(params["Args"]);
  if (method == "SetExpressionText" && args == 0) return "Args has nothing to calculate with";
  // Placeholders are numbered from 0, so the first one without a value has the number of values
  // given: a text with two items and one value lacks "{1}".
  const auto find = [this](const std::string& text, int given) -> std::string {
    if (index_.texts.CountItems(text) <= given) return "";
    return fmt::format("the text \"{}\" has \"{{{}}}\", but gets no such value", text, given);
  };
  for (const Json& wording : params["Texts"].Items()) {
    // A wording's own Args replace those of the action and are not added to them. An empty list
    // falls back to the action's.
    const int own = count(wording["Args"]);
    if (std::string problem = find(std::string(wording["Text"].AsText("")), own > 0 ? own : args); !problem.empty())
      return problem;
  }
  if (params["Texts"]) return "";
  // A counting action puts one calculated number into its text, however many Args go into the
  // calculation.
  return find(std::string(params[params["Format"] ? "Format" : "Text"].AsText("")), isCount ? 1 : args);
}

/// Of one without what it works on. Numbers and flags have defaults, and a view can be empty.
std::string ActionCheck::FindMissingParam(std::string_view method, const Json& params) const {
  const KnownActions& actions = index_.actions;
  const auto needs = [&](std::string_view key) { return fmt::format("{} needs {}", method, key); };
  const bool isCommon = actions.ModulesOf(method).empty();  // those of modules may find their views themselves
  // ClaimCurrency needs a target unless ShouldDoober is explicitly false, as a missing flag counts
  // as true.
  const bool canMissTarget =
      method == "RootElementsEvent" || (method == "ClaimCurrency" && !params["ShouldDoober"].AsBool(true));
  if (isCommon && !canMissTarget && actions.HasParam(method, "Targets") && !params["Target"] && !params["Targets"])
    return needs("Target or Targets");
  if (method == "PlayMusic" && !params["Loop"]) return needs("Loop");  // false is rare
  if (method == "SetText" && !params["Text"] && !params["Texts"] && !params["Format"]) return needs("Text");
  for (const sequencer::LuaArgument& argument : sequencer::ArgumentsOfOmbr(method)) {
    using enum sequencer::LuaKind;
    const std::string_view key = argument.key;
    // What scripts leave out has a size, but an action's own default is none.
    const bool isOptional = argument.isOptional && !argument.fallback.IsArray();
    const bool canMiss = isOptional || argument.kind == Bool || argument.kind == Number || key == "Prefab";
    // ends_with yields 0 or 1, so at most one 's' is cut and a key without it stays whole. Either
    // spelling then satisfies the check below.
    const std::string_view single = key.substr(0, key.size() - key.ends_with('s'));  // "Target" for "Targets"
    if (!canMiss && actions.HasParam(method, key) && !params[key] && !params[single]) return needs(key);
  }
  return "";
}

/// Of a sound that goes on until something stops it.
std::string ActionCheck::FindLoopProblem(std::string_view method, const Json& params) const {
  if (method != "PlaySound" || !params["Loop"].AsBool(false)) return "";
  std::string_view name = params["AudioClip"]["Asset"].AsText("");
  // Without a slash, rfind returns npos and adding 1 wraps to 0, so the whole name is kept.
  // "reels/spin" becomes "spin", the form in which stopped sounds are looked up.
  name.remove_prefix(name.rfind('/') + 1);
  // A dynamic name gets the benefit of the doubt, since it cannot be matched with the stopped
  // sounds.
  const bool canStop = IsDynamic(name) || index_.stoppedSounds.contains(name);
  return canStop ? "" : fmt::format("nothing stops \"{}\"", name);
}

}  // namespace velkor::devtools
