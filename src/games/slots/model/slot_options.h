#pragma once

namespace velkor::slots {

/// What a slot's variant modules change about the machine itself.
struct SlotOptions {
  bool isLocal = false;  // plays without the server, for chips that stay on the device
};

}  // namespace velkor::slots
