#include "network/transport/random_id.h"

#include <random>

namespace velkor::network {

std::string MakeRandomId() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

}  // namespace velkor::network
