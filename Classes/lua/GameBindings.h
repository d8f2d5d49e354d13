// The game's classes for battle scripts, beside the engine's own ones.
#pragma once

struct lua_State;

void register_all_custom(lua_State* state);
