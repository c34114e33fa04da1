/*
 * Takes in batches of event records, prints them if the world says so, and keeps the latest for
 * reading back. The handlers share one sink, which lives as long as they do. A test can make it
 * turn records down, and the reply names those by their place in the batch.
 */
#include "server/world.h"

#include <cstdio>
#include <deque>
#include <memory>

namespace velkor::server {

namespace {

struct Sink {
  bool prints;
  std::deque<std::string> last;  // for whoever asks
  int toRefuse = 0;

  bool Take(std::string_view record) {
    // Uses up one refusal per record, whether or not the record is valid JSON.
    if (toRefuse > 0) return --toRefuse, false;
    try {
      // Parsed only as a check; reading the records back relies on each kept one being valid.
      Json::Parse(record);
    } catch (const JsonError&) {
      return false;
    }
    if (prints) {
      fmt::print("{}{}", record, record.ends_with('\n') ? "" : "\n");
      std::fflush(stdout);
    }
    last.emplace_back(record);
    if (last.size() > 1'000) last.pop_front();
    return true;
  }
};

}  // namespace

/// The place that the client's events go to: prints each as a line of JSON, where the server is a program.
void AddAnalytics(Routes& routes, World& world) {
  const auto sink = std::make_shared<Sink>(world.printsEvents);
  routes.OnOpen("POST analytics/records", [sink](Call& call) {
    Json refused = Json::Array();
    int place = 0;
    for (const Json& record : call.body["Records"].Items()) {
      if (!sink->Take(record.AsText())) refused.Append(place);
      // Counts refused records too: if only the second of three is refused, the reply lists 1.
      ++place;
    }
    return Json::Object({{"Refused", std::move(refused)}});
  });
  routes.OnOpen("GET analytics/records", [sink](Call&) {
    Json records = Json::Array();
    for (const std::string& record : sink->last) records.Append(Json::Parse(record));
    return records;
  });
  routes.OnOpen("POST analytics/refuse", [sink](Call& call) {
    // Replaces what is left of an earlier request instead of adding to it.
    sink->toRefuse = call.body["Times"].AsInt(1);
    return Json::Object();
  });
}

}  // namespace velkor::server
