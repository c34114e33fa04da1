#pragma once

#include "sequencer/params/event_params.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

namespace velkor::sequencer {

/// A member of `EventParams`, found by its name in configuration.
class EventParam {
 public:
  /// Null for a name that isn't in the table. Letter case counts.
  static const EventParam* Find(std::string_view name);
  /// All of them, in the order of the table.
  static std::span<const EventParam> All();

  std::string_view Name() const { return name_; }
  /// A text (null when absent), number, flag or [x, y, z]; missing for values with an inner structure.
  Json Read(const EventParams& params) const;
  /// The value if it is one with an inner structure; null for others, and when it is absent.
  const IEventParamProperty* ReadProperty(const EventParams& params) const;
  /// Empty, and null, for other values.
  std::span<const SymbolGroupCountEvent> ReadGroupCounts(const EventParams& params) const;
  const EventParams::Awards* ReadAwards(const EventParams& params) const;
  /// Whether there is a plain value to read.
  bool IsPlain() const { return kind_ < Kind::GroupCounts; }
  bool IsDecimal() const { return kind_ == Kind::Decimal; }
  bool IsGroupCounts() const { return kind_ == Kind::GroupCounts; }

 private:
  friend class EventParamTable;
  enum class Kind : uint8_t {
    EventId,
    Bool,
    NotBool,
    Int,
    Float,
    Decimal,
    Text,
    Vector,
    GroupCounts,
    Awards,
    Property
  };
  using AsProperty = const IEventParamProperty* (*)(const void* place);

  template <class T>
  const T& At(const EventParams& params) const {
    return *reinterpret_cast<const T*>(reinterpret_cast<const std::byte*>(&params) + offset_);
  }

  std::string_view name_;
  Kind kind_;
  uint16_t offset_ = 0;
  AsProperty asProperty_ = nullptr;
};

}  // namespace velkor::sequencer
