#pragma once

#include "base/json/json.h"
#include "sequencer/forward.h"

#include <memory>
#include <string_view>

struct lua_State;

namespace velkor::sequencer {

/// A copy of a Lua value, read without metamethods; missing for nil. A table with a numbered entry, or without any
/// entry, is an array of all its values. Throws for what JSON can't hold.
Json ReadLuaValue(lua_State* lua, int index);
void PushLuaValue(lua_State* lua, const Json& value);
/// Gives the table on top of the stack the metatable of that name, which scripts can neither get nor replace.
void SetLuaType(lua_State* lua, const char* type);
/// Throws `std::invalid_argument` for a parameter that scripts can't write.
void SetEventParam(EventParams& params, std::string_view name, const Json& value);
/// An object whose fields are the event's parameters, under the names that documents use.
void PushEventParams(lua_State* lua, const std::shared_ptr<EventParams>& params);

}  // namespace velkor::sequencer
