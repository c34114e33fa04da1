/*
 * Measures the scene without drawing: frames with moving objects, position changes under one
 * parent, switching a subtree on and off, and creating objects from template files. The Symbol
 * component supplies both the work of each update and the fields that templates fill in. The scene
 * benchmarks build their objects before timing, while the template ones write their files to a
 * temporary folder first and then time copying or loading.
 */
#include "base/files.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "tests/support/temporary_folder.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

class Symbol final : public Component {
 public:
  // Steps x through 1 to 99 and then 0, so each update really changes the position.
  void OnUpdate() override { Object().SetLocalPosition({static_cast<float>(++frame_ % 100), 0, 0}); }

  std::string text = "Fox";
  Color color;
  Ref<GameObject> light;
  int size = 1, order = 0;
  friend void Describe(Fields& f, Symbol& s) {
    f("Text", s.text)("Color", s.color)("Light", s.light)("Size", s.size)("Order", s.order);
  }

 private:
  int frame_ = 0;
};

/// What a slot screen's scene objects cost without drawing: 500 hidden copies, 60 moving ones with a child each.
void FrameOfBusyScene(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& hidden = scene.Create("Hidden");
  hidden.SetActive(false);
  std::vector<GameObject*> lights;
  for (int i = 0; i < 560; ++i) {
    // The first 500 go under the inactive parent and the last 60 to the top of the scene. Each
    // symbol adds one light, so index i in the list belongs to symbol i.
    GameObject& symbol = scene.Create("Symbol", i < 500 ? &hidden : nullptr);
    symbol.AddComponent<Symbol>();
    lights.push_back(&scene.Create("Light", &symbol));
  }
  for (auto _ : state) {
    frames.Run(1.0 / 60);
    // Reads only the lights of the 60 moving symbols. Their world positions depend on a parent
    // that has just moved.
    for (size_t i = 500; i < lights.size(); ++i) benchmark::DoNotOptimize(lights[i]->Position());
  }
}
BENCHMARK(FrameOfBusyScene)->Unit(benchmark::kMicrosecond);

void MovingFiveThousandObjects(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& parent = scene.Create("Parent");
  for (int i = 0; i < 5000; ++i) scene.Create("Symbol", &parent);
  float x = 0;
  for (auto _ : state) {
    // A new value each time, so no iteration sets a position the objects already have.
    ++x;
    for (GameObject* object : parent.Children()) object->SetLocalPosition({x, 0, 0});
    // A second pass, so that all objects have moved before the first position is read.
    for (GameObject* object : parent.Children()) benchmark::DoNotOptimize(object->Position());
  }
}
BENCHMARK(MovingFiveThousandObjects)->Unit(benchmark::kMicrosecond);

void ShowingAndHiding500Objects(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& parent = scene.Create("Parent");
  for (int i = 0; i < 500; ++i) scene.Create("Symbol", &parent).AddComponent<Symbol>();
  for (auto _ : state) {
    // One iteration covers both directions and ends in the active state it began with.
    parent.SetActive(false);
    parent.SetActive(true);
  }
}
BENCHMARK(ShowingAndHiding500Objects)->Unit(benchmark::kMicrosecond);

/// 10,000 objects, a component with five fields on each, in 1,000 copies of a template.
void TenThousandObjectsFromTemplates(benchmark::State& state) {
  TemporaryFolder folder;
  std::string children;
  // Nine children and the root make ten objects for each copy, so 1,000 copies give 10,000. The
  // doubled braces come out of fmt::format as single ones.
  for (int i = 0; i < 9; ++i) {
    children +=
        fmt::format(R"({}{{ "Name": "Part{}", "Components": {{ "Symbol": {{ "Light": "." }} }} }})", i ? "," : "", i);
  }
  WriteFile(folder / "Symbol.template",
            fmt::format(R"({{ "Components": {{ "Symbol": {{}} }}, "Children": [{}] }})", children));
  Components components;
  // The name has to match the key under "Components" in the template text.
  components.Add<Symbol>("Symbol");
  Resources resources;
  resources.AddFolder(folder.Path());
  FrameLoop frames;
  Templates templates(frames, components, resources);
  // Loaded before the loop, so reading and parsing the file isn't part of the time.
  Shared<Template> original = resources.Load<Template>("Symbol");
  Scene scene(frames);
  for (auto _ : state) {
    GameObject& parent = scene.Create("Parent");
    for (int i = 0; i < 1000; ++i) scene.Instantiate(*original, &parent);
    // Removing the copies and the zero-length frame after it stay out of the timing.
    state.PauseTiming();
    parent.Destroy();
    frames.Run(0);
    state.ResumeTiming();
  }
}
BENCHMARK(TenThousandObjectsFromTemplates)->Unit(benchmark::kMillisecond);

/// The same number of objects written out in one file, parsing included.
void TenThousandObjectsInOneFile(benchmark::State& state) {
  TemporaryFolder folder;
  std::string rows;
  // 9,999 children and the root make 10,000 objects.
  for (int i = 0; i < 9999; ++i) {
    rows += fmt::format(
        R"({}{{ "Name": "Part{}", "Position": [1, 2, 3], "Components": {{ "Symbol": {{ "Text": "Owl", "Size": 5 }} }} }})",
        i ? ",\n" : "", i);
  }
  WriteFile(folder / "All.template", fmt::format(R"({{ "Children": [{}] }})", rows));
  Components components;
  components.Add<Symbol>("Symbol");
  FrameLoop frames;
  for (auto _ : state) {
    // New in each iteration, so a template loaded through the previous one can't be reused and the
    // file is parsed again.
    Resources resources;
    resources.AddFolder(folder.Path());
    Templates templates(frames, components, resources);
    benchmark::DoNotOptimize(resources.Load<Template>("All"));
  }
}
BENCHMARK(TenThousandObjectsInOneFile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
