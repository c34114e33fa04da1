/*
 * Checks that one Describe function per type is enough to read, write, copy and list its members
 * and to call its methods by name. The order of the members in Describe is the order in which they
 * are written, so the texts compared here must follow it. Bad values throw a JsonError with the
 * path to the value; missing required members are noted in a FieldContext if the caller passes
 * one.
 */
#include "base/reflect/fields.h"

#include "base/decimal.h"
#include "base/reflect/member_forms.h"

#include <gtest/gtest.h>

namespace velkor::tests {

enum class Way : uint8_t { Left, Right };
ENUM_NAMES(Way, Left, Right)

struct Cell {
  int row = 0, column = 0;
  bool operator==(const Cell&) const = default;
};
void Describe(Fields& f, Cell& c) { f("Row", c.row)("Column", c.column); }

struct Line {
  std::string id = "none";
  DateTime start;
  TimeSpan length{};
  std::vector<bool> marks;
};
void Describe(Fields& f, Line& l) {
  f.Required("LineId", l.id)("Start", l.start)("Length", l.length)("Marks", l.marks);
}

// Has one member for each kind of type that can be described, on top of those inherited from Line.
struct WinLine : Line {
  uint8_t small = 7;
  uint64_t large = 0;
  float width = 0;
  bool isBig = false;
  Decimal win;
  Way way = Way::Left;
  std::optional<int> bonus;
  std::vector<Cell> cells;
  std::array<int, 2> size{};
  OrderedMap<std::string, Cell> named;
  OrderedMap<Way, int> ways;
  std::unique_ptr<Cell> first;
  std::shared_ptr<const Cell> shared;
  Json rest;
};
void Describe(Fields& f, WinLine& w) {
  // The cast picks the overload for Line. Without it this function would call itself without end.
  Describe(f, static_cast<Line&>(w));
  f("Small", w.small)("Large", w.large)("Width", w.width)("IsBig", w.isBig)("Win", w.win)("Way", w.way);
  f("Bonus", w.bonus)("Cells", w.cells)("Size", w.size)("Named", w.named)("Ways", w.ways)("First", w.first);
  f("Shared", w.shared)("Rest", w.rest);
}

// Lists all members in the order of Describe, with values that are easily lost: the largest
// uint8_t and uint64_t, the last zero of 2.50, a Bonus that is 0 but present, and the key "z"
// before "a".
constexpr const char* kLine =
    R"({"LineId":"a","Start":"2024-03-05T13:05:09.5Z","Length":"1.00:00:05","Marks":[true,false],"Small":255,"Large":18446744073709551615,"Width":0.1,"IsBig":true,"Win":2.50,"Way":"Right",)"
    R"("Bonus":0,"Cells":[{"Row":1,"Column":2},{"Row":3,"Column":4}],"Size":[5,6],"Named":{"z":{"Row":1,"Column":1},)"
    R"("a":{"Row":2,"Column":2}},"Ways":{"Right":1,"Left":2},"First":{"Row":9,"Column":9},)"
    R"("Shared":{"Row":8,"Column":8},"Rest":{"Any":[1]}})";

TEST(Fields, EveryTypeComesOutAsItWentIn) {
  const Json json = Json::Parse(kLine);
  const auto line = Read<WinLine>(json);
  // Compares with the parsed text written out again, so that both sides have the same formatting.
  EXPECT_EQ(Write(line).ToText(), json.ToText());
  // Fails when a member is added to Describe but not to the text above.
  EXPECT_EQ(KeysOf(line).size(), json.Size());

  WinLine copy;
  FieldContext context;
  // WinLine owns a unique_ptr and so has no copy constructor; the copy is made member by member.
  CopyFields(line, copy, context);
  EXPECT_EQ(Write(copy).ToText(), json.ToText());
}

TEST(Fields, WhatIsMissingOrNullStaysAsItWas) {
  WinLine line;
  line.bonus = 3;
  // Keys match in any letter case, and a number may come as text. Null empties an optional but
  // leaves other members alone, so the id stays "none".
  ReadInto(Json::Parse(R"({"lineid":null,"SMALL":"8","Bonus":null})"), line);
  EXPECT_EQ(line.id, "none");
  EXPECT_EQ(line.small, 8);
  EXPECT_EQ(line.bonus, std::nullopt);
  // LineId and Size are written although both still have their initial values; the other untouched
  // members are left out.
  EXPECT_EQ(WriteWithoutDefaults(line).ToText(), R"({"LineId":"none","Small":8,"Size":[0,0]})");
}

TEST(Fields, ErrorsNameTheirPath) {
  // Paths join list positions and member names. The names in them are those from Describe. An enum
  // accepts a name or a number, and a number has to fit its underlying type, so 256 fails on the
  // range.
  const std::pair<const char*, const char*> cases[] = {
      {R"([{"Cells":[{},{"Row":"abc"}]}])", R"([0].Cells[1].Row: expected a whole number, found text "abc")"},
      {R"([{"Small":256}])", "[0].Small: expected a whole number from 0 to 255, found 256"},
      {R"([{"Named":{"x":[]}}])", "[0].Named.x: expected an object, found an array"},
      {R"([{},{"Size":[1,2,3]}])", "[1].Size: expected at most 2 items"},
      {R"([{"Size":[1,"x"]}])", R"([0].Size[1]: expected a whole number, found text "x")"},
      {R"([{"Way":"Up"}])", R"([0].Way: expected a name of velkor::tests::Way, found text "Up")"},
      {R"([{"Way":256}])", "[0].Way: expected a whole number from 0 to 255, found 256"},
  };
  for (const auto& [text, error] : cases) {
    try {
      Read<std::vector<WinLine>>(Json::Parse(text));
      // Reached only if Read didn't throw.
      ADD_FAILURE() << text;
    } catch (const JsonError& found) {
      EXPECT_STREQ(found.what(), error);
    }
  }
  FieldContext context;
  std::vector<WinLine> lines;
  ReadInto(Json::Parse(R"([{"LineId":""},{}])"), lines, context);
  // The empty LineId of the first line counts as present; only the second line lacks it.
  EXPECT_EQ(context.missing, std::vector<std::string>{"[1].LineId"});
}

struct Sequence {
  std::optional<bool> isLocked;
  std::string alpha;
  OrderedMap<std::string, Cell> items, pairs;
};
void Describe(Fields& f, Sequence& s) {
  // The second and third arguments change only how a member looks in JSON: a bool as 0 or 1, a
  // text as a number, a map as a list of entries.
  f("IsLocked", s.isLocked, AsZeroOrOne)("Alpha", s.alpha, AsNumericText);
  f("Items", s.items, AsIdArray)("Pairs", s.pairs, AsKeyValueArray);
}

TEST(MemberForms, ReadAndWriteTheirOwnForm) {
  // Column is left out where it is 0, because the comparison below expects it not to be written.
  const std::string text = R"({"IsLocked":1,"Alpha":0.5,"Items":[{"Id":"b","Row":1},{"Id":"a","Row":2,"Column":3}],)"
                           R"("Pairs":[{"Key":"x","Value":{"Row":4}}]})";
  auto sequence = Read<Sequence>(Json::Parse(text));
  EXPECT_EQ(sequence.isLocked, true);
  // The Id becomes the key of the map, and the order of the list is kept.
  EXPECT_EQ(sequence.items, (OrderedMap<std::string, Cell>{{"b", {1, 0}}, {"a", {2, 3}}}));
  EXPECT_EQ(sequence.pairs, (OrderedMap<std::string, Cell>{{"x", {4, 0}}}));
  EXPECT_EQ(Write(sequence).ToText(), text);

  // Text that is a number is written as one, so "2.0" becomes 2. Anything else, a lone "-"
  // included, stays a quoted text.
  const std::pair<const char*, const char*> written[] = {
      {"2", "2"}, {"2.0", "2"}, {"1.5", "1.5"}, {"{Alpha} * 2", R"("{Alpha} * 2")"}, {"-", R"("-")"}};
  for (const auto& [alpha, number] : written) {
    sequence.alpha = alpha;
    EXPECT_EQ(Write(sequence)["Alpha"].ToText(), number);
  }
}

TEST(MemberForms, RefuseEntriesWithoutAKeyOfTheirOwn) {
  // A repeated key is reported for the list as a whole, other errors for the entry that causes
  // them.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Items":[{"Id":"a"},{"Id":"a"}]})", "Items: Key a already exists in the dictionary."},
      {R"({"Pairs":[{"Value":{}}]})", R"(Pairs[0]: expected a member "Key")"},
      {R"({"Items":[{"Id":"a","Row":"x"}]})", R"(Items[0].Row: expected a whole number, found text "x")"},
  };
  for (const auto& [text, error] : cases) {
    try {
      Read<Sequence>(Json::Parse(text));
      ADD_FAILURE() << text;
    } catch (const JsonError& found) {
      EXPECT_STREQ(found.what(), error);
    }
  }
}

class Dialog : public MessageTarget {
 public:
  void Collect() { ++collected; }
  void Show(const std::string& name) { shown = name; }
  int collected = 0;
  std::string shown;
};
void Describe(Fields& f, Dialog& d) {
  f("Shown", d.shown).Message("Collect", &Dialog::Collect).Message("Show", &Dialog::Show);
}

// Uses Describe to call methods instead of reading data: it skips the fields and calls each
// message on the target, with the message's own name as its text.
class MessageCaller final : public FieldVisitor {
 public:
  explicit MessageCaller(Dialog& target) : target_(target) {}

 private:
  void OnField(const Field&) override {}
  void OnMessage(std::string_view name, const velkor::Message& message) override { message.Call(target_, name); }
  MessageTarget& target_;
};

TEST(Fields, MethodsCanBeCalledByName) {
  Dialog dialog;
  MessageCaller caller(dialog);
  Describe(caller, dialog);
  EXPECT_EQ(dialog.collected, 1);
  // Show received its own name as the argument, while Collect takes none and ignores it.
  EXPECT_EQ(dialog.shown, "Show");
}

}  // namespace velkor::tests
