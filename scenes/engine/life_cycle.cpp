/*
 * Checks in which order an object's components hear of its life. A component appends the name of
 * each hook to a string, and the coroutine drives one lantern through activation, a new parent,
 * hiding, showing and destruction. After a step it compares the string with the expected lines and
 * empties it, so that the next check sees new hooks alone.
 */
#include "scenes/stage.h"

namespace velkor::scenes {
namespace {

/// Writes down which of its hooks have run.
class Diary final : public Component {
 public:
  std::function<void(std::string)> write;

  void OnCreated() override { Write("created"); }
  void OnEnabled() override { Write("enabled"); }
  void OnFirstFrame() override { Write("first frame"); }
  void OnUpdate() override {
    // Sets the flag and writes if it was unset, so the many frames of a 0.1 s wait leave one line.
    if (!std::exchange(hasUpdated_, true)) Write("updated");
  }
  void OnLateUpdate() override {
    if (!std::exchange(hasLateUpdated_, true)) Write("updated late");
  }
  void OnParentChanged() override { Write("moved to another parent"); }
  void OnDisabled() override { Write("disabled"); }
  void OnDestroyed() override { Write("destroyed"); }

 private:
  void Write(const char* hook) {
    if (write) write(hook);
  }
  bool hasUpdated_ = false, hasLateUpdated_ = false;
};

}  // namespace

Task<> CoEngineLifeCycle(Stage& stage) {
  Text& page = stage.AddText("", {300, 0}, 44);
  std::string written;
  GameObject& lantern = stage.AddSprite("Fair/LanternGold", {-400, 0});
  lantern.SetLocalScale({4, 4, 4});
  // Hidden before the component is added, so OnCreated waits until write is set; Write drops what
  // comes earlier.
  lantern.SetActive(false);
  lantern.AddComponent<Diary>().write = [&](const std::string& hook) {
    written += hook + "\n";
    page.SetText(written);
  };
  co_await Seconds(0.1);
  EXPECT_EQ(written, "") << "what was never active has nothing to tell";

  co_await stage.Step("The lantern is activated");
  co_await EndOfFrame();
  lantern.SetActive(true);
  co_await Seconds(0.1);
  EXPECT_EQ(std::exchange(written, ""), "created\nenabled\nfirst frame\nupdated\nupdated late\n");

  co_await stage.Step("It gets a parent, is hidden and shown again");
  lantern.SetParent(&stage.GetScene().Create("Parent"));
  lantern.SetActive(false);
  lantern.SetActive(true);
  co_await Seconds(0.1);
  // No second "created" or "first frame": those hooks run once in a component's life, while
  // enabling repeats.
  EXPECT_EQ(std::exchange(written, ""), "moved to another parent\ndisabled\nenabled\n");

  co_await stage.Step("It is destroyed");
  lantern.Destroy();
  // Compared without waiting for a frame, so both hooks must run inside Destroy.
  EXPECT_EQ(written, "disabled\ndestroyed\n");
  co_await NextFrame();
}

}  // namespace velkor::scenes
