#pragma once

namespace velkor {

/// How often the main display is redrawn, in hertz; 0 when it doesn't tell.
int GetRefreshRate();

}  // namespace velkor
