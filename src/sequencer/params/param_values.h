#pragma once

#include "base/containers/ordered_map.h"
#include "sequencer/forward.h"

#include <functional>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

struct Requirement;

/// A value of an event that a condition or an action can't use as asked.
class InvalidEventParamsException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// Parameters that an action can't use.
class InvalidMethodParamsException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// A value of an event with an inner structure, which tests itself against conditions.
class IEventParamProperty {
 public:
  virtual ~IEventParamProperty() = default;
  /// `requirement.args` say what of it is tested.
  virtual bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const = 0;
};

/// A value that expressions read with an index: "@Args[0]".
class IIndexable {
 public:
  virtual ~IIndexable() = default;
  virtual std::string GetValueForIndex(std::string_view index) const = 0;
};

/// A list of texts. Conditions name an index, "Last", "Count" or "Any".
class ListParam final : public IEventParamProperty, public IIndexable {
 public:
  ListParam(std::initializer_list<std::string> list) : list_(list) {}
  explicit ListParam(std::vector<std::string> list) : list_(std::move(list)) {}
  const std::vector<std::string>& Items() const { return list_; }
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  std::vector<std::string> list_;
};

/// A list that is asked for anew at each use.
class EnumerableParam final : public IEventParamProperty, public IIndexable {
 public:
  explicit EnumerableParam(std::function<std::vector<std::string>()> getItems) : getItems_(std::move(getItems)) {}
  std::vector<std::string> Items() const { return getItems_(); }
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  std::function<std::vector<std::string>()> getItems_;
};

/// Texts by key, and what missing keys read as, if they may be asked for. Conditions name a key.
class DictionaryParam final : public IEventParamProperty, public IIndexable {
 public:
  using Map = OrderedMap<std::string, std::string>;
  explicit DictionaryParam(Map map, std::optional<std::string> defaultValue = {})
      : map_(std::move(map)), defaultValue_(std::move(defaultValue)) {}
  const Map& Items() const { return map_; }
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  Map map_;
  std::optional<std::string> defaultValue_;
};

/// How many symbols of a group there are. Conditions name groups, and numbers of which one must be exactly met.
struct SymbolGroupCountEvent final : IEventParamProperty {
  SymbolGroupCountEvent() = default;
  SymbolGroupCountEvent(std::string g, int v) : group(std::move(g)), value(v) {}
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;

  std::string group;
  int value = 0;
};

/// The place of a symbol within each of its groups; conditions as for counts.
class SymbolGroupIndexEvents final : public IEventParamProperty, public IIndexable {
 public:
  explicit SymbolGroupIndexEvents(OrderedMap<std::string, int> indices) : indices_(std::move(indices)) {}
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  OrderedMap<std::string, int> indices_;
};

/// Two symbols that act on one another. Conditions name "Origin" or "Destination".
struct SymbolInteractionEvent final : IEventParamProperty {
  SymbolInteractionEvent(std::string origin, std::string destination)
      : originKey(std::move(origin)), destinationKey(std::move(destination)) {}
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;

  std::string originKey, destinationKey;
};

/// Tests whether the view exists that a condition names as its value.
class IsViewExistEvent final : public IEventParamProperty {
 public:
  explicit IsViewExistEvent(const ViewLookup& views) : views_(views) {}
  bool Passes(const Requirement& requirement, const RequirementPassChecker& checker) const override;

 private:
  const ViewLookup& views_;
};

}  // namespace velkor::sequencer
