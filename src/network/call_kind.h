#pragma once

#include <cstdint>

namespace velkor::network {

/// Who needs a reply, which decides what a failure may do to the game.
enum class CallKind : uint8_t {
  /// The client asks by itself. A failure is silent, however often it happens, and the caller asks again later.
  Background,
  /// The player has asked and waits. A failure ends in a notice, and the game goes on.
  Interactive,
  /// Nothing can be played without it: a session, the start-up reply, documents, a spin. A failure may end play.
  Essential,
};

}  // namespace velkor::network
