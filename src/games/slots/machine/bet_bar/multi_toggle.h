#pragma once

#include "base/containers/ordered_map.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::slots {

/// Shows one of several views, chosen by id.
class MultiToggle {
 public:
  MultiToggle() = default;
  explicit MultiToggle(OrderedMap<std::string, Ref<GameObject>> views) : views_(std::move(views)) {}

  void Toggle(std::string_view toggleId) const;

 private:
  OrderedMap<std::string, Ref<GameObject>> views_;
};

}  // namespace velkor::slots
