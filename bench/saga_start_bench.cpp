// What a long saga map adds to a warm start of the whole client.

#include "base/files.h"
#include "bench/timed_program.h"
#include "meta/saga/model/saga_map.h"
#include "tests/support/program_fixture.h"

#include <benchmark/benchmark.h>

#include <regex>

namespace velkor {
namespace {

constexpr int kZones = 50;

/// The sample edition with its first zone over and over, each time with documents of its own.
struct LongSagaContent {
  LongSagaContent() {
    std::filesystem::copy("content", folder.Path(), std::filesystem::copy_options::recursive);
    const std::filesystem::path saga = folder.Path() / "documents/saga";
    const auto read = [&saga](std::string_view id) { return ReadFile(saga / fmt::format("{}.json", id)).value(); };
    Json map = Json::Parse(read("SagaMapClient")), zones = Json::Array();
    const Json model = map["Zones"][1];
    for (int number = 1; number <= kZones; ++number) {
      const std::string id = fmt::format("z{}", number);
      const auto rename = [&id](const std::string& text) { return std::regex_replace(text, std::regex("z1"), id); };
      Json zone = Json::Parse(rename(model.ToText()));
      for (const char* key : {"ZoneElementId", "ZoneChallengesInAppId"}) {
        const std::string document = id + key;
        WriteFile(saga / (document + ".json"), rename(read(model[key].AsText())));
        zone.Set(key, document);
      }
      zones.Append(zone);
    }
    WriteFile(saga / "SagaMapClient.json", map.Set("Zones", zones).ToText());
  }

  TemporaryFolder folder;
};

struct LongSaga : ProgramTest {
  explicit LongSaga(const LongSagaContent& content) : ProgramTest(content.folder.Path()) {}
  void TestBody() override {}

  double TimeStart(bool hasSaga) {
    configure = [hasSaga](AppConfig& config) { config.sagaEnabled = hasSaga; };
    const auto begin = std::chrono::steady_clock::now();
    StartProgram();
    if (!RunUntil([this] { return IsHome(); })) throw std::runtime_error("The lobby doesn't open.");
    const double seconds = SecondsSince(begin);
    if (std::ssize(Get<meta::SagaMap>().Config().zones) != (hasSaga ? kZones : 0))
      throw std::runtime_error("The map isn't the expected one.");
    StopProgram();
    return seconds;
  }
};

/// One iteration is a start with the saga and one without. The server's share of the work is included.
void WarmStartWithFiftyZones(benchmark::State& state) {
  const LongSagaContent content;
  LongSaga program(content);
  program.TimeStart(true);
  std::vector<double> added;
  for (auto _ : state) added.push_back(program.TimeStart(true) - program.TimeStart(false));
  std::ranges::sort(added);
  state.counters["added_median_ms"] = added[added.size() / 2] * 1e3;
}
BENCHMARK(WarmStartWithFiftyZones)->Unit(benchmark::kMillisecond)->Iterations(15);

}  // namespace
}  // namespace velkor
