#include "base/named_table.h"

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

struct NoServices : Services {
  void* Find(const BindingKey&) override { return nullptr; }
  void* FindOrMake(TypeKey, detail::ManageObject) override { return nullptr; }
  std::string WhyMissing(const BindingKey&) override { return "nothing is bound"; }
};

TEST(NamedTableTest, MakesWhatItsRowsSay) {
  NoServices services;
  NamedTable<Shape> shapes;
  shapes.Add<Triangle>("Triangle");
  shapes.Add("dot", [](Services&) { return std::make_unique<Shape>(); });
  EXPECT_EQ(shapes.Make("triangle", services)->corners, 3);
  EXPECT_EQ(shapes.Make("square", services), nullptr);
  EXPECT_THROW(shapes.Add<Triangle>("DOT"), std::logic_error);
  EXPECT_THAT(shapes.Names(), testing::ElementsAre("dot", "Triangle"));
}

}  // namespace
}  // namespace velkor
