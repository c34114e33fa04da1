#pragma once

#include "base/reflect/inject.h"
#include "sequencer/views/view_lookup.h"

#include <string_view>
#include <vector>

namespace velkor::sequencer {

class IViewContainer;

/// The lookups of all contexts, for names that begin with "^". A context whose children belong together binds one of
/// its own for them, so that they find each other's views before those of the screen below.
class SharedViewLookup {
 public:
  SharedViewLookup() = default;
  explicit SharedViewLookup(SharedViewLookup& all) : all_(&all) {}

  void Register(const ViewLookup& lookup);
  void Unregister(const ViewLookup& lookup);
  /// The first that any lookup finds, the earliest asked first.
  GameObject* GetView(std::string_view namePath) const;

 private:
  SharedViewLookup* all_ = nullptr;
  std::vector<const ViewLookup*> lookups_;
};

/// Looks among the views of a context, and for "^Panel/Title" among those of all contexts.
class ViewContainerLookup final : public ViewLookup {
 public:
  INJECT(ViewContainerLookup(IViewContainer& container, SharedViewLookup& shared));
  ~ViewContainerLookup() override { shared_.Unregister(*this); }

  GameObject* GetView(std::string_view namePath) const override;

 private:
  GameObject* GetViewObjectByName(std::string_view name) const override;
  bool IsTop(const GameObject& object) const override;

  IViewContainer& container_;
  SharedViewLookup& shared_;
};

}  // namespace velkor::sequencer
