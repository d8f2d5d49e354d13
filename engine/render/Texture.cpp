/*
 * Keeps pictures as OpenGL ES textures that can be made late and made again. Creation records size
 * and format, and uploads at once only if there is a drawing context; otherwise bind() does it
 * before the first use. Each texture remembers the context number it was uploaded in, so a changed
 * number makes bind() upload again, from the kept source or from the file. Changed rows and
 * sampling settings wait for bind() too.
 */
#include "engine/render/Texture.h"

#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/render/RenderState.h"

#include <GLES2/gl2.h>

#include <bit>

namespace engine {

namespace {

PixelFormat g_defaultFormat = PixelFormat::RGBA8888;

struct GlFormat {
    GLenum layout;
    GLenum type;
    int bytes;
};

// Shapes without colour carry their alpha twice: sampled they are premultiplied white.
GlFormat glFormat(PixelFormat format)
{
    switch (format) {
    case PixelFormat::RGB565:
        return {GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 2};
    case PixelFormat::A8:
        return {GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, 2};
    case PixelFormat::RGBA4444:
        return {GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4, 2};
    case PixelFormat::RGB5A1:
        return {GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1, 2};
    default:
        return {GL_RGBA, GL_UNSIGNED_BYTE, 4};
    }
}

// Rows [top, bottom) of the picture as the graphics side wants them: premultiplied. They stay until the next call;
// fresh memory for each picture would take longer than the work itself.
const std::vector<std::uint8_t>& uploadBytes(const Image& image, PixelFormat format, int top, int bottom)
{
    // The source and the upload may differ in pixel size. Row 2 of an RGBA8888 picture 3 wide
    // starts at pixel 6, byte 24; as RGB565 its 3 pixels fill 6 bytes.
    const auto gl = glFormat(format);
    const int from = bytesPerPixel(image.format());
    const std::size_t first = static_cast<std::size_t>(top) * image.width();
    const std::size_t count = static_cast<std::size_t>(bottom - top) * image.width();
    const std::uint8_t* source = image.pixels().data() + first * from;
    static std::vector<std::uint8_t> bytes;
    // The buffer only grows, so it may be longer than these rows need; its size says nothing about
    // the picture.
    if (bytes.size() < count * gl.bytes)
        bytes.resize(count * gl.bytes);
    if (format == PixelFormat::A8) {
        for (std::size_t i = 0; i < count; ++i)
            bytes[i * 2] = bytes[i * 2 + 1] = unpackPixel(source + i * from, image.format()).a;
        return bytes;
    }
    if (format == PixelFormat::RGBA8888 && image.format() == format) { // nearly all, so without a call for each pixel
        for (std::size_t at = 0; at < count * 4; at += 4) {
            const Color4 c = premultiplied(Color4{source[at], source[at + 1], source[at + 2], source[at + 3]});
            bytes[at] = c.r, bytes[at + 1] = c.g, bytes[at + 2] = c.b, bytes[at + 3] = c.a;
        }
        return bytes;
    }
    for (std::size_t i = 0; i < count; ++i)
        packPixel(&bytes[i * gl.bytes], format, premultiplied(unpackPixel(source + i * from, image.format())));
    return bytes;
}

bool hasNoVisiblePixel(const Image& image)
{
    const int step = bytesPerPixel(image.format());
    const auto& pixels = image.pixels();
    for (std::size_t at = 0; at < pixels.size(); at += static_cast<std::size_t>(step))
        if (unpackPixel(pixels.data() + at, image.format()).a != 0)
            return false;
    return true;
}

} // namespace

PixelFormat Texture::defaultFormat()
{
    return g_defaultFormat;
}
void Texture::setDefaultFormat(PixelFormat format)
{
    g_defaultFormat = format;
}

RefPtr<Texture> Texture::create(const Image& image)
{
    // The default format applies to full-colour pictures only; an image already in a smaller
    // format keeps it.
    return create(image, image.format() == PixelFormat::RGBA8888 ? g_defaultFormat : image.format());
}

RefPtr<Texture> Texture::create(const Image& image, PixelFormat format)
{
    return create(image.converted(image.format()), format, {});
}

RefPtr<Texture> Texture::create(RefPtr<Image> source, PixelFormat format, std::string file)
{
    if (!source)
        return nullptr;
    auto texture = make<Texture>();
    ++renderState().texturesMade;
    texture->size_ = {static_cast<float>(source->width()), static_cast<float>(source->height())};
    texture->format_ = format;
    texture->file_ = std::move(file);
    texture->source_ = source;
    if (renderer().hasContext())
        texture->upload();
    // A file can be read again, so its pixels are let go once they have been uploaded and
    // searched. A picture from memory keeps its source, the only way back after a lost context.
    if (!texture->file_.empty()) {
        texture->invisible_ = hasNoVisiblePixel(*source);
        texture->source_ = nullptr;
    }
    return texture;
}

RefPtr<Texture> Texture::createBlank(int width, int height)
{
    auto texture = make<Texture>();
    ++renderState().texturesMade;
    texture->size_ = {static_cast<float>(width), static_cast<float>(height)};
    return texture;
}

Texture::~Texture()
{
    // After a lost context the old number may name another texture in the new one, so only a
    // handle of the current context is deleted.
    if (handle_ && isCurrent() && renderer().hasContext())
        glDeleteTextures(1, &handle_);
}

bool Texture::isCurrent() const
{
    return isFromNow(context_);
}

void Texture::setSmooth(bool smooth)
{
    parametersDirty_ |= smooth != smooth_;
    smooth_ = smooth;
}

void Texture::setRepeat(bool repeat)
{
    parametersDirty_ |= repeat != repeat_;
    repeat_ = repeat;
}

void Texture::changeFormat(PixelFormat format)
{
    if (std::exchange(format_, format) == format)
        return;
    if (handle_ && isCurrent() && renderer().hasContext())
        glDeleteTextures(1, &handle_);
    // With no handle the next bind() uploads anew, reading the file in the new format.
    handle_ = 0;
}

void Texture::upload()
{
    context_ = renderState().context;
    // A new texture object starts with OpenGL's own settings, whose minifying filter expects
    // mipmaps that are not made here, so bind() must set ours.
    parametersDirty_ = true;
    // The whole picture goes up below, so rows noted as changed are covered.
    dirtyTop_ = dirtyBottom_ = 0;
    glGenTextures(1, &handle_);
    glBindTexture(GL_TEXTURE_2D, handle_);
    // By default OpenGL expects rows padded to 4 bytes: 3 pixels of RGB565 take 6 bytes, but it
    // would step 8 and slant the picture.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);

    const auto gl = glFormat(format_);
    // The kept source comes first, then the file. If neither gives an image, zeros of the recorded
    // size are uploaded.
    const RefPtr<Image> image = source_ || file_.empty() ? source_ : Image::load(file_);
    const int width = image ? image->width() : static_cast<int>(size_.width);
    const int height = image ? image->height() : static_cast<int>(size_.height);
    std::vector<std::uint8_t> blank;
    if (!image)
        blank.resize(static_cast<std::size_t>(width) * height * gl.bytes);
    const auto& bytes = image ? uploadBytes(*image, format_, 0, height) : blank;
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(gl.layout), width, height, 0, gl.layout, gl.type, bytes.data());
}

void Texture::bind()
{
    if (!handle_ || !isCurrent())
        upload();
    glBindTexture(GL_TEXTURE_2D, handle_);
    // Only rows from dirtyTop_ up to, not including, dirtyBottom_ are sent; equal values mean
    // nothing changed. After an upload() just above they are equal.
    if (dirtyBottom_ > dirtyTop_ && source_) {
        const auto gl = glFormat(format_);
        const auto& bytes = uploadBytes(*source_, format_, dirtyTop_, dirtyBottom_);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, dirtyTop_, source_->width(), dirtyBottom_ - dirtyTop_, gl.layout, gl.type,
            bytes.data());
        dirtyTop_ = dirtyBottom_ = 0;
    }
    if (!parametersDirty_)
        return;
    parametersDirty_ = false;
    const auto side = [](float s) { return std::has_single_bit(static_cast<unsigned>(s)); };
    // Plain OpenGL ES 2 repeats only sides that are powers of two: 256 has a single bit set, 100
    // has three. Elsewhere the edge is clamped, as the texture would otherwise be incomplete and
    // sample as black.
    const bool repeats = repeat_ && (renderState().repeatsAnySize || (side(size_.width) && side(size_.height)));
    const GLint filter = smooth_ ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

} // namespace engine
