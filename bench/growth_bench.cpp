// How the whole client's work grows with the lists that the server sends: in each of its replies and documents, one
// after the other.

#include "bench/timed_program.h"
#include "server/inventory.h"
#include "tests/social/edition_fixture.h"
#include "tests/support/slot_fixture.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <map>

namespace velkor {
namespace {

/// Of this thread, on which client and server run. Unlike the real time it doesn't depend on other programs.
double ProcessorSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// Whether the members of the object are entries of one kind, by their ids.
bool IsMap(const Json& json) {
  std::optional<JsonKind> kind;
  for (const auto& [key, value] : json.Members()) {
    if (kind.value_or(value.Kind()) != value.Kind() || value.IsBool()) return false;
    kind = value.Kind();
  }
  return kind && (json.Size() > 1 || *kind == JsonKind::Object);
}

/// An entry like that one, with another id.
Json Renamed(const Json& entry, int number) {
  if (entry.IsText()) return fmt::format("{}~{}", entry.AsText(), number);
  if (entry.IsNumber()) return number;
  if (!entry.IsObject()) return entry;
  Json renamed = entry;
  for (const auto& [key, value] : entry.Members()) {
    const bool isId = key.ends_with("Id") || key == "id" || key == "Key" || key == "GameObjectName";
    if (!isId || !(value.IsText() || value.IsNumber())) continue;
    renamed.Set(key, Renamed(value, number));
    break;
  }
  return renamed;
}

/// Goes through the lists of replies and documents. A list is named by its path; those of like entries have one name,
/// and so have those of like documents.
class Lists {
 public:
  /// Finds them all.
  Lists() = default;
  /// Adds so many entries to the first list of that name.
  Lists(std::string grown, int added) : grown_(std::move(grown)), added_(added) {}

  /// `source` is the request's path.
  std::string Edit(const std::string& source, const std::string& text) {
    source_ = source;
    const Json json = Json::Parse(text);
    if (!source.ends_with("/batch")) return Visit(json, "").ToText();
    Json documents = json;
    for (const auto& [id, document] : json.Members()) {
      source_ = id;
      documents.Set(id, Visit(document, ""));
    }
    return documents.ToText();
  }

  std::map<std::string, std::string> found;  // with the first reply or document that has them

 private:
  Json Visit(const Json& json, const std::string& path) {
    if (json.Size() == 0 || isDone_ || (!grown_.empty() && !grown_.starts_with(path))) return json;
    const bool isMap = json.IsObject() && IsMap(json);
    if (json.IsArray() || isMap) {
      if (grown_.empty()) found.try_emplace(path, source_);
      if (!path.empty() && path == grown_) return Grow(json);
    }
    Json copy = json.IsArray() ? Json::Array() : json;
    if (json.IsArray()) {
      for (const Json& item : json.Items()) copy.Append(Visit(item, path + "[]"));
    } else {
      for (const auto& [key, value] : json.Members())
        copy.Set(key, Visit(value, isMap ? path + "/*" : fmt::format("{}/{}", path, key)));
    }
    return copy;
  }

  Json Grow(Json list) {
    isDone_ = true;
    const Json original = list;
    if (list.IsArray()) {
      for (int i = 0; i < added_; ++i) list.Append(Renamed(original[original.Size() - 1], i));
    } else {
      const auto& [key, value] = *original.Members().begin();
      for (int i = 0; i < added_; ++i) list.Set(fmt::format("{}~{}", key, i), Renamed(value, i));
    }
    return list;
  }

  const std::string grown_;
  const int added_ = 0;
  bool isDone_ = false;
  std::string source_;
};

/// A player of some experience starts on a new device, stays a second in the lobby, opens a slot and spins.
struct Visit : TimedProgram<SlotTest> {
  struct Times {
    double start = 0, lobbyFrame = 0, slot = 0, spinFrame = 0;  // in milliseconds; of frames the longest
    double Sum() const { return start + lobbyFrame + slot + spinFrame; }
  };

  explicit Visit(Lists& lists) {
    interceptor = [this, &lists](const server::HttpRequest& request) {
      const double begin = ProcessorSeconds();
      server::HttpReply reply = server.Answer(request);
      if (request.path == "users/device") GiveExperience(Json::Parse(reply.body)["QvaId"].AsText());
      if (reply.status == 200 && reply.body.starts_with('{')) reply.body = lists.Edit(request.path, reply.body);
      serverSeconds += ProcessorSeconds() - begin;
      return reply;
    };
    OfferQuestCampaign();
  }
  ~Visit() override { StopProgram(); }

  void GiveExperience(std::string_view accountId) {
    server::Account& account = *server.GetWorld().accounts.Find(accountId);
    account.level = 20;
    server::Player player(server.GetWorld(), account);
    server::AddConsumable(player, "FoxFire", 3);
    server::AddToCounter(player, "BoostedSpins", 3);
    server::GrantAward(player, {{"Collectible", "Fox"}}, "Unknown");
  }

  double Measure(const std::function<void()>& act) {
    const double begin = ProcessorSeconds() - serverSeconds;
    act();
    return (ProcessorSeconds() - serverSeconds - begin) * 1e3;
  }
  double LongestFrame(int count) {
    double longest = 0;
    for (int i = 0; i < count; ++i) longest = std::max(longest, Measure([this] { TimeFrame(); }));
    return longest;
  }

  Times Play() {
    Times times;
    times.start = Measure([this] {
      StartProgram();
      if (!ArriveHome()) throw std::runtime_error("The lobby doesn't open.");
    });
    times.lobbyFrame = LongestFrame(60);
    times.slot = Measure([this] {
      if (!OpenSlot()) throw std::runtime_error("The slot doesn't open.");
    });
    RunFor(2);
    if (!SlotContext()) throw std::runtime_error("The slot closes.");
    Force({"SmallWin"});
    InSlot<slots::BasicSlotsSignals>().inputSpinSignal.Dispatch();
    times.spinFrame = LongestFrame(400);
    return times;
  }

  double serverSeconds = 0;
};

constexpr int kAdded = 10'000;

Visit::Times PlayWith(const std::string& grownList) {
  Lists lists(grownList, kAdded);
  return Visit(lists).Play();
}

/// What the entries add to each part of the visit.
void GrowList(benchmark::State& state, const char* name) {
  const std::vector<char> block(16 << 20);  // once malloc has freed a large block, it keeps the memory of textures
  PlayWith("none");
  std::vector<double> start, slot, frame;
  for (auto _ : state) {
    const Visit::Times usual = PlayWith("none"), grown = PlayWith(name);
    start.push_back(grown.start - usual.start);
    slot.push_back(grown.slot - usual.slot);
    frame.push_back(grown.spinFrame - usual.spinFrame);
  }
  for (const auto& [part, added] : {std::pair("start_ms", &start), {"slot_ms", &slot}, {"spin_frame_ms", &frame}}) {
    std::ranges::sort(*added);
    state.counters[part] = (*added)[added->size() / 2];
  }
}
BENCHMARK_CAPTURE(GrowList, consumables, "/Common/Consumables/*")->Iterations(9)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GrowList, counters, "/Common/Counters/Inventory")->Iterations(9)->Unit(benchmark::kMillisecond);

/// Prints which lists add most.
void GrowEachList(benchmark::State& state) {
  Lists all;
  Visit(all).Play();
  std::vector<double> usual;
  for (int i = 0; i < 9; ++i) usual.push_back(PlayWith("none").Sum());
  std::ranges::sort(usual);

  std::vector<std::pair<double, std::string>> added;
  for (auto _ : state) {
    for (const auto& [name, source] : all.found) {
      std::string text = fmt::format("{}{}", source, name);
      try {
        const Visit::Times times = PlayWith(name);
        text += fmt::format(": start {:.0f}, slot {:.0f}, longest frames {:.0f} and {:.0f}", times.start, times.slot,
                            times.lobbyFrame, times.spinFrame);
        added.emplace_back(times.Sum() - usual[usual.size() / 2], std::move(text));
      } catch (const std::runtime_error& error) {
        fmt::print("{}: {}\n", text, error.what());  // such as a game that has too many bets to open
      }
    }
  }
  std::ranges::sort(added, std::greater());
  for (const auto& [milliseconds, text] : std::span(added).first(20)) fmt::print("{:6.0f} ms {}\n", milliseconds, text);
  state.counters["lists"] = static_cast<double>(added.size());
  state.counters["median_ms"] = added[added.size() / 2].first;
  state.counters["p95_ms"] = added[added.size() / 20].first;
}
BENCHMARK(GrowEachList)->Iterations(1)->Unit(benchmark::kSecond);

/// What friends add to signing in and to the inbox, which offers to send them gifts.
void GrowFriends(benchmark::State& state) {
  const auto visit = [](int friends) {
    TimedProgram<social::EditionTest> program;
    double serverSeconds = 0;
    program.interceptor = [&](const server::HttpRequest& request) {
      const double begin = ProcessorSeconds();
      server::HttpReply reply = program.server.Answer(request);
      if (request.path == "partner/friends") reply.body = Lists("/Users", friends).Edit(request.path, reply.body);
      serverSeconds += ProcessorSeconds() - begin;
      return reply;
    };
    program.StartAtHome("partner");
    const double begin = ProcessorSeconds() - serverSeconds;
    program.SignIn();
    program.TapInMenu("MainMenu/Inbox");
    program.RunFor(3);
    const double seconds = ProcessorSeconds() - serverSeconds - begin;
    program.StopProgram();
    return seconds * 1e3;
  };
  std::vector<double> added;
  for (auto _ : state) added.push_back(visit(kAdded) - visit(0));
  std::ranges::sort(added);
  state.counters["added_ms"] = added[added.size() / 2];
}
BENCHMARK(GrowFriends)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
