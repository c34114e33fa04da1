/*
 * Lets a test fixture run inside a benchmark and collects what its frames cost. TimedProgram runs
 * and times a single frame; the caller hands that time and the frame's draw list to FrameTimes,
 * which turns them into counters at the end.
 */
#pragma once

#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstddef>
#include <vector>

namespace velkor {

inline double SecondsSince(std::chrono::steady_clock::time_point start) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// How often the frame's triangles cover the screen. Parts outside it are cut off by their bounding boxes.
inline double Overdraw(const DrawList& list) {
  // Only the first view counts, and there has to be one.
  const Matrix& toClip = list.Views().front().worldToClip;
  double area = 0;
  for (size_t i = 0; i < list.Indices().Size(); i += 3) {
    Vector2 corners[3];
    for (int corner = 0; corner < 3; ++corner) {
      const Vector3 point = toClip.Point(list.Vertices()[list.Indices()[i + corner]].position);
      corners[corner] = {std::clamp(point.x, -1.0f, 1.0f), std::clamp(point.y, -1.0f, 1.0f)};
    }
    const Vector2 a = corners[1] - corners[0], b = corners[2] - corners[0];
    // Half the cross product is the triangle's area; its sign depends only on the winding.
    area += std::abs(a.x * b.y - a.y * b.x) / 2;
  }
  // Clip space runs from -1 to 1 both ways, an area of 4. A triangle over half the screen has an
  // area of 2 and adds 0.5.
  return area / 4;
}

/// The frames of one benchmark.
class FrameTimes {
 public:
  void Add(double seconds, const DrawList& list) {
    times_.push_back(seconds);
    mostCalls_ = std::max(mostCalls_, list.Calls().size());
  }
  void Report(benchmark::State& state) {
    std::ranges::sort(times_);
    // With 200 frames, the median is at index 100 and the 99th percentile at 198. Without any
    // frame, at() throws.
    state.counters["median_us"] = times_.at(times_.size() / 2) * 1e6;
    state.counters["p99_us"] = times_.at(times_.size() * 99 / 100) * 1e6;
    state.counters["most_calls"] = static_cast<double>(mostCalls_);
  }

 private:
  std::vector<double> times_;
  size_t mostCalls_ = 0;
};

/// Makes a ProgramTest usable in a benchmark.
template <class Fixture>
struct TimedProgram : Fixture {
  TimedProgram() { this->frameTime = std::chrono::milliseconds(16); }
  // Pure virtual in GoogleTest, so the fixture couldn't be made without it.
  void TestBody() override {}

  /// With its draw list. Returns how long it took.
  double TimeFrame() {
    this->clock.Advance(this->frameTime);
    const auto start = std::chrono::steady_clock::now();
    this->engine->frames.Run(std::chrono::duration<double>(this->frameTime).count());
    if (window) window->Present();
    return SecondsSince(start);
  }

  Drawing& GetDrawing() { return this->engine->scene.template System<Drawing>(); }

  // Not owned. While it is null, frames are run but not presented.
  Graphics* window = nullptr;
};

}  // namespace velkor
