/*
 * Works out which views a document can have and answers whether a path leads to one. The
 * constructor gathers views from the document's own lists, from actions that create or move them,
 * and from code; AddView turns their names into patterns. Find then follows a path part by part
 * through these views and the objects of their templates, and the other checks build on its
 * result. Where contents can't be known, the view is marked isUnknown, and paths into it are
 * accepted rather than reported.
 */
#include "devtools/content_check/view_paths.h"

#include "base/containers/collections.h"
#include "base/text/nearest_name.h"
#include "engine/animation/animator.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"

#include <ranges>

namespace velkor::devtools {

ViewPaths::ViewPaths(const Json& document, Resources& resources, const std::vector<std::string>& codeViews)
    : resources_(resources) {
  for (const std::string& pattern : codeViews) AddView(pattern, {.isUnknown = true});
  // A walk of its own, because the second one looks up the "InstantiatableId" of views, and these
  // may stand in the document before the decoration they name.
  Walk(document, [this](const JsonPlace& at) {
    if (at.Is("Decorations")) instantiatables_[at.value["Id"].AsText("")] = ContentsOf(at.value["Prefab"]);
    if (at.Is("Elements") || at.Is("PartialBonusGames"))
      instantiatables_[at.value["Id"].AsText("")] = {.isUnknown = true};
  });
  Walk(document, [this](const JsonPlace& at) {
    // Kept for FindAnimatorProblem, which tries all these templates when a path is dynamic.
    if (at.Is("Asset") && at.value.IsText() && !IsDynamic(at.value.AsText())) templates_.emplace(at.value.AsText());
    if (at.Is("Items")) AddCreatedView(at.value);
    const std::string_view argument = at.Is("MethodParams.Args") ? at.value.AsText("") : "";
    const bool isName = !argument.empty() && argument.find('/') == argument.npos && !IsDynamic(argument);
    if (isName) AddView(std::string(argument), {.isUnknown = true});  // the action may make a view of this name
    if (at.Is("PickerOptions") && at.value.IsObject())
      AddView(std::string(at.value["Name"].AsText("")), {.isUnknown = true});
    if (at.Is("ChoiceKeyFormats.View"))
      AddView(std::string(at.value["GameObjectName"].AsText("")), {.isUnknown = true});
    if (!at.Is("Views") || !at.value.IsObject()) return;
    hasViews_ = true;
    ids_.emplace(at.value["Id"].AsText(""));
    const Contents* found = instantiatables_.Find(at.value["InstantiatableId"].AsText(""));
    // An id that isn't listed makes the contents unknown, so that paths below this view aren't
    // reported on top of the wrong id.
    const Contents contents = found ? *found : Contents{.isUnknown = true};
    const std::string templateName = contents.original ? contents.original->Root().Name() : "";
    AddView(std::string(at.value["GameObjectName"].AsText(templateName)), contents);
  });
}

ViewPaths::~ViewPaths() = default;

// There are three outcomes: without a prefab, the view is known to be empty; with a template that
// loads, its objects are known; with a dynamic asset or one that doesn't load, the contents are
// unknown.
ViewPaths::Contents ViewPaths::ContentsOf(const Json& prefab) const {
  if (!prefab) return {};
  const std::string_view asset = prefab["Asset"].AsText("");
  const Shared<Template> original = IsDynamic(asset) ? Shared<Template>() : resources_.Load<Template>(asset);
  return {original, !original};
}

void ViewPaths::AddView(std::string name, Contents contents) {
  // "Reel@Index" becomes "Reel*", and a name that begins with "@" or "$" becomes "*", which fits
  // anything.
  if (IsDynamic(name)) name = name.substr(0, name.find_first_of("@$")) + "*";
  views_.emplace_back(std::move(name), std::move(contents));
}

void ViewPaths::AddCreatedView(const Json& item) {
  const std::string_view method = item["Method"].AsText("");
  const Json& params = item["MethodParams"];
  if (params["GameObjectName"].IsText()) {
    const bool isFromTemplate = method == "CreateView" || method == "CreatePooledView";
    Contents contents = isFromTemplate ? ContentsOf(params["Prefab"]) : Contents{.isUnknown = true};
    // Kept because a created view with a dynamic name would otherwise match at any place; Find
    // uses the parent to limit it.
    contents.parent = PatternOf(params["Parent"].AsText(""));
    AddView(std::string(params["GameObjectName"].AsText()), std::move(contents));
  }
  if (method != "SetParent") return;
  Walk(params, [this](const JsonPlace& at) {
    if (!at.Is("Target") && !at.Is("Targets")) return;
    const std::string_view path = at.value.AsText("");
    // A moved view can turn up below another parent, so its last part is added as a view:
    // "Board/Reel/Icon" gives "Icon". Without a slash, rfind returns npos, and adding 1 wraps to
    // 0, which keeps the whole name.
    if (!IsDynamic(path)) AddView(std::string(path.substr(path.rfind('/') + 1)), {.isUnknown = true});
  });
}

std::string ViewPaths::FindInstantiatableProblem(std::string_view id) const {
  if (instantiatables_.Contains(id)) return "";
  return fmt::format("there is no decoration or element \"{}\"{}", id, SuggestKey(id, instantiatables_));
}

std::string ViewPaths::FindProblem(const std::string& path) const { return Find(path).problem; }

// For "Board/Icon", the first part can match only the gathered views, as there are no objects yet.
// The root of Board's template then becomes the object whose children are searched for "Icon". The
// views are tried again at each part, since one may be attached below another. The result holds a
// problem, isUnknown or the objects found, which may be none for a view that is known to be empty.
ViewPaths::Found ViewPaths::Find(const std::string& path) const {
  if (path.starts_with('^') || ids_.contains(path)) return {.isUnknown = true};
  // These point into templates that views_ holds, so they are valid as long as this ViewPaths is.
  std::vector<const GameObject*> objects;
  std::string parent;
  for (const auto part : std::views::split(path, '/')) {
    const std::string name = PatternOf(std::string(part.begin(), part.end()));
    if (name == "*" && objects.empty()) return {.isUnknown = true};  // "@Target" is a whole path
    std::vector<const GameObject*> next;
    std::vector<std::string_view> names;
    for (const GameObject* object : objects) {
      for (const GameObject* child : object->Children()) {
        names.push_back(child->Name());
        if (MatchesPattern(name, child->Name())) next.push_back(child);
      }
      // Two children with exactly this name make the path ambiguous. A pattern such as "Reel*" may
      // well match several, and all of them are followed.
      if (std::ranges::count(object->Children(), name, &GameObject::Name) > 1)
        return {.problem = fmt::format("there is more than one view \"{}\"", path)};
    }
    bool isFound = !next.empty(), mayBeUnknown = false;
    for (const auto& [pattern, contents] : views_) {
      names.push_back(pattern);
      // Either side can be the pattern: a view "Reel*" fits the part "Reel3", and a part "Reel*"
      // fits the view "Reel3".
      const auto fits = [](const std::string& x, const std::string& y) {
        return MatchesPattern(x, y) || MatchesPattern(y, x);
      };
      const bool isOpen = pattern == "*" || name == "*";
      // A bare "*" fits every name, so the parent has to fit as well if it is known. A view "*"
      // created below "Board" is no match for "Close" in "Menu/Close", as "Board" and "Menu" don't
      // fit.
      const bool isElsewhere = isOpen && !contents.parent.empty() && !fits(contents.parent, parent);
      if (isElsewhere || !fits(pattern, name)) continue;
      mayBeUnknown |= contents.isUnknown;
      if (contents.original) next.push_back(&contents.original->Root());
      isFound |= !contents.isUnknown;
    }
    // One match with unknown contents is enough to give up without a problem. The exception is a
    // part that is just "*": it would match unknown views nearly everywhere, so if something known
    // fits too, the search goes on with that.
    if (mayBeUnknown && !(isFound && name == "*")) return {.isUnknown = true};
    if (!isFound) return {.problem = fmt::format("there is no view \"{}\"{}", path, SuggestName(name, names))};
    objects = std::move(next);
    parent += (parent.empty() ? "" : "/") + name;
  }
  return {std::move(objects)};
}

std::string ViewPaths::FindProblemWithin(const Json& prefab, const std::string& path) const {
  const Contents contents = ContentsOf(prefab);
  // Only a loaded template and a fixed path can be judged; for anything else there is no problem
  // to report.
  if (!contents.original || path.empty() || IsDynamic(path)) return "";
  // The bool counts as 0 or 1, which drops one slash from the start.
  if (contents.original->Root().Find(path.substr(path.starts_with('/')))) return "";
  return fmt::format("\"{}\" has no object \"{}\"", prefab["Asset"].AsText(), path);
}

std::string ViewPaths::FindMissingText(const std::string& path, bool isRecursive) const {
  const Found found = Find(path);
  const auto hasText = [&](const GameObject* object) {
    return isRecursive ? !object->GetComponentsInChildren<Text>(true).empty() : object->GetComponent<Text>() != nullptr;
  };
  // A path with a pattern can lead to several objects, and one with a text is enough.
  if (found.isUnknown || found.objects.empty() || std::ranges::any_of(found.objects, hasText)) return "";
  return fmt::format("\"{}\" has no text", path);
}

std::string ViewPaths::FindAnimatorProblem(std::string_view method, const std::string& path,
                                           const Json& property) const {
  using enum AnimatorController::ParameterKind;
  const auto says = [method](std::string_view kind) { return method.find(kind) != method.npos; };
  // The kind comes from the method's name: "SetTrigger" gives Trigger, one with "Bool" gives Bool,
  // and all others count as Number.
  const auto kind = says("Trigger") ? Trigger : says("Bool") ? Bool : Number;
  const Found found = Find(path);
  // A dynamic path may lead to any object, so a name is accepted if an animator in any of the
  // document's templates has it. A fixed path with a problem or unknown contents is left alone;
  // the problem of the path itself isn't repeated here.
  const bool canBeAny = IsDynamic(path);
  if (!found.problem.empty() || (found.isUnknown && !canBeAny)) return "";
  std::vector<const GameObject*> objects = found.objects;
  // Keeps the loaded templates alive until the end, as `objects`, `parameters` and `states` point
  // into them.
  std::vector<Shared<Template>> templates;
  for (const std::string& name : canBeAny ? templates_ : std::set<std::string>()) {
    const Shared<Template> original = resources_.Load<Template>(name);
    if (!original) continue;
    objects.push_back(&original->Root());
    templates.push_back(original);
  }
  std::vector<std::string_view> parameters, states;
  for (const GameObject* object : objects) {
    for (const auto* animator : object->GetComponentsInChildren<Animator>(true)) {
      if (!animator->Controller()) continue;
      for (const auto& known : animator->Controller()->parameters) {
        if (known.kind == kind) parameters.push_back(known.name);
      }
      for (const auto& known : animator->Controller()->states) states.push_back(known.name);
    }
  }
  const auto find = [&](std::string_view key, std::string_view kind, const std::vector<std::string_view>& known) {
    const std::string_view name = property[key].AsText("");
    if (name.empty() || IsDynamic(name) || Contains(known, name)) return std::string();
    return fmt::format("{}: no animator there has a {} \"{}\"{}", key, kind, name, SuggestName(name, known));
  };
  // A wrong "Id" hides a wrong "CompleteState", which shows up once the first is corrected.
  const std::string problem = find("Id", kind == Trigger ? "trigger" : kind == Bool ? "bool" : "number", parameters);
  return problem.empty() ? find("CompleteState", "state", states) : problem;
}

}  // namespace velkor::devtools
