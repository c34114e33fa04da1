#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace velkor {

/// Where a member is in an `ActiveList`; the member keeps it.
class ListPlace {
 public:
  ListPlace() = default;
  ListPlace(const ListPlace&) = delete;
  ListPlace& operator=(const ListPlace&) = delete;
  bool IsIn() const { return index_ != kNowhere; }

 private:
  template <class T>
  friend class ActiveList;
  static constexpr uint32_t kNowhere = ~0u;
  uint32_t index_ = kNowhere;
};

/// Members in the order in which they entered. They may enter and leave, also while somebody walks the list: whoever
/// left is not visited any more, newcomers wait for the next walk.
template <class T>
class ActiveList {
 public:
  void Add(T& member, ListPlace& place) {
    if (place.IsIn()) return;
    if (2 * holes_ > entries_.size() && !walkers_) Close();  // nobody may walk it for hours
    place.index_ = static_cast<uint32_t>(entries_.size());
    entries_.push_back({&member, &place});
  }
  void Remove(ListPlace& place) {
    if (!place.IsIn()) return;
    entries_[place.index_] = {};
    place.index_ = ListPlace::kNowhere;
    ++holes_;
  }

  template <class Visit>
  void ForEach(Visit visit) {
    if (holes_ && !walkers_) Close();
    Walker walker(*this);
    for (size_t i = 0, end = entries_.size(); i < end; ++i) {
      if (T* member = entries_[i].member) visit(*member);
    }
  }
  size_t Size() const { return entries_.size() - holes_; }

 private:
  struct Entry {
    T* member = nullptr;
    ListPlace* place = nullptr;
  };
  struct Walker {
    explicit Walker(ActiveList& list) : list(list) { ++list.walkers_; }
    ~Walker() { --list.walkers_; }
    ActiveList& list;
  };
  void Close() {
    uint32_t count = 0;
    for (const Entry& entry : entries_) {
      if (!entry.member) continue;
      entry.place->index_ = count;
      entries_[count++] = entry;
    }
    entries_.resize(count);
    holes_ = 0;
  }

  std::vector<Entry> entries_;
  size_t holes_ = 0;
  int walkers_ = 0;
};

}  // namespace velkor
