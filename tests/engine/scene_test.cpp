/*
 * Checks the scene by writing down the hooks of its components, in one list, in the order in which
 * they run. Tests make objects, run frames by hand and take the calls, which empties the list, so
 * each expectation sees only what came since the last one. Actions hung on a hook change the scene
 * while it is still calling hooks, which is where order matters most. The later tests look at
 * references, tasks, lookups, places in the world and the order of siblings.
 */
#include "engine/scene/scene.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all recorders, so that the order between objects shows and not only the order within
// one.
std::vector<std::string> calls;

std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

/// Writes down its hooks, and can do something in one of them.
class Recorder : public Component {
 public:
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnFirstFrame() override { Note("first frame"); }
  void OnUpdate() override { Note("update"); }
  void OnLateUpdate() override { Note("late"); }
  void OnParentChanged() override { Note("parent"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }

  // The hook is named by the text that is written down, such as "first frame". A second action for
  // the same hook replaces the first.
  void Do(std::string hook, std::function<void()> action) { actions_[std::move(hook)] = std::move(action); }
  using Component::Keep;
  using Component::StartTask;

 private:
  void Note(const std::string& hook) {
    // Written down before the action runs, so hooks that the action sets off come after the one
    // that caused them.
    calls.push_back(Object().Name() + " " + hook);
    if (auto action = actions_.find(hook); action != actions_.end()) action->second();
  }
  std::map<std::string, std::function<void()>> actions_;
};

class SceneTest : public testing::Test {
 protected:
  // Members are destroyed after the destructor's body, so anything written down while the scene
  // goes is still in the list when the next test begins.
  SceneTest() { calls.clear(); }
  ~SceneTest() override { calls.clear(); }

  // Under an inactive parent this calls no hook yet; otherwise the recorder is created and enabled
  // before it returns.
  Recorder& Make(std::string name, GameObject* parent = nullptr) {
    return scene.Create(std::move(name), parent).AddComponent<Recorder>();
  }
  void Frame(double seconds = 0.1) { frames.Run(seconds); }

  FrameLoop frames;
  // Takes the frame loop by reference, so it has to come after it, and it is destroyed before it.
  Scene scene{frames};
};

TEST_F(SceneTest, HooksRunInTheOrderOfAFrame) {
  Make("A");
  // These two run at once, within the adding of the component; the first frame waits for the loop.
  EXPECT_THAT(TakeCalls(), ElementsAre("A created", "A enabled"));
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("A first frame", "A update", "A late"));
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("A update", "A late"));
  scene.Find("A")->Destroy();
  EXPECT_THAT(TakeCalls(), ElementsAre("A disabled", "A destroyed"));
  Frame();
  EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(SceneTest, AnInactiveTreeRunsNothingUntilItIsActivated) {
  GameObject& root = scene.Create("Root");
  root.SetActive(false);
  Make("A", &root);
  Make("B", root.Find("A"));
  Frame();
  root.Find("A")->Destroy();
  // What was never created is not destroyed either: A and B go without a single hook.
  EXPECT_THAT(TakeCalls(), IsEmpty());

  Make("C", &root);
  Make("D", root.Find("C"));
  root.SetActive(true);
  // The whole tree is created before anything in it is enabled, so an enabled hook can count on
  // its neighbours being created.
  EXPECT_THAT(TakeCalls(), ElementsAre("C created", "D created", "C enabled", "D enabled"));
  root.SetActive(false);
  root.SetActive(true);
  // Creation happens once. Showing the tree again only enables it.
  EXPECT_THAT(TakeCalls(), ElementsAre("C disabled", "D disabled", "C enabled", "D enabled"));
}

TEST_F(SceneTest, HooksMayDeactivateOrDestroyTheirOwnObject) {
  GameObject& root = scene.Create("Root");
  root.SetActive(false);
  Recorder &a = Make("A", &root), &b = Make("B", &root), &c = Make("C", &root);
  // A is inactive by the time it would be enabled, so that hook is missing until it is activated
  // below.
  a.Do("created", [&] { a.Object().SetActive(false); });
  // B was never enabled, so it is destroyed without being disabled first. C, destroyed while it is
  // being enabled, gets both hooks.
  b.Do("created", [&] { b.Object().Destroy(); });
  c.Do("enabled", [&] { c.Object().Destroy(); });
  root.SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("A created", "B created", "B destroyed", "C created", "C enabled", "C disabled",
                                       "C destroyed"));
  a.Object().SetActive(true);
  a.Do("update", [&] { a.Object().Destroy(); });
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("A enabled", "A first frame", "A update", "A disabled", "A destroyed"));
}

TEST_F(SceneTest, HooksMayChangeTheWholeTreeUnderTheirFeet) {
  GameObject& root = scene.Create("Root");
  root.SetActive(false);
  Recorder &a = Make("A", &root), &b = Make("B", &root);
  a.Do("created", [&] {
    root.SetActive(false);
    root.SetActive(true);  // B is created and both are enabled in here
    Make("New", &root);
  });
  // Runs inside A's created hook, so A is gone before New is made. The outer activation then finds
  // nothing left to do and repeats no hook.
  b.Do("enabled", [&] { a.Object().Destroy(); });
  root.SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("A created", "B created", "A enabled", "B enabled", "A disabled", "A destroyed",
                                       "New created", "New enabled"));
}

TEST_F(SceneTest, AHookMayShowAgainWhatIsBeingHidden) {
  GameObject& root = scene.Create("Root");
  Recorder& a = Make("A", &root);
  Make("B", &root);
  // Root is active again when A's hook returns, so the hiding stops before it reaches B, which
  // notices nothing.
  a.Do("disabled", [&] { root.SetActive(true); });
  TakeCalls();
  root.SetActive(false);
  EXPECT_THAT(TakeCalls(), ElementsAre("A disabled", "A enabled"));
  Frame();
  // A was disabled and enabled again, which puts it behind B in the order of the frame.
  EXPECT_THAT(TakeCalls(), ElementsAre("B first frame", "A first frame", "B update", "A update", "B late", "A late"));
}

TEST_F(SceneTest, ARemovedComponentDoesNotComeBack) {
  Recorder& a = Make("A");
  for (const char* hook : {"disabled", "destroyed"}) {
    // Hiding and showing the object would normally enable its components. One that is being
    // removed must stay out, or it would be enabled after its end.
    a.Do(hook, [&] {
      a.Object().SetActive(false);
      a.Object().SetActive(true);
    });
  }
  TakeCalls();
  a.Remove();
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("A disabled", "A destroyed"));
}

TEST_F(SceneTest, WhatAHookMakesWaitsForTheNextUpdateButHasItsFirstFrame) {
  Recorder& a = Make("A");
  a.Do("first frame", [&] { a.Do("update", [&] { a.Do("update", [] {}), Make("B"); }); });
  TakeCalls();
  Frame();
  // B comes too late for this round of updates, but its first frame still runs before any late
  // update, so its late hook does not see it unprepared.
  EXPECT_THAT(TakeCalls(),
              ElementsAre("A first frame", "A update", "B created", "B enabled", "B first frame", "A late", "B late"));
}

TEST_F(SceneTest, AHookThatThrowsDoesNotStopTheOthers) {
  // Only this one call is lost: B still has its update, and A itself still has its late one.
  Make("A").Do("update", [] { throw std::runtime_error("expected by the test"); });
  Make("B");
  TakeCalls();
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("A first frame", "B first frame", "A update", "B update", "A late", "B late"));
}

TEST_F(SceneTest, DestroyedObjectsAreGoneAtOnceButTheirMemoryLastsTheFrame) {
  Recorder& a = Make("A");
  Make("B", &a.Object());
  Ref<Recorder> ref = a;
  Ref<GameObject> child = a.Object().Find("B");
  Ref<GameObject> unset;
  a.Do("update", [&] {
    a.Object().Destroy();
    EXPECT_EQ(scene.Find("A"), nullptr);
    EXPECT_FALSE(ref);
    // A reference whose object has ended is gone, while one that was never set is merely empty;
    // the last line of the test tells them apart.
    EXPECT_TRUE(ref.IsGone());
    EXPECT_TRUE(child.IsGone());
    // The hook is still running in the destroyed component, so its memory has to last until the
    // hooks of the frame are through.
    EXPECT_EQ(a.Object().Name(), "A");
  });
  Frame();
  Make("A");  // takes the place in memory and the reference's slot
  // The new A must not bring the old reference back to life, even though it may live at the same
  // address.
  EXPECT_TRUE(ref.IsGone());
  EXPECT_FALSE(unset.IsGone());
}

TEST_F(SceneTest, ALateEndComesBeforeTheFrameIsDrawn) {
  Ref<GameObject> late = scene.Create("Late"), later = scene.Create("Later");
  Subscription drawing = frames.At(FrameStep::Draw).AddListener([&] {
    EXPECT_FALSE(late);
    // Frames end at 0.3, 0.6, 0.9 and 1.2, and the object is due at 1. The limit lies between the
    // third and the fourth, away from rounding errors.
    EXPECT_EQ(bool(later), frames.Clock().Time() < 0.95);
  });
  late->DestroyAfter(0);
  later->DestroyAfter(1);
  // Even with no delay the end waits for the loop, unlike a plain Destroy.
  EXPECT_TRUE(late);
  for (int i = 0; i < 4; ++i) Frame(0.3);
  EXPECT_TRUE(later.IsGone());
}

TEST_F(SceneTest, TasksAndListenersEndWithTheirComponent) {
  Signal<> signal;
  int heard = 0, steps = 0;
  auto count = [](int& steps) -> Task<> {
    while (true) {
      ++steps;
      co_await NextFrame();
    }
  };
  Recorder& a = Make("A");
  a.Keep(signal.AddListener([&] { ++heard; }));
  TaskHandle task = a.StartTask(count(steps));
  Frame();
  signal.Dispatch();
  // One step is made at once when the task starts, up to its first wait, and one in the frame.
  EXPECT_EQ(steps, 2);
  a.Object().SetActive(false);
  EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
  // An inactive component takes no tasks: this one is stopped before its first step, so the count
  // stays at 2.
  EXPECT_EQ(a.StartTask(count(steps)).Outcome(), TaskOutcome::Stopped);
  signal.Dispatch();
  // Being inactive ends tasks but not listeners. What is kept lasts until the component is
  // destroyed.
  EXPECT_EQ(heard, 2);
  a.Object().Destroy();
  signal.Dispatch();
  EXPECT_EQ(heard, 2);
  EXPECT_EQ(steps, 2);
}

TEST_F(SceneTest, ATaskMayDestroyItsOwnObject) {
  auto destroyItself = [](Recorder& recorder, int& steps) -> Task<> {
    co_await NextFrame();
    recorder.Object().Destroy();
    ++steps;  // what was begun is finished, up to the next wait
    co_await NextFrame();
    ++steps;
  };
  int steps = 0;
  Recorder& a = Make("A");
  TaskHandle task = a.StartTask(destroyItself(a, steps));
  // The first frame destroys the object and makes the one step. The other two show that the second
  // wait is never followed by another.
  Frame();
  Frame();
  Frame();
  EXPECT_EQ(steps, 1);
  EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
}

TEST_F(SceneTest, WhatAParentHoldsOutlivesItsChildren) {
  Recorder& parent = Make("Parent");
  Recorder& child = Make("Child", &parent.Object());
  TakeCalls();
  parent.Keep(Subscription([] { calls.emplace_back("parent's service closes"); }));
  child.Keep(Subscription([] { calls.emplace_back("child listens no more"); }));
  parent.Object().Destroy();
  // The tree ends in rounds. Hooks run from the parent down, first all disabled and then all
  // destroyed; what the components keep is let go from the children up, so a child can use its
  // parent's things to the last.
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent disabled", "Child disabled", "Parent destroyed", "Child destroyed",
                                       "child listens no more", "parent's service closes"));
}

TEST_F(SceneTest, ComponentsAreDisabledAndRemovedOneByOne) {
  Recorder& a = Make("A");
  a.SetEnabled(false);
  Frame();
  a.SetEnabled(true);
  TakeCalls();
  a.Remove();
  EXPECT_THAT(TakeCalls(), ElementsAre("A disabled", "A destroyed"));
  // The object outlives its component and can still be found.
  EXPECT_EQ(scene.Find("A")->GetComponent<Recorder>(), nullptr);
}

TEST_F(SceneTest, LookupsByPathNameAndTag) {
  GameObject& root = scene.Create("Root");
  GameObject& empty = scene.Create("Body", &root);
  GameObject& body = scene.Create("Body", &root);
  GameObject& title = scene.Create("Title", &body);
  title.SetTag("Headline");
  // The first Body has no Title, so the search goes on to the second of that name instead of
  // giving up.
  EXPECT_EQ(root.Find("Body/Title"), &title);
  EXPECT_EQ(scene.Find("Root/Body/Title"), &title);
  // Among equal names the first sibling wins.
  EXPECT_EQ(scene.Find("Root/Body"), &empty);
  EXPECT_EQ(scene.FindWithTag("Headline"), &title);
  EXPECT_EQ(title.Path(), "Root/Body/Title");
  body.SetActive(false);
  // A search that starts at an object also finds what is inactive, while those of the scene leave
  // it out.
  EXPECT_EQ(root.Find("Body/Title"), &title);
  EXPECT_EQ(root.FindDeep("Title"), &title);
  EXPECT_EQ(scene.Find("Root/Body/Title"), nullptr);
  EXPECT_EQ(scene.FindDeep("Title"), nullptr);
  EXPECT_EQ(scene.FindWithTag("Headline"), nullptr);
  // The slash at the end asks for one more child, whose name is empty.
  EXPECT_EQ(root.Find("Body/Title/"), nullptr);
}

// Not a component itself, but something that a component can be as well.
struct Clickable {
  virtual ~Clickable() = default;
};
class ClickRecorder final : public Recorder, public Clickable {};

TEST_F(SceneTest, ComponentsAreFoundByTypeBaseAndInterface) {
  GameObject& root = scene.Create("Root");
  GameObject& child = scene.Create("Child", &root);
  ClickRecorder& recorder = child.AddComponent<ClickRecorder>();
  GameObject& below = scene.Create("Below", &child);
  EXPECT_EQ(child.GetComponent<Recorder>(), &recorder);
  EXPECT_EQ(root.GetComponentInChildren<Clickable>(), &recorder);
  EXPECT_EQ(below.GetComponentInParent<Clickable>(), &recorder);
  // This looks at the object alone; children and parents have searches of their own, which begin
  // there.
  EXPECT_EQ(root.GetComponent<Clickable>(), nullptr);
  Ref<Clickable> ref = recorder;
  child.SetActive(false);
  EXPECT_EQ(root.GetComponentInChildren<Clickable>(), nullptr);
  // The flag brings in what is inactive, which the search above passes over.
  EXPECT_THAT(root.GetComponentsInChildren<Clickable>(true), ElementsAre(&recorder));
  recorder.Remove();
  // A reference to the interface follows the component behind it and ends with it.
  EXPECT_TRUE(ref.IsGone());
}

void ExpectPlace(Vector3 actual, Vector3 expected) {
  EXPECT_LT(Distance(actual, expected), 0.01f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST_F(SceneTest, ReparentingKeepsTheWorldPlaceOrTheLocalOne) {
  GameObject& left = scene.Create("Left");
  left.SetLocalPosition({-100, 0, 0});
  left.SetLocalScale({2, 2, 2});
  GameObject& right = scene.Create("Right");
  right.SetLocalPosition({100, 50, 0});
  right.SetLocalRotation({0, 0, 90});
  right.SetLocalScale({4, 2, 1});
  GameObject& child = scene.Create("Child", &left);
  child.SetLocalPosition({10, 0, 0});
  GameObject& inner = scene.Create("Inner", &child);
  inner.SetLocalPosition({5, 0, 0});
  // Left scales by 2: the child is at -100 + 2 * 10 = -80, and the inner one at -80 + 2 * 5 = -70.
  ExpectPlace(inner.Position(), {-70, 0, 0});

  child.SetParent(&right);
  ExpectPlace(child.Position(), {-80, 0, 0});
  ExpectPlace(child.Rotation(), {0, 0, 0});
  // Without a turn in the world it has to undo the 90 of its parent: -90, read back as 270.
  ExpectPlace(child.LocalRotation(), {0, 0, 270});
  // Holds only if the child's own scale is fitted to the new parent. World x is now along Right's
  // y, scaled by 2, so 1 is enough to keep the 2 it had under Left.
  ExpectPlace(inner.Position(), {-70, 0, 0});

  child.SetParent(&left, false);
  // Keeping the local place leaves the numbers as they are, and the object moves in the world
  // instead.
  ExpectPlace(child.LocalRotation(), {0, 0, 270});
}

TEST_F(SceneTest, ParentsScaledToNothingDoNotSwallowTheirChildren) {
  GameObject& dialog = scene.Create("Dialog");
  dialog.SetLocalPosition({100, 0, 0});
  dialog.SetLocalRotation({0, 0, 90});
  GameObject& card = scene.Create("Card");
  card.SetLocalScale({2, 3, 1});
  // A scale of zero cannot be divided by when the world place is turned into a local one. The
  // second case is flat in z only.
  for (Vector3 scale : {Vector3(0, 0, 0), Vector3(1, 1, 0)}) {
    dialog.SetLocalScale(scale);
    card.SetParent(&dialog);
    card.SetParent(nullptr);
    // Going in and out again must give back the same scale, not zero or infinity.
    ExpectPlace(card.LocalScale(), {2, 3, 1});
    card.SetParent(&dialog);
    card.SetPosition({100, 10, 0});
    dialog.SetLocalScale({1, 1, 1});
    // The local place was worked out as if the parent's scale were 1, so it fits once that is the
    // scale.
    ExpectPlace(card.Position(), {100, 10, 0});
    ExpectPlace(card.WorldScale(), {2, 3, 1});
    card.SetParent(nullptr);
  }
}

TEST_F(SceneTest, ReparentingFollowsActivityAndRefusesCircles) {
  GameObject& hidden = scene.Create("Hidden");
  hidden.SetActive(false);
  Recorder& a = Make("A");
  GameObject& below = scene.Create("Below", &a.Object());
  TakeCalls();
  a.Object().SetParent(&hidden);
  // The hook about the parent comes last, when the activity already matches the new place.
  EXPECT_THAT(TakeCalls(), ElementsAre("A disabled", "A parent"));
  a.Object().SetParent(&below);
  // An object cannot go below its own child. The refusal leaves the parent as it was and calls no
  // hooks, as the next list shows.
  EXPECT_EQ(a.Object().Parent(), &hidden);
  a.Object().SetParent(nullptr);
  EXPECT_THAT(TakeCalls(), ElementsAre("A enabled", "A parent"));
}

TEST_F(SceneTest, SiblingsKeepTheirOrder) {
  GameObject& root = scene.Create("Root");
  GameObject &a = scene.Create("A", &root), &b = scene.Create("B", &root), &c = scene.Create("C", &root);
  c.SetSiblingIndex(0);
  EXPECT_THAT(root.Children(), ElementsAre(&c, &a, &b));
  // An index past the end means the last place.
  c.SetSiblingIndex(99);
  EXPECT_THAT(root.Children(), ElementsAre(&a, &b, &c));
  EXPECT_EQ(b.SiblingIndex(), 1);
}

}  // namespace
}  // namespace velkor
