#pragma once

#include <cstdint>

namespace velkor {

/// For identifiers and tokens, which nobody may guess. After `Random::SeedAll` these repeat, too.
uint32_t SecureRandomBits();

}  // namespace velkor
