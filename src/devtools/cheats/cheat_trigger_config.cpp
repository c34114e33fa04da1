/*
 * Binds the document's field names to the members of the config, from the list of cheats down to
 * their two keys.
 */
#include "devtools/cheats/cheat_trigger_config.h"

#include "base/reflect/fields.h"

namespace velkor::devtools {

void Describe(Fields& f, CheatHotKeys& k) { f("KeyA", k.keyA)("KeyB", k.keyB); }
void Describe(Fields& f, CheatTriggerConfig::Cheat& c) { f("Name", c.name)("Keys", c.keys)("Action", c.action); }
void Describe(Fields& f, CheatTriggerConfig& c) { f("Cheats", c.cheats); }

}  // namespace velkor::devtools
