/*
 * Resolves services by type and name, and composes the message when a required one is absent.
 * While objects are made, `Asking` instances form a linked chain through the stack of the current
 * thread; `Require` puts that chain in front of its error text.
 */
#include "base/reflect/services.h"

#include "base/reflect/binding_recorder.h"

#include <fmt/core.h>

namespace velkor {

std::string BindingName::ToText() const {
  return enumeration ? fmt::format("{}({})", enumeration->name, number) : std::string(text);
}

std::string BindingKey::ToText() const {
  return name.IsEmpty() ? std::string(type->name) : fmt::format("{} named \"{}\"", type->name, name.ToText());
}

void* Services::Require(TypeKey type, const BindingName& name) {
  const BindingKey key{type, name};
  if (void* object = Find(key)) {
    if (auto* recorder = BindingRecorder::Current()) recorder->AddRequest(key, object);
    return object;
  }
  throw MissingBindingException(fmt::format("{}{}, {}", detail::Asking::Chain(), key.ToText(), WhyMissing(key)));
}

namespace detail {

namespace {
constinit thread_local const Asking* innermost = nullptr;
}

Asking::Asking(TypeKey asker) : asker_(asker), outer_(std::exchange(innermost, this)) {}

Asking::~Asking() { innermost = outer_; }

TypeKey Asking::Now() { return innermost ? innermost->asker_ : nullptr; }

std::string Asking::Chain() {
  std::string chain;
  for (const Asking* asking = innermost; asking; asking = asking->outer_) {
    // Walks from the innermost outwards and inserts at the front, so B asked for by A reads "A
    // needs B needs ". A null asker adds nothing.
    if (asking->asker_) chain.insert(0, fmt::format("{} needs ", asking->asker_->name));
  }
  return chain;
}

}  // namespace detail

}  // namespace velkor
