/*
 * Makes random edits to a few `Json` values and, in step, to plain models that copy everything,
 * then compares the two. A step picks two slots and one edit, which may read from the second slot
 * and write to the first or the other way round. The comparison goes by text, so it covers the
 * order of members and the spelling of scalars. Seeds are fixed, so a failure can be repeated from
 * the seed and step that it prints.
 */
#include "base/json/json.h"

#include <gtest/gtest.h>

#include <random>
#include <variant>

namespace velkor {
namespace {

/// What `Json` should do, done simply: every copy is a deep one.
struct Model {
  using Members = std::vector<std::pair<std::string, Model>>;
  // Starts as null because a slot's `Json` does too.
  std::variant<std::string, Members, std::vector<Model>> value = "null";  // a scalar as its JSON text

  std::string ToText() const {
    if (const auto* scalar = std::get_if<std::string>(&value)) return *scalar;
    std::string text;
    if (const auto* members = std::get_if<Members>(&value)) {
      // The first member gets only a quote before its key and later ones a comma as well, as in
      // `{"k0":1,"k1":2}`. Keys aren't escaped, which works because `Key` uses only letters and
      // digits.
      for (const auto& [key, member] : *members) text += (text.empty() ? "\"" : ",\"") + key + "\":" + member.ToText();
      return "{" + text + "}";
    }
    for (const Model& item : std::get<std::vector<Model>>(value)) text += (text.empty() ? "" : ",") + item.ToText();
    return "[" + text + "]";
  }
  // Drops a scalar or an array for an empty object, which is what `Set` is expected to do to them.
  Members& AsObject() {
    if (!std::holds_alternative<Members>(value)) value = Members();
    return std::get<Members>(value);
  }
  std::vector<Model>& AsArray() {
    if (!std::holds_alternative<std::vector<Model>>(value)) value = std::vector<Model>();
    return std::get<std::vector<Model>>(value);
  }
};

class JsonAgainstModel {
 public:
  explicit JsonAgainstModel(unsigned seed) : random_(seed) {}

  void Step() {
    // Both picks may be the same slot, so a value can also be put into itself.
    auto& [json, model] = slots_[Below(slots_.size())];
    auto& [other, otherModel] = slots_[Below(slots_.size())];
    switch (Below(12)) {
      case 0: {
        const std::string text = Below(2) ? std::to_string(Below(1000)) : "\"" + std::string(Below(40), 'x') + "\"";
        json = Json::Parse(text);
        model.value = text;
        break;
      }
      case 1:
        // A round trip through text must change nothing, so the model is left alone.
        json = Json::Parse(json.ToText());
        break;
      case 2:
        if (json.IsArray() && json.Size()) {
          const size_t index = Below(json.Size());
          json.Remove(index);
          model.AsArray().erase(model.AsArray().begin() + static_cast<ptrdiff_t>(index));
        }
        break;
      case 3:
        if (json.IsObject() && json.Size()) {
          const size_t index = Below(json.Size());
          const std::string key = model.AsObject()[index].first;
          other = json[key];
          // `otherModel` may be `model` itself. The temporary copy keeps the member alive while
          // the assignment destroys the object that held it.
          otherModel = Model(model.AsObject()[index].second);
        }
        break;
      case 4:
      case 5:
        if (json.IsObject()) {
          const std::string key = Key();
          json.Remove(key);
          std::erase_if(model.AsObject(), [&](const auto& member) { return member.first == key; });
        }
        break;
      case 6:
      case 7: {
        // Appending a value to itself about doubles it, so longer sources are skipped to bound the
        // growth.
        if (other.ToText().size() > 2000) break;
        // Copied first, since `otherModel` may be `model`, which `AsArray` may empty.
        const Model value = otherModel;
        json.Append(other);
        model.AsArray().push_back(value);
        break;
      }
      // Takes 8 to 11, a third of the steps, so that objects grow.
      default: {
        if (other.ToText().size() > 2000) break;
        const std::string key = Key();
        const Model value = otherModel;
        json.Set(key, other);
        Model::Members& members = model.AsObject();
        const auto found = std::ranges::find(members, key, &Model::Members::value_type::first);
        // A known key keeps its place and gets the new value; a new one goes to the end.
        found == members.end() ? void(members.emplace_back(key, value)) : void(found->second = value);
      }
    }
  }

  void Check() const {
    for (const auto& [json, model] : slots_) {
      ASSERT_EQ(json.ToText(), model.ToText());
      ASSERT_EQ(json, Json::Parse(model.ToText()));
    }
  }

 private:
  // `limit` must not be 0, so the callers that pass a size that can be 0 test it first.
  size_t Below(size_t limit) { return random_() % limit; }
  /// Few enough to meet again, enough for objects that are looked up by hash, some too long to stay in place.
  std::string Key() { return std::string(1 + Below(3) * 9, 'k') + std::to_string(Below(15)); }

  std::mt19937 random_;
  struct Slot {
    Json json = nullptr;
    Model model;
  };
  std::array<Slot, 5> slots_;
};

TEST(Json, BehavesLikeDeepCopies) {
  for (unsigned seed = 0; seed < 20; ++seed) {
    JsonAgainstModel test(seed);
    for (int step = 0; step < 600; ++step) {
      test.Step();
      // Compares after steps 0, 20, 40 and so on; a difference found at step 40 arose in steps 21
      // to 40.
      if (step % 20 == 0) test.Check();
      // An `ASSERT_` in `Check` returns from `Check` alone, so the loop has to ask whether it
      // failed.
      if (testing::Test::HasFatalFailure()) FAIL() << "seed " << seed << ", step " << step;
    }
  }
}

}  // namespace
}  // namespace velkor
