/*
 * Registers the home screen's component under the name that templates use.
 */
#include "lobby/components.h"

#include "engine/components.h"
#include "lobby/home_screen.h"

namespace velkor::lobby {

void AddComponents(Components& components) { components.Add<HomeScreen>("HomeScreen"); }

}  // namespace velkor::lobby
