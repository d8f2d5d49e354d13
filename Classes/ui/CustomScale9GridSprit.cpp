/*
 * Builds a stretched picture out of up to nine child sprites, cut from one texture as three
 * columns by three rows. The parent only gives the size and carries the pieces, which are found
 * again by name; that is how a later call replaces them or reads the texture back. No other state
 * is kept, so the corner size must be passed in each time.
 */
#include "ui/CustomScale9GridSprit.h"

#include "lib/TextFormat.h"

#include <cmath>

using namespace engine;

namespace {

// One of the three parts along an axis: where it lies in the picture and in the sprite.
struct Part {
    float start;
    float length;
    float centre;
    float scale;
};

// Centres count from the middle of the sprite.
void cut(Part (&parts)[3], float picture, float wanted, float corner)
{
    // A picture of 30 with corners of 10, wanted at 100, gives centres at -45, 0 and 45 and a
    // middle stretched by 80 / 10 = 8.
    const float inner = picture - 2 * corner;
    parts[0] = {0, corner, corner / 2 - wanted / 2, 1};
    parts[1] = {corner, inner, 0, inner > 0 ? (wanted - 2 * corner) / inner : 0};
    parts[2] = {picture - corner, corner, wanted / 2 - corner / 2, 1};
}

} // namespace

RefPtr<Sprite> CustomScale9GridSprit::create(const std::string& file, float width, float height, float corner)
{
    auto sprite = Sprite::create();
    setTexture(sprite, textures().load(file), width, height, corner);
    return sprite;
}

void CustomScale9GridSprit::setTexture(Sprite* sprite, Texture* texture, float width, float height, float corner)
{
    if (!sprite)
        return;
    const auto nameOf = [](int piece) { return text::format(STR_TAG, piece); };
    // Old pieces go first, so a second call doesn't pile them up, and a null texture leaves the
    // sprite without a picture.
    for (int piece = 0; piece < 9; ++piece)
        sprite->remove(sprite->childNamed(nameOf(piece)));
    sprite->load("zeropoint.png");
    sprite->setRect({0, 0, width, height});
    if (!texture)
        return;

    Part columns[3];
    Part rows[3]; // from the top
    cut(columns, texture->size().width, width, corner);
    cut(rows, texture->size().height, height, corner);
    const Point middle{std::trunc(width / 2), std::trunc(height / 2)};
    for (int piece = 0; piece < 9; ++piece) {
        const Part& column = columns[piece % 3];
        const Part& row = rows[piece / 3];
        if (column.scale <= 0 || row.scale <= 0) // no room between the corners
            continue;
        const auto slice = Sprite::create(texture);
        slice->setRect({column.start, row.start, column.length, row.length});
        // Rows count from the top while y grows upwards, hence the minus.
        slice->setPosition(middle + Point{column.centre, -row.centre});
        slice->setScale(column.scale, row.scale);
        slice->setFollowsParent(true);
        sprite->add(slice, -1, nameOf(piece));
    }
}

void CustomScale9GridSprit::setHeight(Sprite* sprite, float height, float corner)
{
    const auto* piece = sprite ? dynamic_cast<Sprite*>(sprite->childNamed(text::format(STR_TAG, 0))) : nullptr;
    if (!piece)
        return;
    // Held here because setTexture removes the pieces before it uses the texture.
    const RefPtr<Texture> picture(piece->texture()); // the piece goes away
    setTexture(sprite, picture, sprite->width(), height, corner);
}
