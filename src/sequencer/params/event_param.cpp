/*
 * Maps names from configuration to members of `EventParams` by keeping a byte offset and a kind
 * for each in one table. The table fills itself from a sample object on first use, and its entries
 * stay put afterwards, so callers may keep pointers to them. Readers add the offset to the address
 * of a given event and interpret what is there by the stored kind. The kind has to match the
 * member's real type, since `At` casts without a check.
 */
#include "sequencer/params/event_param.h"

#include "sequencer/params/event_params.h"

#include <vector>

namespace velkor::sequencer {

/// Created on first use, with offsets from a sample of `EventParams`.
class EventParamTable {
 public:
  static const EventParamTable& Get() {
    static const EventParamTable table;
    return table;
  }

  std::vector<EventParam> params;
  OrderedMap<std::string, size_t> indices;

 private:
  using Kind = EventParam::Kind;

  EventParamTable() {
    const EventParams sample;
    const auto add = [this, &sample](std::string_view name, const auto& member) {
      Add(name, KindOf(member), sample, member);
    };
    // The id is private to `EventParams`, so this entry points at the object itself, with offset
    // 0, and `Read` calls `EventId()`.
    Add("EventId", Kind::EventId, sample, sample);
#define PARAM(Type, Name, member) add(#Name, sample.member);
#include "sequencer/params/event_params_table.inc"  // NOLINT
#undef PARAM
    // Shares the offset of the flag it negates; nothing is stored for it in the event.
    Add("IsProgressiveOff", Kind::NotBool, sample, sample.isProgressiveOn);
    Add("WasProgressiveOff", Kind::NotBool, sample, sample.wasProgressiveOn);
    // The right side is evaluated first, so the first name gets 0 and the second 1. Names must be
    // unique: a repeated one wouldn't grow the map, and later names would point at the wrong
    // entries.
    for (const EventParam& param : params) indices[param.name_] = indices.Size();
  }

  template <class T>
  void Add(std::string_view name, Kind kind, const EventParams& sample, const T& member) {
    EventParam& param = params.emplace_back();
    param.name_ = name;
    param.kind_ = kind;
    param.offset_ = static_cast<uint16_t>(reinterpret_cast<const std::byte*>(&member) -
                                          reinterpret_cast<const std::byte*>(&sample));
    // The pointer's type is known only here, so the cast to the interface is kept as a function
    // that recovers `T` from a bare address.
    if constexpr (requires { static_cast<const IEventParamProperty*>(member.get()); }) {
      param.asProperty_ = [](const void* place) -> const IEventParamProperty* {
        return static_cast<const T*>(place)->get();
      };
    }
  }

  static Kind KindOf(bool) { return Kind::Bool; }
  static Kind KindOf(int) { return Kind::Int; }
  static Kind KindOf(float) { return Kind::Float; }
  static Kind KindOf(const Decimal&) { return Kind::Decimal; }
  static Kind KindOf(const EventParams::Text&) { return Kind::Text; }
  static Kind KindOf(const Vector3&) { return Kind::Vector; }
  static Kind KindOf(const EventParams::GroupCounts&) { return Kind::GroupCounts; }
  static Kind KindOf(const EventParams::Awards&) { return Kind::Awards; }
  template <class T>
  static Kind KindOf(const std::shared_ptr<const T>&) {
    return Kind::Property;
  }
};

// Offsets are kept in 16 bits; a larger struct would have them cut off silently.
static_assert(sizeof(EventParams) < UINT16_MAX);

const EventParam* EventParam::Find(std::string_view name) {
  const EventParamTable& table = EventParamTable::Get();
  const size_t* index = table.indices.Find(name);
  return index ? &table.params[*index] : nullptr;
}

std::span<const EventParam> EventParam::All() { return EventParamTable::Get().params; }

Json EventParam::Read(const EventParams& params) const {
  switch (kind_) {
    case Kind::EventId:
      return params.EventId();
    case Kind::Bool:
      return At<bool>(params);
    case Kind::NotBool:
      return !At<bool>(params);
    case Kind::Int:
      return At<int>(params);
    case Kind::Float:
      return At<float>(params);
    case Kind::Decimal:
      return At<Decimal>(params);
    case Kind::Text: {
      const auto& text = At<EventParams::Text>(params);
      return text ? Json(*text) : Json(nullptr);
    }
    case Kind::Vector: {
      const auto& vector = At<Vector3>(params);
      return Json::Array({vector.x, vector.y, vector.z});
    }
    case Kind::GroupCounts:
    case Kind::Awards:
    case Kind::Property:
      break;
  }
  return {};
}

const IEventParamProperty* EventParam::ReadProperty(const EventParams& params) const {
  return asProperty_ ? asProperty_(&At<std::byte>(params)) : nullptr;
}

// The span looks into the event's own vector, so it is valid only while that stays alive and
// unchanged.
std::span<const SymbolGroupCountEvent> EventParam::ReadGroupCounts(const EventParams& params) const {
  if (kind_ != Kind::GroupCounts) return {};
  return At<EventParams::GroupCounts>(params);
}

const EventParams::Awards* EventParam::ReadAwards(const EventParams& params) const {
  return kind_ == Kind::Awards ? &At<EventParams::Awards>(params) : nullptr;
}

}  // namespace velkor::sequencer
