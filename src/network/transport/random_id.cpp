/*
 * Builds an id from four secure random draws, each zero-padded to eight hexadecimal digits.
 */
#include "network/transport/random_id.h"

#include "base/secure_random.h"

namespace velkor::network {

std::string MakeRandomId() {
  std::string id;
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", SecureRandomBits());
  return id;
}

}  // namespace velkor::network
