/*
 * Frees what the file lookup, glyph, sprite frame and texture caches can spare, frames before
 * textures.
 */
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/text/Font.h"

namespace engine {

void Director::purgeCaches()
{
    files().purgeLookup();
    purgeGlyphs();
    spriteFrames().removeUnused();
    textures().removeUnused();
}

} // namespace engine
