#pragma once

#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Puts a new view where its configuration says. A context has one of the two containers.
class ViewPlacer {
 public:
  INJECT(ViewPlacer(ContextView& root, sequencer::ViewLookup& lookup, ViewContainer* anchored,
                    sequencer::ChildViewContainer* children))
      : root_(root), lookup_(lookup), anchored_(anchored), children_(children) {}

  /// The view of that id, or else at that path; the context's own object for a view without a parent. Null when the
  /// parent doesn't exist yet.
  GameObject* FindParent(const sequencer::ViewConfig& config) const;
  /// For an inactive view below its parent: anchors, names, moves, sorts, activates and tints it, and registers its id.
  void PlaceView(GameObject& view, const sequencer::ViewConfig& config);

 private:
  ContextView& root_;
  sequencer::ViewLookup& lookup_;
  ViewContainer* anchored_;
  sequencer::ChildViewContainer* children_;
};

}  // namespace velkor::ui
