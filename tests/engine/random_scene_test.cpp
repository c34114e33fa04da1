// Hooks that do whatever they like to the scene, at random: nothing may break, and in the end everything is as its
// flags say.

#include "base/log/log_capture.h"
#include "base/random.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

class Wild;

class RandomScene {
 public:
  explicit RandomScene(uint32_t seed) : random_(seed) {}

  // Changes come both from outside, five before each frame, and from the hooks that these changes
  // and the frame set off. The tree is checked only between frames, when no hook is halfway
  // through a change.
  void Play() {
    for (int frame = 0; frame < 50; ++frame) {
      for (int i = 0; i < 5; ++i) ChangeSomething();
      frames_.Run(0.01);
      for (const GameObject* root : scene_.Roots()) Check(*root, true);
    }
    // Hooks that run after the play, such as any during the teardown, must leave the scene alone.
    isCalm_ = true;
  }
  bool OneIn(int number) { return random_.Between(1, number) == 1; }
  void ChangeSomething();

 private:
  // Forgets the objects that are gone before it chooses, and gives null when none is left.
  GameObject* Pick() {
    std::erase_if(objects_, [](const Ref<GameObject>& object) { return !object; });
    return objects_.empty() ? nullptr : random_.Pick(objects_).Get();
  }
  // A copy brings its children along, and they have to be in the list too to be picked.
  void Add(GameObject& object) {
    objects_.emplace_back(object);
    for (GameObject* child : object.Children()) Add(*child);
  }
  void Change(GameObject& object);
  void Check(const GameObject& object, bool isParentActive);

  Random random_;
  FrameLoop frames_;
  std::vector<Ref<GameObject>> objects_;
  int depth_ = 0;
  bool isCalm_ = false;
  // Comes last so that it is destroyed first, while the random numbers, the list and the frame
  // loop that hooks may need still exist.
  Scene scene_{frames_};
};

// The way from a hook to its scene. It must be set before the play, since hooks use it without
// asking.
RandomScene* present = nullptr;

class Wild final : public Component {
 public:
  bool wasCreated = false, isOn = false;
  Ref<Wild> other;

  void OnCreated() override {
    // The flag is turned before acting, because the action may run other hooks of this same
    // component before it returns.
    EXPECT_FALSE(std::exchange(wasCreated, true));
    Act();
  }
  void OnEnabled() override {
    EXPECT_TRUE(wasCreated && !std::exchange(isOn, true));
    Act();
  }
  void OnUpdate() override {
    EXPECT_TRUE(isOn && IsActiveAndEnabled());
    Act();
  }
  void OnParentChanged() override { Act(); }
  void OnDisabled() override {
    EXPECT_TRUE(std::exchange(isOn, false));
    Act();
  }
  void OnDestroyed() override {
    EXPECT_TRUE(wasCreated && !isOn);
    Act();
  }

 private:
  friend void Describe(Fields& f, Wild& wild) { f("Other", wild.other); }
  static void Act() {
    if (present->OneIn(4)) present->ChangeSomething();
  }
};

void RandomScene::ChangeSomething() {
  // A change runs hooks, which may make changes in turn. At most four are nested in each other, or
  // a chain of hooks might never end.
  if (isCalm_ || depth_ > 3) return;
  ++depth_;
  GameObject* object = Pick();
  try {
    if (object && !OneIn(4)) {
      Change(*object);
    } else if (objects_.size() < 30) {
      Add(scene_.Create("Object", object));
      objects_.back()->AddComponent<Wild>();
    }
  } catch (const std::logic_error&) {  // nothing can join what is being destroyed
  }
  // Reached after a refused change as well, because the exception is caught above it.
  --depth_;
}

void RandomScene::Change(GameObject& object) {
  auto* wild = object.GetComponent<Wild>();
  switch (random_.Between(0, 7)) {
    case 0:
      return object.Destroy();
    case 1:
    case 2:
      return object.SetActive(!object.IsActive());
    case 3:
      // The pick may be null, which makes a root, or the object itself or one below it, which the
      // scene refuses.
      return object.SetParent(Pick(), OneIn(2));
    case 4:
      if (objects_.size() < 30) Add(scene_.Instantiate(object, Pick()));
      return;
    case 5:
      if (wild) return wild->Remove();
      object.AddComponent<Wild>();
      return;
    case 6:
      if (wild) wild->SetEnabled(!wild->IsEnabled());
      return;
    default:
      // There is always something to pick here: the object being changed is alive and in the list.
      if (wild) wild->other = Pick()->GetComponent<Wild>();
  }
}

void RandomScene::Check(const GameObject& object, bool isParentActive) {
  // The expected activity is worked out from the top down, from each object's own flag and that of
  // its parent.
  EXPECT_EQ(object.IsActiveInHierarchy(), isParentActive && object.IsActive());
  const auto* wild = object.GetComponent<Wild>();
  if (wild) EXPECT_EQ(wild->isOn, wild->IsActiveAndEnabled());
  for (const GameObject* child : object.Children()) Check(*child, object.IsActiveInHierarchy());
}

TEST(RandomSceneTest, StandsWhateverHooksDo) {
  LogCapture refusals;  // objects that should become children of their own
  for (uint32_t seed = 0; seed < 50 && !HasFailure(); ++seed) {
    // The seed decides all the choices, so the one named in a failure can be played again.
    SCOPED_TRACE(seed);
    RandomScene scene(seed);
    present = &scene;
    scene.Play();
  }
}

}  // namespace
}  // namespace velkor
