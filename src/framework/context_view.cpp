#include "framework/context_view.h"

#include "engine/scene/scene.h"

namespace velkor {

ContextView& ContextView::Create(Scene& scene, std::string name, GameObject* parent, Context::Pointer context) {
  auto& view = scene.Create(std::move(name), parent, context.get()).AddComponent<ContextView>();
  view.context_ = std::move(context);
  // A parent context closes its children, and what is shown of them can't outlive their services.
  view.Keep(view.context_->Get<ContextDestroyedSignal>().AddListener([&view] { view.Object().Destroy(); }));
  view.Keep(Subscription([&view] { view.context_.reset(); }));
  return view;
}

}  // namespace velkor
