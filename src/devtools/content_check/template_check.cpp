/*
 * Goes through all templates twice over: as loaded objects, to find animations that scale a
 * shrinking text, and as JSON, to check texts, presets and changed children. The JSON is needed
 * because it shows what a template changes in another one, which is compared with that other
 * template's objects. TemplateChecker does this comparison level by level. The presets found on
 * the way are returned to the caller.
 */
#include "devtools/content_check/template_check.h"

#include "base/text/nearest_name.h"
#include "engine/animation/animator.h"
#include "engine/scene/components.h"
#include "engine/scene/game_object.h"
#include "engine/templates/templates.h"
#include "ui/widgets/text/shrink_to_fit.h"

namespace velkor::devtools {
namespace {

class TemplateChecker {
 public:
  TemplateChecker(const Components& components, const DocumentReport& report)
      : components_(components), report_(report) {}

  void CheckChangedChildren(const Json& children, const GameObject& parent) const {
    // Starts with all children of the original, and loses those that the JSON names. What remains
    // are the candidates for a misspelt name.
    std::vector<const GameObject*> unchanged(parent.Children().begin(), parent.Children().end());
    std::vector<const Json*> added;
    for (const Json& child : children.Items()) {
      const auto changed = std::ranges::find(unchanged, child["Name"].AsText(""), &GameObject::Name);
      if (changed != unchanged.end()) {
        CheckChangedChildren(child["Children"], **changed);
        // A child is matched once, so a second entry of the same name counts as added. The erasure
        // has to come after the recursion, which still uses the iterator.
        unchanged.erase(changed);
      } else if (!child["Template"]) {
        // A child with a template of its own is meant as a new object, so its name isn't
        // questioned.
        added.push_back(&child);
      }
    }
    // Cuts the digits off the end: "Reel12" becomes "Reel", and "12" becomes empty. "Reel4" beside
    // "Reel3" thus passes as the next of a series, although the names are close enough to look
    // like a slip.
    const auto withoutNumber = [](std::string_view name) {
      return name.substr(0, name.find_last_not_of("0123456789") + 1);
    };
    for (const Json* child : added) {
      const std::string_view name = (*child)["Name"].AsText("");
      for (const GameObject* similar : unchanged) {
        const std::string suggestion = SuggestName(name, {similar->Name()});
        const bool isNextOfSeries = withoutNumber(name) == withoutNumber(similar->Name());
        if (!suggestion.empty() && !isNextOfSeries && HasComponents(*similar, (*child)["Components"]))
          report_.AddUnknown(parent.Name(), "object", name, suggestion);
      }
    }
  }

 private:
  // True if the object has all the components that the JSON lists, so that the JSON could be a
  // change to it. An empty list fits any object. A name that is no known component gives a null
  // type, which equals none, and so the answer is false.
  bool HasComponents(const GameObject& object, const Json& components) const {
    for (const auto& [name, fields] : components.Members()) {
      const ComponentType* type = components_.Find(name);
      if (std::ranges::none_of(object.Components(), [type](const auto& present) { return &present->Type() == type; }))
        return false;
    }
    return true;
  }

  const Components& components_;
  const DocumentReport& report_;
};

/// An animation sets a scale whatever it was, so that a long text is as wide as before.
void CheckShrinkingTexts(const GameObject& root, const DocumentReport& report) {
  // A set, as several states or tracks can scale the same object, which is reported once.
  std::set<std::string> paths;
  for (const Animator* animator : root.GetComponentsInChildren<Animator>(true)) {
    if (!animator->Controller()) continue;
    for (const AnimatorController::State& state : animator->Controller()->states) {
      for (const AnimationClip::Track& track : state.clip->tracks) {
        // A track without an object name animates the animator's own object. Find may return null
        // for a name that isn't there, and such a track is skipped.
        const GameObject* object = track.object.empty() ? &animator->Object() : animator->Object().Find(track.object);
        if (track.field.kind == AnimatedField::Kind::Scale && object && object->GetComponent<ui::ShrinkToFit>())
          paths.insert(object->Path(&root));
      }
    }
  }
  for (const std::string& path : paths)
    report.Add(path, "its animation sets \"Scale\", and so undoes \"ShrinkToFit\": animate the object above it");
}

}  // namespace

std::set<std::string> CheckTemplates(const ContentIndex& index, const Components& components, MistakeList& mistakes) {
  std::set<std::string> presets;
  for (const std::string& path : index.content.resources.List(Template::kEnding)) {
    Content::Document file{{}, {{fmt::format("resources/{}{}", path, Template::kEnding), {}}}};
    const DocumentReport report(file, mistakes);
    if (const auto whole = index.content.resources.Load<Template>(path)) CheckShrinkingTexts(whole->Root(), report);
    try {
      file.json = Json::Parse(index.content.resources.Read(path, {Template::kEnding}).value_or(""));
      Walk(file.json, [&](const JsonPlace& at) {
        // An object that names a template has its "Children" compared with those of that
        // template's root. Without a name, or if the template can't be loaded, there is nothing to
        // compare with.
        const std::string original(at.value.IsObject() ? at.value["Template"].AsText("") : "");
        if (const auto changed =
                original.empty() ? Shared<Template>() : index.content.resources.Load<Template>(original))
          TemplateChecker(components, report).CheckChangedChildren(at.value["Children"], changed->Root());
        const std::string shown(at.Is("Text") ? at.value.AsText("") : "");
        if (LooksLikeTextKey(shown)) report.AddProblem(at.path, index.texts.FindProblem(shown));
        const std::string preset(at.Is("Preset") ? at.value.AsText("") : "");
        if (preset.empty()) return;
        // Kept even if the preset turns out to be unknown, so the result holds names that may have
        // no definition.
        presets.insert(preset);
        report.AddProblem(at.path, index.FindPresetProblem(preset));
      });
    } catch (const JsonError&) {
      continue;  // reported by whoever loads all templates
    }
  }
  return presets;
}

}  // namespace velkor::devtools
