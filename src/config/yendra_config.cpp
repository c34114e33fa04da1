/*
 * Binds the script of a YendraLuaConfig to the field "Lua".
 */
#include "config/yendra_config.h"

#include "base/reflect/fields.h"

namespace velkor::config {

void Describe(Fields& f, YendraLuaConfig& c) { f("Lua", c.lua); }

}  // namespace velkor::config
