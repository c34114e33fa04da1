/*
 * Fills a table that makes objects by name, then checks that names match in any letter case, can't
 * be added twice and give null when unknown.
 */
#include "base/reflect/named_table.h"

#include "tests/support/test_services.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

struct Shape {
  virtual ~Shape() = default;
  int corners = 0;
};
struct Triangle : Shape {
  Triangle() { corners = 3; }
};

TEST(NamedTableTest, MakesWhatItsRowsSay) {
  TestServices services;
  NamedTable<Shape> shapes;
  shapes.Add<Triangle>("Triangle");
  shapes.Add("dot", [](Services&) { return std::make_unique<Shape>(); });
  EXPECT_EQ(shapes.Make("triangle", services)->corners, 3);
  EXPECT_EQ(shapes.Make("square", services), nullptr);
  EXPECT_THROW(shapes.Add<Triangle>("DOT"), std::logic_error);
  // Sorted without regard to case: by bytes, `T` would come before `d`.
  EXPECT_THAT(shapes.Names(), testing::ElementsAre("dot", "Triangle"));
}

}  // namespace
}  // namespace velkor
