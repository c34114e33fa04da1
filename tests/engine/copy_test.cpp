/*
 * Copies object trees within a scene and checks what the copies hold. The fixture gives a scene
 * and two sets of services; each test builds a tree whose Card components refer to objects inside
 * and outside it, then instantiates it. Describe tells the engine which members of a Card are its
 * fields, and the tests compare those with the undescribed ones. OnCreated and Inject leave traces
 * in the card, from which the tests read when the engine called them and with what.
 */
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "tests/support/test_services.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

struct Tappable {
  virtual ~Tappable() = default;
};

class Card final : public Component, public Tappable {
 public:
  // Keeps what title held at this moment, so a test can tell whether the fields were filled before
  // the call.
  void OnCreated() override { nameWhenCreated = title ? title->Name() : "no title"; }
  void Inject(std::string& text) { injected = text; }

  Ref<GameObject> title;
  Ref<Card> neighbour;
  Ref<Tappable> tappable;
  std::vector<Ref<GameObject>> lights;
  int price = 0;
  int clicks = 0;  // state, not a field
  std::string injected, nameWhenCreated;

  friend void Describe(Fields& f, Card& c) {
    f("Title", c.title)("Neighbour", c.neighbour)("Tappable", c.tappable)("Lights", c.lights)("Price", c.price);
  }
};

class CopyTest : public testing::Test {
 protected:
  FrameLoop frames;
  Scene scene{frames};
  std::string first = "first", second = "second";
  // Both are built from the strings above, so those must be declared first.
  TestServices services{first}, otherServices{second};
};

TEST_F(CopyTest, ACopyRefersToItsOwnObjectsWhereTheOriginalDid) {
  GameObject& outside = scene.Create("Outside");
  GameObject& root = scene.Create("Root", nullptr, &services);
  GameObject& title = scene.Create("Title", &root);
  Card& card = root.AddComponent<Card>();
  Card& other = title.AddComponent<Card>();
  card.title = title;
  card.neighbour = other;
  card.tappable = other;
  // One light outside the copied tree, one inside and one empty: the copy should keep the first,
  // replace the second and leave the third empty.
  card.lights = {outside, title, {}};
  other.neighbour = card;
  card.price = 5;
  card.clicks = 3;
  root.SetLocalPosition({1, 2, 3});

  GameObject& copy = scene.Instantiate(root, &outside, &otherServices);
  Card& copied = *copy.GetComponent<Card>();
  GameObject* copiedTitle = copy.Find("Title");
  EXPECT_EQ(copy.Path(), "Outside/Root");
  EXPECT_EQ(copy.LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(copied.title.Get(), copiedTitle);
  EXPECT_EQ(copied.neighbour.Get(), copiedTitle->GetComponent<Card>());
  EXPECT_EQ(copied.tappable.Get(), copiedTitle->GetComponent<Card>());
  EXPECT_EQ(copiedTitle->GetComponent<Card>()->neighbour.Get(), &copied);
  EXPECT_THAT(copied.lights, testing::ElementsAre(Ref(outside), Ref(copiedTitle), Ref<GameObject>()));
  EXPECT_EQ(copied.price, 5);
  EXPECT_EQ(copied.clicks, 0);
  EXPECT_EQ(copied.injected, "second");
  EXPECT_EQ(copied.nameWhenCreated, "Title");
  EXPECT_EQ(card.title.Get(), &title);
}

TEST_F(CopyTest, ACopyMayJoinItsOriginal) {
  GameObject& root = scene.Create("Root");
  scene.Create("Child", &root);
  scene.Instantiate(root, &root);
  // Child and the copy. The copy itself has one child, so it was not copied into itself while
  // joining the tree.
  EXPECT_EQ(root.Children().size(), 2);
  EXPECT_EQ(root.Find("Root")->Children().size(), 1);
}

TEST_F(CopyTest, CopiesOfInactiveObjectsWaitAndThoseOfActiveOnesCanBeToldTo) {
  GameObject& root = scene.Create("Root", nullptr, &services);
  root.AddComponent<Card>();
  GameObject& waiting = scene.InstantiateInactive(root);
  EXPECT_FALSE(waiting.IsActive());
  // Still empty, not "no title": OnCreated waits until the object is first activated.
  EXPECT_EQ(waiting.GetComponent<Card>()->nameWhenCreated, "");
  waiting.SetActive(true);
  EXPECT_EQ(waiting.GetComponent<Card>()->nameWhenCreated, "no title");
  root.SetActive(false);
  EXPECT_FALSE(scene.Instantiate(root).IsActive());
}

TEST_F(CopyTest, ACopyThatMissesAServiceLeavesNothingBehind) {
  TestServices empty;
  GameObject& root = scene.Create("Root", nullptr, &services);
  root.AddComponent<Card>();
  EXPECT_THROW(scene.Instantiate(root, nullptr, &empty), MissingBindingException);
  EXPECT_THROW(scene.Create("Bare").AddComponent<Card>(), std::logic_error);
  // Root and Bare. The failed copy would have been a third root.
  EXPECT_EQ(scene.Roots().size(), 2);
}

}  // namespace
}  // namespace velkor
