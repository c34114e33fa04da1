#pragma once

namespace velkor {
class Context;
}

namespace velkor::startup {

/// All that the program's first context holds. Needs the `Workers`, `FrameLoop`, `Resources`, `Scene`, `Audio`,
/// `Device`, `PlayerPrefs` and `ConfigManager` of the program. Its start begins the boot.
void AddRootModules(Context& root);

}  // namespace velkor::startup
