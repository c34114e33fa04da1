/*
 * Answers requests for services from a fixed map of pointers, which it doesn't own, so the objects
 * must outlive it.
 */
#pragma once

#include "base/services.h"

#include <map>

namespace velkor {

/// Gives out the objects it was made with: `TestServices services(clock, texts);`
class TestServices final : public Services {
 public:
  // An object is found under its declared type, not under a base.
  template <class... T>
  explicit TestServices(T&... services) {
    (all_.emplace(KeyOf<T>(), &services), ...);
  }

 protected:
  void* Find(const BindingKey& key) override {
    auto found = all_.find(key.type);
    return found == all_.end() ? nullptr : found->second;
  }
  void* Require(const BindingKey& key) override {
    if (void* service = Find(key)) return service;
    throw MissingBindingException("the test has no " + std::string(key.type->name));
  }
  // Makes nothing: a service that wasn't given throws.
  void* FindOrMake(const BindingKey& key, detail::Made (*)(Services&)) override { return Require(key); }

 private:
  std::map<TypeKey, void*> all_;
};

}  // namespace velkor
