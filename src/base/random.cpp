#include "base/random.h"

namespace velkor {

static constinit std::optional<std::minstd_rand> seeds;

Random::Random() : engine_(seeds ? (*seeds)() : std::random_device()()) {}

void Random::SeedAll(uint32_t seed) { seeds.emplace(seed); }

}  // namespace velkor
