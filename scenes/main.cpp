// velkor-scenes: see kUsage.

#include "base/async/workers.h"
#include "base/exceptions.h"
#include "scenes/headless.h"
#include "scenes/scene_list.h"
#include "scenes/sequence_player.h"
#include "scenes/window.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <vector>

namespace {

using namespace velkor;
using namespace velkor::scenes;

constexpr const char* kUsage = R"(velkor-scenes [options] [names]
Shows scenes in a window and steps through them. "engine" means all whose names begin so; without names it is all.

  --list                 prints their names
  --test                 plays all steps without a window and says what is wrong
  --picture FOLDER       does the same and saves a screenshot of each step
  --size 2340x1080       of the window or the screenshots
  --sequence FILE        plays all event sequences of a document without a window and prints what happens when
)";

// The views point into the arguments of main, which live as long as the program.
struct Options {
  bool isList = false, isTest = false;
  HeadlessOptions headless;
  std::string_view sequence;
  std::vector<std::string_view> names;
};

/// False when they make no sense.
bool Read(int count, char** arguments, Options& options) {
  for (int i = 1; i < count; ++i) {
    const std::string_view argument = arguments[i];
    // An option that needs a value matches only if something follows it. "--picture" as the last
    // argument falls through to the test for a dash and is refused.
    const bool hasNext = i + 1 < count;
    if (argument == "--list") {
      options.isList = true;
    } else if (argument == "--test") {
      options.isTest = true;
    } else if (argument == "--picture" && hasNext) {
      // Pictures are taken while testing, so this option implies --test.
      options.isTest = true;
      options.headless.images = arguments[++i];
    } else if (argument == "--sequence" && hasNext) {
      options.sequence = arguments[++i];
    } else if (argument == "--size" && hasNext) {
      Screen& screen = options.headless.screen;
      // Both numbers must be read: "2340x1080" gives 2, "2340" gives 1 and is refused.
      if (std::sscanf(arguments[++i], "%dx%d", &screen.width, &screen.height) != 2) return false;
      if (std::min(screen.width, screen.height) < 1 || std::max(screen.width, screen.height) > 8192) return false;
    } else if (argument.starts_with("-")) {
      return false;
    } else {
      options.names.push_back(argument);
    }
  }
  return true;
}

// Takes each scene at most once, even if several names fit it, and keeps the order of AllScenes
// whatever the order of the names.
std::vector<SceneEntry> Choose(const std::vector<std::string_view>& names) {
  std::vector<SceneEntry> chosen;
  for (const SceneEntry& scene : AllScenes()) {
    auto isMeant = [&scene](std::string_view name) { return scene.name.starts_with(name); };
    if (names.empty() || std::ranges::any_of(names, isMeant)) chosen.push_back(scene);
  }
  return chosen;
}

// Makes a scene a googletest case, so that its failures are counted and reported under its name.
// It keeps references, so scene, workers and options must live until the tests have run.
class SceneTest final : public testing::Test {
 public:
  SceneTest(const SceneEntry& scene, Workers& workers, const HeadlessOptions& options)
      : scene_(scene), workers_(workers), options_(options) {}

 private:
  void TestBody() override { PlayWithoutWindow(scene_, workers_, options_); }
  const SceneEntry& scene_;
  Workers& workers_;
  const HeadlessOptions& options_;
};

int Test(const std::vector<SceneEntry>& scenes, const HeadlessOptions& options) {
  // Shared by all scenes; the factories below refer to it, and it lives until RUN_ALL_TESTS has
  // returned.
  Workers workers(0);
  for (const SceneEntry& scene : scenes) {
    // "engine/tweens" becomes the suite "engine" with the test "tweens". Without a slash, find
    // gives npos and npos + 1 is 0, so the whole name serves as both.
    const size_t slash = scene.name.find('/');
    const std::string suite(scene.name.substr(0, slash)), name(scene.name.substr(slash + 1));
    // Googletest calls the factory when the test's turn comes, after this loop, and deletes the
    // test itself. The captured scene is an element of the caller's vector, so it is still there.
    testing::RegisterTest(suite.c_str(), name.c_str(), nullptr, nullptr, __FILE__, __LINE__,
                          [&]() -> testing::Test* { return new SceneTest(scene, workers, options); });
  }
  return RUN_ALL_TESTS();
}

// Turns the result into an exit code: 0 if all went well, 1 if not or if an exception came.
int Play(std::string_view sequences) {
  try {
    return PlaySequences(sequences) ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", MessageOf(error));
    return 1;
  }
}

}  // namespace

// The exit code is 2 if the arguments make no sense, 1 if something failed and 0 otherwise.
// Sequences are handled before any scene is chosen, the list before anything is played, and a
// window opens only if neither was asked for and no test was.
int main(int count, char** arguments) {
  // Comes first because it takes googletest's own flags out of the arguments; Read would refuse
  // them as unknown options.
  testing::InitGoogleTest(&count, arguments);
  Options options;
  if (!Read(count, arguments, options)) {
    fmt::print(stderr, "{}", kUsage);
    return 2;
  }
  if (!options.sequence.empty()) return Play(options.sequence);
  const std::vector<SceneEntry> scenes = Choose(options.names);
  // An error, since a misspelt name would otherwise pass as a test run with nothing in it.
  if (scenes.empty()) {
    fmt::print(stderr, "No scene has such a name. --list prints them all.\n");
    return 2;
  }
  if (options.isList) {
    for (const SceneEntry& scene : scenes) fmt::print("{}\n", scene.name);
    return 0;
  }
  // The leading minus leaves that suite out and keeps all others. It replaces a filter given on
  // the command line.
  if (!options.names.empty()) GTEST_FLAG_SET(filter, "-PlayWithoutWindowTest.*");  // only what was asked for
  if (options.isTest) return Test(scenes, options.headless);
  try {
    // The window begins with the first chosen scene.
    ShowWindow(scenes.front().name, options.headless.screen);
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\nWithout a display, --test and --picture work.\n", MessageOf(error));
    return 1;
  }
}
