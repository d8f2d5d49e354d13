#include "AbsLayer.h"
#include "engine/base/Utf8.h"
#include "engine/render/DrawingNodes.h"
#include "engine/storage/Files.h"
#include "engine/text/RichText.h"
#include "lib/TextFormat.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "ui/NodeTools.h"

#include <curl/curl.h>

using engine::Sprite;

namespace {

constexpr const char* kEmptyPicture = "zeropoint.png";

template <class... Args>
void showPicture(engine::Node* node, const char* pattern, Args... args)
{
    LayoutManager::setTextureImage(dynamic_cast<Sprite*>(node), text::format(pattern, args...));
}

template <class... Args>
void showMasked(engine::Node* node, const char* pattern, Args... args)
{
    LayoutManager::setTextureMaskImage(node, text::format(pattern, args...), {0, 0}, true);
}

engine::Node* childOf(engine::Node* box, int tag)
{
    return box && tag > 0 ? box->childByTag(tag) : nullptr;
}

bool isPiece(int itemKind)
{
    return itemKind == 0 || itemKind == 3;
}

bool isSoulStone(int itemKind)
{
    return itemKind == 9;
}

constexpr const char* kPiece = "clip";
void removePiece(engine::Node* face)
{
    if (engine::Node* piece = face ? face->childNamed(kPiece) : nullptr)
        face->remove(piece);
}

// Pieces show their picture through a stencil.
void showPiece(engine::Node* face, const std::string& picture, bool clip)
{
    removePiece(face);
    showPicture(face, kEmptyPicture);
    const engine::Point middle{face->width() / 2, face->height() / 2};
    const auto shown = Sprite::create(picture);
    if (!clip) {
        shown->setPosition(middle);
        return face->add(shown, 0, kPiece);
    }
    const auto window = engine::ClippingNode::create(Sprite::create("Kelda/image/piece_stencil.png"));
    window->setAnchor(0.5f, 0.5f);
    window->setInverted(true);
    window->setAlphaThreshold(0.05f);
    window->setPosition(middle);
    window->add(shown);
    face->add(window, 0, kPiece);
}

}

void LayoutManager::makeItemBoxUI(
    Node* box, int imageNumber, int grade, int itemKind, int faceTag, int frameTag, int markTag, bool clip)
{
    Node* face = childOf(box, faceTag);
    Node* frame = childOf(box, frameTag);
    Node* mark = childOf(box, markTag);
    if (!face || !frame)
        return;
    if (mark)
        mark->setVisible(isPiece(itemKind) || isSoulStone(itemKind));
    if (!isPiece(itemKind) && !isSoulStone(itemKind)) {
        removePiece(face);
        showPicture(face, "Kelda/image/face/item_%d.jpg", imageNumber);
        return showMasked(frame, "Kelda/image/mask/frame_reinforcement_%d", grade > 0 ? 3 * grade - 2 : 0);
    }
    const char* picture = isPiece(itemKind) ? "Kelda/image/face/item_%d.jpg" : "Kelda/image/face/a%d.png";
    showPiece(face, text::format(picture, imageNumber), clip);
    showMasked(frame, "Kelda/image/mask/frame_piece_reinforcement_%d", grade);
    showMasked(mark, isPiece(itemKind) ? "Kelda/image/mask/icon_piece_mini" : "Kelda/image/mask/icon_soul_mini");
}

void LayoutManager::makeCharacterBoxUI(
    Node* box, int heroId, int grade, int star, int level, int faceTag, int frameTag, int starTag, int levelTag)
{
    constexpr int topGrade = 12;
    constexpr int topStar = 7;
    if (heroId <= 0 && level >= 0)
        return;
    removePiece(childOf(box, faceTag));
    showPicture(childOf(box, faceTag), "Kelda/image/face/a%d.png", heroId);
    showMasked(childOf(box, frameTag), "Kelda/image/mask/frame_reinforcement_%d", std::min(grade, topGrade));
    if (star != 0)
        showMasked(childOf(box, starTag), "Kelda/image/mask/icon_character_star%d", std::min(star, topStar));
    ui::setText(childOf(box, levelTag), {}, level < 0 ? "?" : std::to_string(level));
}

// --- Points

namespace {

struct PointPictures {
    int type;
    const char* icon; // in the middle of other things
    const char* large; // on a plate of its own
    const char* small; // masked, on the plate of the layout
    float smallScale; // 0: as it is
};

constexpr PointPictures kPoints[] = {
    {POINT_STAMINA, "mask/ui_attend_wing.png", "icon_reward_energy.png", "mask/ui_attend_wing", 0},
    {POINT_CRYSTAL, "mask/ui_attend_crystal.png", "icon_reward_crystal.png", "mask/ui_attend_crystal", 0},
    {POINT_GAME_MONEY, "mask/ui_attend_coin.png", "icon_reward_gold.png", "mask/ui_attend_coin", 0},
    {POINT_FOREST_STAMINA, "mask/icon_meat_58x42.png", "icon_reward_meat.png", "mask/icon_meat_58x42", 1.2f},
    {POINT_TOWER_MEDAL, "mask/tower_medal_52x53.png", "icon_reward_tower_medal.png", "mask/tower_medal_52x53", 1.2f},
    {POINT_PVP_MEDAL, "mask/pvp_medal_52x53.png", "icon_reward_pvp_medal.png", "mask/pvp_medal_52x53", 1.2f},
    {POINT_PVP3, nullptr, "icon_reward_pvp3_point.png", "mask/pvp3_point_52x53", 1.2f},
    {POINT_GUILD_MEDAL, nullptr, "icon_reward_guildplayer_medal.png", "mask/guild_shop_medal_52x53", 1.2f},
    {POINT_COLLECTION_MEDAL, "mask/collection_medal_icon.png", "icon_reward_collection_medal.png",
        "mask/collection_medal_icon", 1.2f},
    {POINT_SUMMON_STONE, "mask/icon_s_stone.png", "icon_reward_summonstone.png", "mask/icon_summon_stone", 1.1f},
    {POINT_GUILD_WAR, "mask/icon_guildwar_point.png", "icon_reawrd_guildwar_medal.png", "mask/icon_guildwar_point",
        1.2f},
};
constexpr const char* kImages = "Kelda/image/%s";
constexpr const char* kPlayerExp = "Kelda/ko/image/mask/ui_attend_exp.png"; // written in the player's language

const PointPictures* pointPictures(int pointType)
{
    const auto row = std::find_if(
        std::begin(kPoints), std::end(kPoints), [=](const auto& point) { return point.type == pointType; });
    return row == std::end(kPoints) ? nullptr : row;
}

// An icon shows either a picture of its own or a masked one inside it.
void showPlain(engine::Node* icon, const char* pattern, const char* file)
{
    if (engine::Node* masked = icon->childNamed("src"))
        masked->setVisible(false);
    showPicture(icon, pattern, file);
}

// Some pictures are shown larger; whatever comes next has the layout's scale again. 0: as the layout has it.
void setScaleOfPoint(engine::Node* icon, float scale)
{
    constexpr const char* name = "scale of the layout";
    engine::Node* kept = icon->childNamed(name);
    if (!kept && scale == 0)
        return;
    if (!kept) {
        const auto keeper = engine::Node::create();
        keeper->setScale(icon->scaleX(), icon->scaleY());
        icon->add(keeper, 0, name);
        kept = keeper;
    }
    if (scale == 0)
        icon->setScale(kept->scaleX(), kept->scaleY());
    else
        icon->setScale(scale);
}

void showMaskedOnly(engine::Node* icon, const char* file)
{
    showPicture(icon, kEmptyPicture);
    showMasked(icon, kImages, file);
    if (engine::Node* masked = icon->childNamed("src"))
        masked->setVisible(true);
}

}

void LayoutManager::makePointIconUI(Sprite* sprite, int pointType, int itemId)
{
    if (pointType == POINT_ITEM)
        return itemId < 1 ? void() : showPicture(sprite, "Kelda/image/face/item_%d.jpg", itemId);
    if (pointType == POINT_PLAYER_EXP)
        return showPicture(sprite, kPlayerExp);
    const PointPictures* pictures = pointPictures(pointType);
    if (pictures && pictures->icon)
        showPicture(sprite, kImages, pictures->icon);
    else
        showPicture(sprite, kEmptyPicture);
}

void LayoutManager::makePointIconBoxUI(Node* box, int pointType, bool large, int iconTag, int backTag)
{
    Node* icon = childOf(box, iconTag);
    Node* back = childOf(box, backTag);
    if (!icon || (large && !back))
        return;
    setScaleOfPoint(icon, 0);
    if (pointType == POINT_PLAYER_EXP) {
        if (large)
            showMasked(back, kImages, "mask/ui_attend_out_red");
        return showPlain(icon, "%s", kPlayerExp);
    }
    const PointPictures* pictures = pointPictures(pointType);
    if (!pictures)
        return;
    if (large)
        return showPlain(icon, kImages, pictures->large);
    showMaskedOnly(icon, pictures->small);
    setScaleOfPoint(icon, pictures->smallScale);
}

void LayoutManager::makeGuildEmbelmBoxUI(Node* box, int shape, int mark, int subMark)
{
    showPicture(childOf(box, 8000), "Kelda/image/face/emb_shape_%d.png", shape);
    showPicture(childOf(box, 8001), "Kelda/image/face/emb_mark_%d.png", mark);
    showPicture(childOf(box, 8002), "Kelda/image/face/emb_submark_%d.png", subMark);
}

// --- Texts

void LayoutManager::makeRichTextUI(engine::RichText* richText, const std::string& text, engine::Label* sizingLabel,
    engine::Color3 color, engine::Color3 markedColor, float fontSize, char openMark, char closeMark)
{
    if (!richText)
        return;
    std::vector<ui::ColoredText> parts;
    std::string plain;
    for (std::string rest = text, before, inside; !rest.empty();) {
        const std::string whole = std::exchange(rest, {});
        StringManager::devideString(whole, before, inside, rest, openMark, closeMark);
        for (const auto& [piece, its] : {std::pair{before, color}, std::pair{inside, markedColor}})
            if (!piece.empty())
                parts.push_back({piece, its});
        plain += before + inside;
    }
    ui::setRichText(richText, {}, parts, fontSize);
    if (!sizingLabel)
        return;
    sizingLabel->setText(plain);
    richText->setContentSize({sizingLabel->width(), sizingLabel->height() + 4});
}

bool LayoutManager::checkEnableFontChar(const engine::Label* label, const std::string& text)
{
    if (!label)
        return false;
    for (const char16_t unit : engine::utf8::toUtf16(text)) {
        const engine::GlyphInfo glyph = label->glyph(unit);
        if (!glyph.hasPicture && glyph.width == 0 && glyph.height == 0)
            return false;
    }
    return true;
}

// --- Pictures made of pictures

engine::RefPtr<Sprite> LayoutManager::maskedSpriteWithSprite(Sprite* picture, Sprite* mask)
{
    constexpr unsigned one = 1, zero = 0, destinationAlpha = 0x0304;
    if (!picture || !mask || !mask->texture())
        return nullptr;
    const Point maskPlace = mask->position();
    const Point picturePlace = picture->position();
    const Point middle{mask->width() / 2, mask->height() / 2};
    mask->setPosition(middle);
    picture->setPosition(middle + (picturePlace - maskPlace));
    mask->texture()->setSmooth(false);
    mask->setBlend({one, zero});
    picture->setBlend({destinationAlpha, zero});

    const auto target = engine::RenderTarget::create(mask->contentSize());
    target->begin();
    target->draw(mask);
    target->draw(picture);
    target->end();
    mask->setPosition(maskPlace);
    picture->setPosition(picturePlace);
    const auto result = Sprite::create(target->copyTexture());
    result->setPosition(maskPlace);
    return result;
}

// --- Pictures from addresses

namespace {

constexpr std::size_t kMaxPictureBytes = 16 << 20;

std::size_t callback_url(char* bytes, std::size_t size, std::size_t count, void* target)
{
    auto& picture = *static_cast<std::vector<std::uint8_t>*>(target);
    if (picture.size() + size * count > kMaxPictureBytes)
        return 0; // ends the transfer
    picture.insert(picture.end(), bytes, bytes + size * count);
    return size * count;
}

// The game stands still meanwhile, so it must not take long.
std::vector<std::uint8_t> download(const std::string& url)
{
    std::vector<std::uint8_t> bytes;
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> client(curl_easy_init(), curl_easy_cleanup);
    if (!client)
        return bytes;
    curl_easy_setopt(client.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(client.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(client.get(), CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(client.get(), CURLOPT_CONNECTTIMEOUT, 3L);
    curl_easy_setopt(client.get(), CURLOPT_TIMEOUT, 10L);
    curl_easy_setopt(client.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(client.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(client.get(), CURLOPT_WRITEFUNCTION, callback_url);
    curl_easy_setopt(client.get(), CURLOPT_WRITEDATA, &bytes);
    if (curl_easy_perform(client.get()) != CURLE_OK)
        bytes.clear();
    return bytes;
}

void showWhole(Sprite* sprite, engine::Texture* texture)
{
    sprite->setTexture(texture);
    sprite->setRect({0, 0, texture->size().width, texture->size().height});
}

}

bool LayoutManager::downLoadImage(Sprite* sprite, const std::string& url)
{
    const auto picture = sprite ? engine::Image::decode(download(url)) : nullptr;
    if (!picture)
        return false;
    showWhole(sprite, engine::Texture::create(*picture));
    return true;
}

bool LayoutManager::setTextureByImageURL(Sprite* sprite, const std::string& url)
{
    if (!sprite || url.empty())
        return false;
    if (const auto known = webPictures_.find(url); known != webPictures_.end()) {
        showWhole(sprite, known->second);
        return true;
    }
    if (!downLoadImage(sprite, url))
        return false;
    webPictures_[url] = sprite->texture();
    return true;
}

bool LayoutManager::setImageByImageURL(Sprite* sprite, const std::string& url)
{
    const std::string name = url.substr(url.rfind('/') + 1);
    const std::string path = engine::files().writableFolder() + name;
    if (!sprite || name.empty() || !engine::files().exists(path))
        return false;
    setTextureImage(sprite, path);
    return true;
}
