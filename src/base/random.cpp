/*
 * Supplies seeds and random bits from the device until `SeedAll` is called, then from two
 * repeatable sequences that don't advance each other.
 */
#include "base/random.h"

#include "base/secure_random.h"

namespace velkor {

static constinit std::optional<std::minstd_rand> seeds, secureBits;

Random::Random() : engine_(seeds ? (*seeds)() : std::random_device()()) {}

void Random::SeedAll(uint32_t seed) {
  seeds.emplace(seed);
  secureBits.emplace(seed);
}

uint32_t SecureRandomBits() { return secureBits ? (*secureBits)() : std::random_device()(); }

}  // namespace velkor
