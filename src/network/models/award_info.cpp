/*
 * Ties the members of awards to their JSON keys and counts what awards hold. Both totals go
 * through `ToEnumerable`, so things in nested containers count, while `nextItems` is described but
 * not walked.
 */
#include "network/models/award_info.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, AwardItemInfo& a) {
  f("Id", a.id)("Type", a.type)("Subtype", a.subtype)("Amount", a.amount)("Rarity", a.rarity)("Status", a.status);
  f("Collection", a.collection)("Items", a.items)("NextItems", a.nextItems);
}
void Describe(Fields& f, AwardInfo& a) { f("SourceType", a.sourceType)("Items", a.items); }

// Depth first, with a stack instead of recursion: a parent with A, which holds A1, and then B
// gives parent, B, A, A1. The pointers lead into `parent` and hold only while its tree stays
// unchanged.
std::vector<const AwardItemInfo*> ToEnumerable(const AwardItemInfo& parent) {
  std::vector<const AwardItemInfo*> found, open{&parent};
  while (!open.empty()) {
    const AwardItemInfo& item = *open.back();
    open.pop_back();
    found.push_back(&item);
    for (const AwardItemInfo& child : item.items) open.push_back(&child);
  }
  return found;
}

Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view subtype) {
  Decimal total;
  for (const AwardItemInfo& parent : items) {
    for (const AwardItemInfo* item : ToEnumerable(parent)) {
      if (item->subtype == subtype) total += item->amount;
    }
  }
  return total;
}

OrderedMap<std::string, Decimal> AllBoosterDict(const std::vector<AwardItemInfo>& items) {
  OrderedMap<std::string, Decimal> boosters;
  for (const AwardItemInfo& parent : items) {
    for (const AwardItemInfo* item : ToEnumerable(parent)) {
      // An id met for the first time starts from zero, so 2 and then 3 of one id give 5.
      if (item->type == AwardItemInfo::kConsumable && !item->id.empty()) boosters[item->id] += item->amount;
    }
  }
  return boosters;
}

}  // namespace velkor::network
