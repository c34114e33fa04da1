#pragma once

namespace velkor {
class Components;
}

namespace velkor::sequencer {

/// The names under which templates know this room's components.
void AddComponents(Components& components);

}  // namespace velkor::sequencer
