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
    const std::string page = ReadFile(saga / "SagaPageLanternMire.json").value();
    for (int number = 1; number <= kZones; ++number) WriteFile(saga / fmt::format("Page_z{}.json", number), page);
    Repeat(saga / "SagaMapClient.json", 1);
    Repeat(folder.Path() / "rules/Saga.json", 0);
  }

  /// The file has only copies of that zone.
  static void Repeat(const std::filesystem::path& file, int index) {
    Json json = Json::Parse(ReadFile(file).value()), zones = Json::Array();
    Json model = json["Zones"][index];
    if (model["ZoneId"]) model.Set("ZoneElementId", "Page_z1").Set("ZoneChallengesInAppId", "Challenges_z1");
    for (int number = 1; number <= kZones; ++number) {
      const std::string id = fmt::format("z{}", number);
      zones.Append(Json::Parse(std::regex_replace(model.ToText(), std::regex("z1"), id)));
    }
    WriteFile(file, json.Set("Zones", zones).ToText());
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
