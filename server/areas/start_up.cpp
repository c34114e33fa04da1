/*
 * Answers the client's first call with settings and the player's state, and keeps what the client
 * tells of its language, time zone and device. Other areas add their own fields through
 * world.startUpParts.
 */
#include "base/time/device_clock.h"
#include "server/world.h"

namespace velkor::server {

void AddStartUp(Routes& routes, World& world) {
  routes.On("GET initial", [&world](Call& call) {
    call.player->Store("Language", Json(call.query["language_code"]));
    call.player->SetTimeZone(call.query["utcoffset"]);
    call.player->NoteStart();
    const std::string now = world.clock.UtcNow().ToIso();
    Json reply = Json::Object({{"ServerTime", now},
                               {"HeartbeatIntervalSeconds", TotalSeconds(Sessions::kHeartbeatInterval)},
                               {"LevelInfo", call.player->LevelInfo()},
                               {"VipValue", 0},
                               {"SendDeviceInfo", call.player->Load<Json>("DeviceInfo").IsMissing()},
                               {"CountryCode", "US"},
                               {"Citycode", "Reno"},
                               {"SubdivisionName", "Nevada"},
                               {"ContinentCode", "NA"},
                               {"RegionCode", "us"}});
    // The parts get the player before Common is made, so that it can show what they have changed.
    for (const ReplyPart& add : world.startUpParts) add(*call.player, reply);
    return reply.Set("Common", call.player->Common());
  });

  routes.On("PUT deviceinfo", [](Call& call) {
    // Once this is stored, SendDeviceInfo is false at the next start.
    call.player->Store("DeviceInfo", call.body);
    return Json::Object();
  });
}

}  // namespace velkor::server
