#pragma once

#include "base/reflect/fields.h"

#include <string>
#include <utility>
#include <vector>

namespace velkor::config {

/// Tells the content check which record each document is read as. A table of `FeatureRegistry`:
///
///   auto& documents = features.Table<config::DocumentTypes>();
///   documents.Add<HudMetaConfig>("HudMeta");
///   documents.AddReference<ElementConfig>("TransitionConfigId");
///   documents.AddAction<BasicSlotsConfig>("Game", "BasicSlots");
///
/// A record whose fields depend on each other has a method `FindMistakes`.
class DocumentTypes {
 public:
  /// Reads a document into its record, and answers what else is wrong with it. Throws a `JsonError`.
  using Reader = std::vector<JsonError> (*)(const Json& document);
  struct Rule {
    std::string name, systemType;
    Reader read;
  };

  /// By id, in which `*` matches anything. `Json` accepts any content.
  template <class T>
  void Add(std::string pattern) {
    byId.push_back({std::move(pattern), {}, &ReadAs<T>});
  }
  /// Every document that another one names under this key. "Elements.ConfigId" is "ConfigId" within "Elements".
  template <class T>
  void AddReference(std::string key) {
    byKey.push_back({std::move(key), {}, &ReadAs<T>});
  }
  /// Every document that is the "ActionId" of an event action of this system and system type.
  template <class T>
  void AddAction(std::string system, std::string systemType) {
    byAction.push_back({std::move(system), std::move(systemType), &ReadAs<T>});
  }
  /// The name of an object that code creates; `*` matches anything. View paths through it aren't checked.
  void AddCodeView(std::string pattern) { codeViews.push_back(std::move(pattern)); }

  std::vector<Rule> byId, byKey, byAction;
  std::vector<std::string> codeViews;

 private:
  template <class T>
  static std::vector<JsonError> ReadAs(const Json& document) {
    [[maybe_unused]] const T record = Read<T>(document);
    if constexpr (requires { record.FindMistakes(); }) return record.FindMistakes();
    return {};
  }
};

}  // namespace velkor::config
