/*
 * Answers lookups from a fixed map of types to objects. It keeps plain pointers, so the objects
 * must outlive it.
 */
#pragma once

#include "base/reflect/services.h"

#include <map>
#include <string>

namespace velkor {

/// Gives out the objects it was made with: `TestServices services(clock, texts);`
class TestServices final : public Services {
 public:
  // Each object is found under the type it is passed as, not under a base. Of two with the same
  // type, the first stays.
  template <class... T>
  explicit TestServices(T&... services) {
    (all_.emplace(KeyOf<T>(), &services), ...);
  }

  void* Find(const BindingKey& key) override {
    auto found = all_.find(key.type);
    return found == all_.end() ? nullptr : found->second;
  }
  // Makes nothing: a type that wasn't given is handled as missing by Require.
  void* FindOrMake(TypeKey type, detail::ManageObject) override { return Require(type); }

 protected:
  std::string WhyMissing(const BindingKey&) override { return "which the test doesn't give"; }

 private:
  std::map<TypeKey, void*> all_;
};

}  // namespace velkor
