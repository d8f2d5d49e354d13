/*
 * Draws nodes into a texture instead of the window. begin sets the renderer's queue aside and puts
 * an empty one in its place, aimed at the target's framebuffer; draw hands nodes to the renderer
 * meanwhile; end plays the queue and brings the old one back. So begin and end come in pairs, and
 * targets opened inside each other close in reverse order. The framebuffer is made at the first
 * begin that has a drawing context, and again after the context has changed.
 */
#include "engine/base/Log.h"
#include "engine/render/DrawingNodes.h"
#include "engine/render/RenderState.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>

#ifndef GL_DEPTH24_STENCIL8_OES
#define GL_DEPTH24_STENCIL8_OES 0x88F0
#endif

namespace engine {

struct RenderTarget::Saved {
    Queue queue;
};

RenderTarget::RenderTarget() = default;

RefPtr<RenderTarget> RenderTarget::create(Size size)
{
    // Rounds up and stays between 1 and kMaxSide, so 100.2 by 0 becomes 101 by 1.
    const auto side = [](float length) { return std::clamp(static_cast<int>(std::ceil(length)), 1, Image::kMaxSide); };
    auto target = make<RenderTarget>();
    target->size_ = {static_cast<float>(side(size.width)), static_cast<float>(side(size.height))};
    target->texture_ = Texture::createBlank(side(size.width), side(size.height));
    return target;
}

RenderTarget::~RenderTarget()
{
    releaseFramebuffer();
}

void RenderTarget::releaseFramebuffer()
{
    if (!framebuffer_ || !isFromNow(context_) || !renderer().hasContext())
        return;
    glDeleteFramebuffers(1, &framebuffer_);
    glDeleteRenderbuffers(1, &depthStencil_);
    framebuffer_ = depthStencil_ = 0;
}

void RenderTarget::makeFramebuffer()
{
    if (framebuffer_ && isFromNow(context_))
        return;
    context_ = renderState().context;
    texture_->bind();
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->handle(), 0);
    glGenRenderbuffers(1, &depthStencil_);
    glBindRenderbuffer(GL_RENDERBUFFER, depthStencil_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, static_cast<GLsizei>(size_.width),
        static_cast<GLsizei>(size_.height));
    // GLES 2 has no attachment point for both at once, so the one renderbuffer is attached twice.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depthStencil_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthStencil_);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        log(LogLevel::Error, "picture", "an offscreen picture can't be drawn into");
}

void RenderTarget::begin()
{
    if (!ENGINE_ASSERT(!saved_))
        return;
    saved_ = std::make_unique<Saved>();
    Queue& queue = renderState().queue;
    std::swap(saved_->queue, queue);
    queue.surface = {0, static_cast<int>(size_.width), static_cast<int>(size_.height), size_};
    if (!renderer().hasContext())
        return;
    makeFramebuffer();
    queue.surface.framebuffer = framebuffer_;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    // glClear obeys the scissor and the masks, so settings left by the last drawing could keep
    // parts from being cleared.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilMask(0xff);
    glClearColor(0, 0, 0, 0);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void RenderTarget::draw(Node* node)
{
    if (node && ENGINE_ASSERT(saved_))
        node->drawElsewhere(renderer(), {});
}

void RenderTarget::end()
{
    if (!ENGINE_ASSERT(saved_))
        return;
    // flush plays the queue that is in place, so it has to come before the swap. The framebuffer
    // stays bound, as the next play binds its own.
    renderer().flush();
    std::swap(saved_->queue, renderState().queue);
    saved_ = nullptr;
}

// With no framebuffer in this context the buffers stay zero, and the picture is fully transparent.
RefPtr<Image> RenderTarget::readImage() const
{
    const int width = static_cast<int>(size_.width), height = static_cast<int>(size_.height);
    const std::size_t row = static_cast<std::size_t>(width) * 4;
    std::vector<std::uint8_t> fromBottom(row * height), pixels(row * height);
    if (framebuffer_ && isFromNow(context_) && renderer().hasContext()) {
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, fromBottom.data());
        glBindFramebuffer(GL_FRAMEBUFFER, renderState().queue.surface.framebuffer);
    }
    for (int y = 0; y < height; ++y)
        std::copy_n(&fromBottom[row * (height - 1 - y)], row, &pixels[row * y]);
    // Divides the alpha out again: 64 at alpha 128 gives (64 * 255 + 64) / 128 = 128. Alpha 0 is
    // skipped, as nothing can be divided by it, and the limit of 255 catches colours brighter than
    // their alpha.
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        for (std::size_t k = 0; k < 3 && pixels[i + 3]; ++k)
            pixels[i + k] =
                static_cast<std::uint8_t>(std::min(255, (pixels[i + k] * 255 + pixels[i + 3] / 2) / pixels[i + 3]));
    return Image::fromPixels(width, height, PixelFormat::RGBA8888, std::move(pixels));
}

RefPtr<Texture> RenderTarget::copyTexture() const
{
    return Texture::create(*readImage(), PixelFormat::RGBA8888);
}

} // namespace engine
