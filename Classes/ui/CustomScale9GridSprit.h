// Makes a plain sprite show a picture whose corners keep their size while the rest stretches. The sprite itself stays
// clear; nine pieces lie behind its other children.
#pragma once

#include "engine/render/Sprite.h"

class CustomScale9GridSprit {
public:
    static constexpr const char* STR_TAG = "scale9-%d"; // names of the pieces; the first is the top left corner

    static engine::RefPtr<engine::Sprite> create(const std::string& file, float width, float height, float corner);
    static void setTexture(
        engine::Sprite* sprite, engine::Texture* texture, float width, float height, float corner); // also anew
    static void setHeight(engine::Sprite* sprite, float height, float corner); // nothing for a plain picture
};
