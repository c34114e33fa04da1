#pragma once

namespace velkor::server {

class Routes;
struct World;

/// Adds the routes of every area. An area is one file: `areas/start_up.cpp` defines
/// `void AddStartUp(Routes& routes, World& world)`, and the build lists it.
void AddAllAreas(Routes& routes, World& world);

}  // namespace velkor::server
