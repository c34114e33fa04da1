#pragma once

#include "engine/scene/component.h"
#include "framework/context.h"

#include <string>

namespace velkor {

/// Ties a context to a scene object: the context closes when the object is destroyed, and runs on while it is inactive.
class ContextView final : public Component {
 public:
  /// An object whose components, and those of its children, are injected by this context.
  static ContextView& Create(Scene& scene, std::string name, GameObject* parent, Context::Pointer context);

  Context& GetContext() const { return *context_; }

 private:
  Context::Pointer context_;
};

}  // namespace velkor
