#include "lua/GameBindings.h"

#include "engine/script/Binding.h"

void register_all_custom(lua_State*)
{
}
