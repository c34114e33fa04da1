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
class DocumentTypes {
 public:
  /// Reads a document into its record. Throws a `JsonError`.
  using Reader = void (*)(const Json& document);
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
  static void ReadAs(const Json& document) {
    Read<T>(document);
  }
};

}  // namespace velkor::config
