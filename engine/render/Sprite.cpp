/*
 * Shows a picture, or a rectangle of one, as a single quad, and keeps named rectangles of sheets
 * for lookup. Changes of picture, rectangle, mirroring or shown colour mark the corners as out of
 * date; draw() asks quad() for them, and only there are they worked out again. A frame's texture
 * and rectangle are copied into the sprite, which keeps no link to the frame itself.
 */
#include "engine/render/Sprite.h"

#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/storage/Files.h"

#include <pugixml.hpp>

#include <map>

namespace engine {

struct SpriteFrameCache::State {
    std::map<std::string, RefPtr<SpriteFrame>> frames;
};

SpriteFrameCache::SpriteFrameCache()
    : state_(new State)
{
}

SpriteFrameCache& spriteFrames()
{
    static SpriteFrameCache& cache = *new SpriteFrameCache;
    return cache;
}

void resetSpriteFrames()
{
    *spriteFrames().state_ = {};
}

bool SpriteFrameCache::load(const std::string& sheetFile)
{
    pugi::xml_document document;
    const std::string text = files().readText(sheetFile);
    // A failed parse or another root element gives an empty node; no texture is asked for then,
    // and the load ends in the warning below.
    const auto sheet = document.load_buffer(text.data(), text.size()) ? document.child("sheet") : pugi::xml_node();
    Texture* texture = sheet ? textures().load(sheet.attribute("image").as_string()) : nullptr;
    if (!texture) {
        log(LogLevel::Warning, "picture", "no sheet: " + sheetFile);
        return false;
    }
    for (const auto& node : sheet.children("frame")) {
        // pugixml gives 0 for a missing number. A name met twice keeps the later frame.
        const auto number = [&node](const char* name) { return node.attribute(name).as_float(); };
        put(node.attribute("name").as_string(),
            SpriteFrame::create(texture, {number("x"), number("y"), number("w"), number("h")}));
    }
    return true;
}

SpriteFrame* SpriteFrameCache::find(const std::string& name) const
{
    const auto it = state_->frames.find(name);
    return it == state_->frames.end() ? nullptr : it->second.get();
}

void SpriteFrameCache::put(const std::string& name, SpriteFrame* frame)
{
    state_->frames[name] = frame;
}

void SpriteFrameCache::removeUnused()
{
    // A count of 1 is the cache's own reference. Sprites don't hold their frame, so it may go
    // while they show it; their texture stays with them.
    std::erase_if(state_->frames, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

Sprite::Sprite()
{
    setAnchor(0.5f, 0.5f);
}

RefPtr<Sprite> Sprite::create(const std::string& file)
{
    auto sprite = create();
    sprite->load(file);
    return sprite;
}

RefPtr<Sprite> Sprite::create(const std::string& file, Rect rect)
{
    auto sprite = create();
    if (sprite->load(file))
        sprite->setRect(rect);
    return sprite;
}

RefPtr<Sprite> Sprite::create(Texture* texture)
{
    auto sprite = create();
    sprite->setTexture(texture);
    if (texture)
        sprite->setRect({0, 0, texture->size().width, texture->size().height});
    return sprite;
}

RefPtr<Sprite> Sprite::createWithFrame(const std::string& frameName)
{
    SpriteFrame* frame = spriteFrames().find(frameName);
    if (!frame)
        return nullptr;
    auto sprite = create();
    sprite->setFrame(frame);
    return sprite;
}

bool Sprite::load(const std::string& file)
{
    Texture* texture = textures().load(file);
    if (!texture) {
        log(LogLevel::Warning, "picture", "a sprite finds no " + file);
        return false;
    }
    setTexture(texture);
    setRect({0, 0, texture->size().width, texture->size().height});
    // Unlike setTexture(), a newly loaded file brings back standard blending.
    blend_ = {};
    return true;
}

void Sprite::setTexture(Texture* texture)
{
    texture_ = texture;
    quadDirty_ = true;
}

void Sprite::setFrame(SpriteFrame* frame)
{
    if (!frame)
        return;
    setTexture(frame->texture);
    setRect(frame->rect);
}

void Sprite::setRect(Rect rect)
{
    rect_ = rect;
    quadDirty_ = true;
    setContentSize(rect.size());
}

void Sprite::setFlipX(bool flip)
{
    flipX_ = flip;
    quadDirty_ = true;
}

void Sprite::setFlipY(bool flip)
{
    flipY_ = flip;
    quadDirty_ = true;
}

void Sprite::updateShownColor(std::uint8_t parentOpacity, Color3 parentColor)
{
    Node::updateShownColor(parentOpacity, parentColor);
    quadDirty_ = true;
}

const Quad& Sprite::quad()
{
    // Without a texture there is no size to divide by, so the mark stays set until a picture
    // comes.
    if (!quadDirty_ || !texture_)
        return quad_;
    quadDirty_ = false;
    // The renderer may still have the old corners placed from an earlier frame; without this it
    // could draw those again.
    kept_.forget();
    const Size picture = texture_->size();
    // In a 100 by 50 picture, the rectangle x 10, y 5, width 20, height 10 gives left 0.1, right
    // 0.3, top 0.1, bottom 0.3. Mirroring swaps a pair, so the corners stay put and only the
    // picture turns.
    float left = rect_.x / picture.width, right = rect_.right() / picture.width;
    float top = rect_.y / picture.height, bottom = rect_.top() / picture.height; // the rectangle counts downwards
    if (flipX_)
        std::swap(left, right);
    if (flipY_)
        std::swap(top, bottom);
    const Color4 color = premultiplied(shownColor(), shownOpacity());
    quad_ = {{0, 0}, {rect_.width, rect_.height}, {left, bottom}, {right, top}, color};
    return quad_;
}

void Sprite::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    // Visibility is kept from the last change of transform, which spares the test for sprites at
    // rest.
    if (flags & TransformChanged)
        onScreen_ = renderer.isVisible(transform, contentSize());
    if (texture_ && onScreen_)
        renderer.add({globalZ(), texture_, state_, blend_, &quad(), 1, transform, &kept_});
}

} // namespace engine
