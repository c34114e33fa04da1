#pragma once

#include "engine/templates/fields.h"
#include "engine/templates/templates.h"

#include <string_view>
#include <vector>

namespace velkor {

/// Reads one file. Objects and components come first, then fields, which may refer to any of them.
class TemplateReader final : public TemplateContext {
 public:
  TemplateReader(std::string_view file, Scene& scene, const Components& components, Resources& resources,
                 std::vector<TemplateMistake>& mistakes)
      : file_(file), scene_(scene), components_(components), resources_(resources), mistakes_(mistakes) {}

  GameObject& Read(const Json& json, GameObject& parent);

  GameObject& FindObject(std::string_view path) override;
  Shared<RefCounted> LoadResource(TypeKey type, std::string_view path) override;

 private:
  struct ObjectFields;
  friend void Describe(Fields& f, ObjectFields& fields);
  struct ComponentFields {
    Component* component;
    std::string_view name;
    Json json;
  };

  /// Changes `present`, or makes a new object when that is null.
  GameObject& ReadObject(const Json& json, GameObject* parent, GameObject* present);
  GameObject& MakeObject(const ObjectFields& fields, GameObject* parent);
  void ReadChildren(const Json& children, GameObject& parent);
  void ReadComponents(const Json& components, GameObject& object);
  void AddMistake(const GameObject& object, const JsonError& error);

  std::string_view file_;
  Scene& scene_;
  const Components& components_;
  Resources& resources_;
  std::vector<TemplateMistake>& mistakes_;
  GameObject* top_ = nullptr;
  std::vector<ComponentFields> unfilled_;
};

}  // namespace velkor
