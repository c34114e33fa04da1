#pragma once

namespace velkor {
class Components;
}

namespace velkor::lobby {

/// The names under which templates know this room's components.
void AddComponents(Components& components);

}  // namespace velkor::lobby
