#pragma once

#include "engine/draw/screen.h"
#include "framework/editions.h"
#include "tests/soak/random_run/planted_bug.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace velkor::soak {

struct SoakOptions {
  uint32_t seed = 1;
  double minutes = 10;
  std::string edition{kDefaultEdition};
  bool hasFaults = false, isVerbose = false;
  bool isImpatient = false;       // in every round
  bool isTour = false;            // see `TakeTour`
  bool leavesOut = false;         // see `PlayWithoutEachMember`
  std::filesystem::path content;  // for the tour; empty: the checkout's
  std::string failingRoute;       // of the server, such as "GET inbox"; may be empty
  Plant plant = Plant::Nothing;
  std::string game{};              // the only one that it opens; empty for any
  std::string language{};          // empty: the device's
  std::optional<Screen> window{};  // checks the layout of all that is shown in a window of this size
  std::filesystem::path images{};  // a folder for a screenshot of each problem; may be empty
};

}  // namespace velkor::soak
