#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"

#include <cstddef>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

namespace velkor {

/// Holds a value that arrives after its context has been wired: a document, a reply, the action that opened a screen.
///
///   Bind<ISource<GameState>>().Bind<Source<GameState>>().To<Source<GameState>>();
template <class T>
class ISource {
 public:
  virtual ~ISource() = default;

  virtual bool IsSet() const = 0;
  /// For keeping the value across a wait, during which it may be replaced. Throws before the first `Set`.
  virtual std::shared_ptr<const T> Share() const = 0;
  /// Valid until the next `Set`. Throws before the first.
  const T& Get() const { return *Share(); }

  /// Replaces the value. Throws for null.
  void Set(std::shared_ptr<const T> value) {
    if (!value) throw std::invalid_argument("value");
    Store(std::move(value));
  }
  void Set(T value) { Store(std::make_shared<const T>(std::move(value))); }

 private:
  virtual void Store(std::shared_ptr<const T> value) = 0;
};

template <class T>
class Source : public ISource<T> {
 public:
  bool IsSet() const override { return value_ != nullptr; }
  std::shared_ptr<const T> Share() const override {
    if (!value_) throw std::logic_error("Cannot get before loading.");
    return value_;
  }

 private:
  void Store(std::shared_ptr<const T> value) override { value_ = std::move(value); }

  std::shared_ptr<const T> value_;
};

/// A source whose loader leaves a value alone that was set by hand.
template <class T>
class OneShotSource final : public Source<T> {
 public:
  bool OneShot() const { return oneShot_; }
  /// Once true, it stays true.
  void SetOneShot(bool oneShot) { oneShot_ |= oneShot; }

 private:
  bool oneShot_ = false;
};

template <class T>
class ISourceFilter {
 public:
  virtual ~ISourceFilter() = default;
  virtual std::shared_ptr<const T> Filter(std::shared_ptr<const T> value) const = 0;
};

/// Shows the value of the authoritative source through a filter, applied at each read. `Get` is valid until the next
/// read.
template <class T>
class FilteredSource final : public ISource<T> {
 public:
  INJECT(FilteredSource(Source<T>& authoritative, const ISourceFilter<T>& filter))
      : authoritative_(authoritative), filter_(filter) {}

  bool IsSet() const override { return true; }
  std::shared_ptr<const T> Share() const override { return filtered_ = filter_.Filter(authoritative_.Share()); }

 private:
  void Store(std::shared_ptr<const T> value) override { authoritative_.Set(std::move(value)); }

  Source<T>& authoritative_;
  const ISourceFilter<T>& filter_;
  mutable std::shared_ptr<const T> filtered_;
};

/// A list, and the entry of it that this context shows.
template <class T>
class IndexedSource {
 public:
  bool IsSet() const { return isSet_; }
  void Set(std::vector<T> values, int index) {
    values_ = std::move(values);
    index_ = index;
    isSet_ = true;
  }
  /// Throws before the first `Set`, and for an index outside the list.
  const T& GetCurrent() const {
    if (!isSet_) throw std::logic_error("Cannot get before loading.");
    return values_.at(static_cast<size_t>(index_));
  }
  int GetIndex() const { return index_; }
  const std::vector<T>& GetAll() const { return values_; }

 private:
  std::vector<T> values_;
  int index_ = -1;
  bool isSet_ = false;
};

/// Values by id, in the order in which they were added.
template <class Key, class Value>
class MultipleSource {
 public:
  using Id = typename OrderedMap<Key, Value>::Wanted;

  /// Throws for an id that is present.
  void Add(const Id& id, Value value) {
    if (Contains(id)) throw std::invalid_argument("An item with the same key has already been added.");
    storage_[id] = std::move(value);
  }
  /// Throws for an id that is absent.
  const Value& Get(const Id& id) const { return storage_.At(id); }
  bool Contains(const Id& id) const { return storage_.Contains(id); }
  void Remove(const Id& id) { storage_.Remove(id); }
  void Clear() { storage_.Clear(); }

  // `for (const auto& [id, value] : source)`
  auto begin() const { return storage_.begin(); }
  auto end() const { return storage_.end(); }

 private:
  OrderedMap<Key, Value> storage_;
};

}  // namespace velkor
