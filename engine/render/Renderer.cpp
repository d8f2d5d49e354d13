/*
 * Records what is drawn during a frame and sends it to GLES, joining neighbours with equal
 * settings into one call. add and addTriangles put corners in world space into the queue's vertex
 * list and describe them by runs; stencil marks are runs too, and each run carries its clip. flush
 * sorts the runs by globalZ when needed, has a Player replay them, and empties the queue. A frame
 * goes beginFrame, recording, flush. Without a drawing context recording and counting still work,
 * and nothing is sent.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/render/RenderState.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

constexpr std::size_t kQuadsPerCall = 16384; // as many corners as a 16-bit index reaches
constexpr int kStencilLayers = 8;

// A discarded fragment leaves no stencil mark either, which gives a shape the outline of its
// picture. A threshold of -1 discards nothing.
const char* const kAlphaTestFragment = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
uniform float u_threshold;
void main()
{
    vec4 color = v_fragmentColor * texture2D(u_texture0, v_texCoord);
    if (color.a <= u_threshold)
        discard;
    gl_FragColor = color;
}
)";

const char* const kWrappingFragment = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
void main()
{
    gl_FragColor = v_fragmentColor * texture2D(u_texture0, fract(v_texCoord));
}
)";

bool isDrawn(Run::Kind kind)
{
    return kind == Run::Kind::Quads || kind == Run::Kind::Triangles;
}

// The corners have to follow on directly: a run with first 8 and count 4 goes on only with one
// that starts at 12.
bool continues(const Run& last, const Run& next)
{
    return last.kind == next.kind && last.texture == next.texture && last.state == next.state
        && last.blend == next.blend && last.globalZ == next.globalZ && last.clip == next.clip
        && last.first + last.count == next.first && last.count + next.count <= kQuadsPerCall * 4;
}

void addRun(Queue& queue, Run& run)
{
    if (!queue.clips.empty())
        run.clip = queue.clips.back();
    queue.hasOtherZ |= run.globalZ != 0;
    if (isDrawn(run.kind) && !queue.runs.empty() && continues(queue.runs.back(), run))
        queue.runs.back().count += run.count;
    else
        queue.runs.push_back(run);
}

// The corners go out as bottom left, bottom right, top left, top right in the quad's own space,
// the order the index buffer in upload counts on. The transform comes by value, so writing to out
// can't change it midway.
void placeQuads(Vertex* __restrict out, const Quad* __restrict quads, std::size_t count, const Affine t)
{
    for (const Quad* quad = quads; quad != quads + count; ++quad, out += 4) {
        const auto [from, to, textureFrom, textureTo, color] = *quad;
        // Each side is worked out once, so pieces that share one meet exactly.
        const Point left{t.a * from.x + t.tx, t.b * from.x + t.ty}, right{t.a * to.x + t.tx, t.b * to.x + t.ty};
        const Point bottom{t.c * from.y, t.d * from.y}, top{t.c * to.y, t.d * to.y};
        out[0] = {{left.x + bottom.x, left.y + bottom.y}, textureFrom, color};
        out[1] = {{right.x + bottom.x, right.y + bottom.y}, {textureTo.x, textureFrom.y}, color};
        out[2] = {{left.x + top.x, left.y + top.y}, {textureFrom.x, textureTo.y}, color};
        out[3] = {{right.x + top.x, right.y + top.y}, textureTo, color};
    }
}

// Areas that don't meet give a width or height of 0, never a negative one, which would mean the
// whole surface. For x from 0 to 10 and from 20 to 30, right - left is -10 and becomes 0.
PixelRect intersection(const PixelRect& a, const PixelRect& b)
{
    const int left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    const int right = std::min(a.x + a.width, b.x + b.width), top = std::min(a.y + a.height, b.y + b.height);
    return {left, bottom, std::max(0, right - left), std::max(0, top - bottom)};
}

bool isPowerOfTwo(float side)
{
    const auto n = static_cast<unsigned>(side);
    return (n & (n - 1)) == 0;
}

} // namespace

// Draws one queue; remembers what the hardware is set to, so that equal settings are not sent twice.
class Renderer::State::Player {
public:
    Player(Renderer::State& state, const Queue& queue)
        : state_(state)
        , queue_(queue)
    {
    }

    void play()
    {
        upload();
        const Surface& surface = queue_.surface;
        glBindFramebuffer(GL_FRAMEBUFFER, surface.framebuffer);
        glViewport(surface.x, surface.y, surface.width, surface.height);
        begin();
        for (const Run& run : queue_.runs) {
            switch (run.kind) {
            case Run::Kind::Quads:
            case Run::Kind::Triangles:
                draw(run);
                break;
            case Run::Kind::BeginStencil:
                beginStencil(run);
                break;
            case Run::Kind::EndStencilShape:
                endStencilShape();
                break;
            case Run::Kind::EndStencil:
                endStencil();
                break;
            }
        }
        setClip({});
    }

private:
    void upload()
    {
        // Buffers from an earlier context are gone with it, so their numbers are replaced and not
        // deleted. The indices are the same for every queue: each quad takes two triangles, the
        // second quad 4, 5, 6 and 6, 5, 7, and the last index is 16383 * 4 + 3 = 65535.
        if (!isFromNow(state_.buffersContext)) {
            state_.buffersContext = state_.context;
            glGenBuffers(1, &state_.vertexBuffer);
            glGenBuffers(1, &state_.indexBuffer);
            std::vector<std::uint16_t> indices(kQuadsPerCall * 6);
            for (std::size_t i = 0; i < kQuadsPerCall; ++i) {
                static constexpr int kCorners[] = {0, 1, 2, 2, 1, 3};
                for (std::size_t k = 0; k < 6; ++k)
                    indices[i * 6 + k] = static_cast<std::uint16_t>(i * 4 + kCorners[k]);
            }
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state_.indexBuffer);
            glBufferData(
                GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        }
        glBindBuffer(GL_ARRAY_BUFFER, state_.vertexBuffer);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(queue_.vertices.size() * sizeof(Vertex)),
            queue_.vertices.data(), GL_STREAM_DRAW);
    }

    void begin()
    {
        glBindBuffer(GL_ARRAY_BUFFER, state_.vertexBuffer);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state_.indexBuffer);
        for (GLuint i = 0; i < 3; ++i)
            glEnableVertexAttribArray(i);
        glActiveTexture(GL_TEXTURE0);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        program_ = nullptr;
        texture_ = nullptr;
        hasBlend_ = false;
        // Differs from the default of -1, so that the setClip below doesn't return early and the
        // scissor is really switched off.
        clip_ = {0, 0, -2, -2};
        setClip({});
        applyStencil();
    }

    void draw(const Run& run)
    {
        // A shape past the last stencil bit marks nothing, so its content is cut by the eight
        // outer shapes only.
        if (inShape_ && isTooDeep())
            return;
        Texture* texture = run.texture ? run.texture : whiteTexture();
        setProgram(run, *texture);
        if (texture != texture_)
            texture->bind();
        texture_ = texture;
        if (!hasBlend_ || run.blend != blend_)
            glBlendFunc(run.blend.source, run.blend.destination);
        blend_ = run.blend;
        hasBlend_ = true;
        setClip(run.clip);

        // The pointers start at the run's own corners, so indices begin at 0 for each run and 16
        // bits are enough however long the vertex list is.
        const auto at = [&run](std::size_t member) {
            return reinterpret_cast<const void*>(run.first * sizeof(Vertex) + member);
        };
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texture)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
        const auto count = static_cast<GLsizei>(run.count);
        if (run.kind == Run::Kind::Quads)
            glDrawElements(GL_TRIANGLES, count / 4 * 6, GL_UNSIGNED_SHORT, nullptr);
        else
            glDrawArrays(GL_TRIANGLES, 0, count);
    }

    Texture* whiteTexture()
    {
        if (!state_.white)
            state_.white = Texture::create(
                *Image::fromPixels(1, 1, PixelFormat::RGBA8888, {255, 255, 255, 255}), PixelFormat::RGBA8888);
        return state_.white;
    }

    // Inside a shape the alpha test goes before the node's own program. Otherwise that one is
    // taken, then the wrapping one for pictures the hardware can't repeat, and the standard one
    // for the rest and whenever use fails.
    void setProgram(const Run& run, const Texture& texture)
    {
        Program* program = run.state ? run.state->program() : nullptr;
        if (inShape_)
            program = alphaTest();
        else if (!program && texture.isRepeating() && !wrapsByHardware(texture))
            program = wrapping();
        if (program && program != program_ && !program->use())
            program = nullptr;
        if (!program) {
            program = Program::standard();
            if (program != program_)
                program->use();
        }
        // Uniforms belong to the program, so a newly chosen one gets them again; the surface may
        // also differ from the one it last drew to.
        if (program != program_)
            setCommonValues(*program);
        program_ = program;
        // Sent for each run even when the program stays, since another state may carry other
        // numbers. After falling back to the standard program the state's values are left out, as
        // they belong to a program that isn't in use.
        if (inShape_)
            set(*program, "u_threshold", threshold_);
        else if (run.state && run.state->program() == program)
            setValues(*program, *run.state);
    }

    bool wrapsByHardware(const Texture& texture) const
    {
        return state_.repeatsAnySize || (isPowerOfTwo(texture.size().width) && isPowerOfTwo(texture.size().height));
    }

    Program* alphaTest()
    {
        if (!state_.alphaTest)
            state_.alphaTest = Program::create(Program::standardVertex(), kAlphaTestFragment);
        return state_.alphaTest;
    }

    Program* wrapping()
    {
        if (!state_.wrapping)
            state_.wrapping = Program::create(Program::standardVertex(), kWrappingFragment);
        return state_.wrapping;
    }

    // The time starts again at 0 each hour, because a float that kept growing would become too
    // coarse for smooth motion. A side counts as at least 1 point, so an empty surface doesn't
    // divide by zero.
    void setCommonValues(const Program& program)
    {
        const Size points = queue_.surface.points;
        if (const int at = program.location("u_projection"); at >= 0)
            glUniform4f(at, 2 / std::max(points.width, 1.f), 2 / std::max(points.height, 1.f), -1, -1);
        if (const int at = program.location("u_texture0"); at >= 0)
            glUniform1i(at, 0);
        set(program, "u_time", static_cast<float>(std::fmod(steadySeconds(), 3600)));
    }

    static void set(const Program& program, const char* name, float value)
    {
        if (const int at = program.location(name); at >= 0)
            glUniform1f(at, value);
    }

    void setValues(const Program& program, const ProgramState& values)
    {
        // Unit 0 holds the run's own picture, so those of the state begin at 1. Only textures
        // whose name the program knows take a unit.
        int unit = 1;
        for (const auto& [name, value] : values.values()) {
            const int at = program.location(name);
            if (at < 0)
                continue;
            if (const auto* number = std::get_if<float>(&value))
                glUniform1f(at, *number);
            else if (const auto* two = std::get_if<Vec2>(&value))
                glUniform2f(at, two->x, two->y);
            else if (const auto* three = std::get_if<Vec3>(&value))
                glUniform3f(at, three->x, three->y, three->z);
            else if (const auto& texture = std::get<RefPtr<Texture>>(value)) {
                glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
                texture->bind();
                glUniform1i(at, unit++);
                glActiveTexture(GL_TEXTURE0);
            }
        }
    }

    void setClip(const PixelRect& clip)
    {
        if (clip == clip_)
            return;
        clip_ = clip;
        if (clip.width < 0) {
            glDisable(GL_SCISSOR_TEST);
            return;
        }
        glEnable(GL_SCISSOR_TEST);
        glScissor(queue_.surface.x + clip.x, queue_.surface.y + clip.y, clip.width, clip.height);
    }

    // The ninth open shape has no bit left. It stays in the list all the same, so that its
    // endStencil takes off the right one.
    bool isTooDeep() const { return inverted_.size() > kStencilLayers; }

    // Each nested shape has one bit of the stencil; content shows where the bits of all open shapes are set.
    void beginStencil(const Run& run)
    {
        inverted_.push_back(run.inverted);
        inShape_ = true;
        if (isTooDeep())
            return;
        const GLuint bit = 1u << (inverted_.size() - 1);
        // glClear obeys the scissor and the stencil mask: the clip has to be off to clear the bit
        // everywhere, and the mask protects the bits of the outer shapes.
        setClip({});
        glStencilMask(bit);
        // An inverted shape starts with its bit set everywhere and takes it away where it draws.
        glClearStencil(run.inverted ? static_cast<GLint>(bit) : 0);
        glClear(GL_STENCIL_BUFFER_BIT);
        // From 1 on the whole quad counts: no alpha is at or below -1, so nothing is discarded.
        threshold_ = run.threshold < 1 ? run.threshold : -1;
        program_ = nullptr;
        applyStencil();
    }

    void endStencilShape()
    {
        inShape_ = false;
        program_ = nullptr;
        applyStencil();
    }

    void endStencil()
    {
        inverted_.pop_back();
        applyStencil();
    }

    void applyStencil()
    {
        const std::size_t depth = std::min<std::size_t>(inverted_.size(), kStencilLayers);
        glColorMask(!inShape_, !inShape_, !inShape_, !inShape_);
        if (depth == 0) {
            glDisable(GL_STENCIL_TEST);
            return;
        }
        glEnable(GL_STENCIL_TEST);
        if (inShape_) {
            // Every fragment "fails" and leaves its mark, nothing is coloured.
            const GLuint bit = 1u << (depth - 1);
            glStencilMask(bit);
            // GL_REPLACE writes the reference through the mask: the bit for a plain shape, 0 for
            // an inverted one. The outer shapes aren't tested here, as the content checks their
            // bits anyway.
            glStencilFunc(GL_NEVER, inverted_.back() ? 0 : static_cast<GLint>(bit), bit);
            glStencilOp(GL_REPLACE, GL_KEEP, GL_KEEP);
            return;
        }
        // With three open shapes this is 7, so content passes only where all three bits are set;
        // bits left by deeper shapes are not compared.
        const GLuint all = (1u << depth) - 1;
        glStencilMask(0);
        glStencilFunc(GL_EQUAL, static_cast<GLint>(all), all);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    }

    Renderer::State& state_;
    const Queue& queue_;
    Program* program_ = nullptr;
    Texture* texture_ = nullptr;
    Blend blend_;
    bool hasBlend_ = false;
    PixelRect clip_;
    std::vector<bool> inverted_; // one for each open shape
    bool inShape_ = false;
    float threshold_ = 1;
};

void VertexList::grow(std::size_t least)
{
    // Doubling keeps the number of moves small: 1025 corners after 1024 give room for 2048.
    // realloc also carries over the corners past size_, left from the frame before, which add
    // counts on.
    capacity_ = std::max({least, capacity_ * 2, std::size_t{1024}});
    data_.reset(static_cast<Vertex*>(std::realloc(static_cast<void*>(data_.release()), capacity_ * sizeof(Vertex))));
}

std::uint32_t nextFrameNumber()
{
    static std::uint32_t last = 0;
    // After 4294967295 a step of 1 would give 0, so it takes 2 and goes on at 1.
    last += last + 1 == 0 ? 2 : 1;
    return last;
}

void Queue::clear()
{
    // flush clears the queue and beginFrame clears it again. Moving the numbers on for an empty
    // queue would make frameBefore name a frame without corners, and no kept place would match any
    // more.
    if (vertices.size() > 0)
        frameBefore = std::exchange(frame, nextFrameNumber());
    vertices.clear();
    runs.clear();
    clips.clear();
    stencilDepth = 0;
    inShape = false;
    hasOtherZ = false;
}

Renderer::State& renderState()
{
    static Renderer::State& state = *new Renderer::State;
    return state;
}

Renderer& renderer()
{
    static Renderer& instance = *new Renderer;
    return instance;
}

void resetRenderer()
{
    renderState().queue.clear();
    renderState().queue.surface = {};
}

// view_ follows the queue in place, because RenderTarget swaps the contents of queues and not
// their addresses. It is worked out from state_, which therefore has to be declared first in the
// class.
Renderer::Renderer()
    : state_(&renderState())
    , view_(&state_->queue.surface.points)
{
}

bool Renderer::hasContext() const
{
    return SDL_GL_GetCurrentContext() != nullptr;
}

float Renderer::pixelScale() const
{
    const Surface& surface = state_->queue.surface;
    return surface.width > 0 && surface.points.width > 0 ? static_cast<float>(surface.width) / surface.points.width : 1;
}

namespace {

// What cannot be seen leaves the picture as it is, except in a shape, where it may count.
bool leavesNoTrace(const QuadCommand& command)
{
    // When the source is all zero, these two factors multiply what was there by 1; others could
    // change it.
    constexpr unsigned keepsWhatWasThere[] = {GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
    if (command.state
        || std::ranges::find(keepsWhatWasThere, command.blend.destination) == std::end(keepsWhatWasThere))
        return false;
    // All four have to be 0: with alpha multiplied in, a colour at alpha 0 can still add light.
    const auto isClear = [](const Quad& quad) { return quad.color == Color4{0, 0, 0, 0}; };
    return (command.texture && command.texture->isInvisible())
        || std::all_of(command.quads, command.quads + command.count, isClear);
}

}

void Renderer::add(const QuadCommand& command)
{
    if (command.count == 0 || (!state_->queue.inShape && leavesNoTrace(command)))
        return;
    if (command.count > kQuadsPerCall) { // a very long text
        QuadCommand part = command;
        // A kept place describes one block, so the parts are placed anew each time. 40000 quads go
        // as 16384, 16384 and 7232.
        part.kept = nullptr;
        part.count = kQuadsPerCall;
        add(part);
        part.quads += kQuadsPerCall;
        part.count = command.count - kQuadsPerCall;
        return add(part);
    }
    Queue& queue = state_->queue;
    const std::size_t first = queue.vertices.size();
    const std::size_t count = command.count * 4;
    Vertex* vertices = queue.vertices.extend(count);
    KeptPlace* kept = command.kept;
    // Clearing the vertex list only resets its size, so last frame's corners are still in memory.
    // With the same position, the same transform and use in the frame just before, nothing needs
    // writing. The quads and their colours are not compared, so whoever changes them must also
    // make kept stale; a frame of 0 never matches.
    const bool stillThere = kept && kept->frame == queue.frameBefore && kept->first == first
        && std::memcmp(&kept->transform, &command.transform, sizeof(Affine)) == 0;
    if (!stillThere)
        placeQuads(vertices, command.quads, command.count, command.transform);
    if (stillThere)
        kept->frame = queue.frame;
    else if (kept)
        *kept = {queue.frame, static_cast<std::uint32_t>(first), command.transform};

    // Most pictures go on where the last one ended.
    if (!queue.runs.empty()) {
        // first needs no check here: corners and runs are added together, so the last run ends
        // where the new corners begin.
        Run& last = queue.runs.back();
        if (last.kind == Run::Kind::Quads && last.texture == command.texture && last.state == command.state
            && last.blend == command.blend && last.globalZ == command.globalZ
            && last.clip == (queue.clips.empty() ? PixelRect{} : queue.clips.back())
            && last.count + count <= kQuadsPerCall * 4) {
            last.count += count;
            return;
        }
    }
    Run run;
    run.globalZ = command.globalZ;
    run.texture = command.texture;
    run.state = command.state;
    run.blend = command.blend;
    run.first = first;
    run.count = count;
    addRun(queue, run);
}

void Renderer::addTriangles(float globalZ, std::span<const Vertex> worldTriangles, Blend blend)
{
    if (worldTriangles.empty())
        return;
    Queue& queue = state_->queue;
    Run run;
    run.kind = Run::Kind::Triangles;
    run.globalZ = globalZ;
    run.blend = blend;
    run.first = queue.vertices.size();
    run.count = worldTriangles.size();
    std::copy(worldTriangles.begin(), worldTriangles.end(), queue.vertices.extend(run.count));
    addRun(queue, run);
}

void Renderer::pushClip(const Rect& world)
{
    const float scale = pixelScale();
    const auto pixel = [scale](float point) { return static_cast<int>(std::lround(point * scale)); };
    const int x = pixel(world.x), y = pixel(world.y);
    // The edges are rounded, not the width, so clips side by side share a border. At a scale of
    // 1.5, 1 to 3 becomes 2 to 5, and a neighbour from 3 starts at 5.
    const PixelRect clip{x, y, std::max(0, pixel(world.right()) - x), std::max(0, pixel(world.top()) - y)};
    auto& clips = state_->queue.clips;
    clips.push_back(clips.empty() ? clip : intersection(clips.back(), clip));
}

void Renderer::popClip()
{
    if (ENGINE_ASSERT(!state_->queue.clips.empty()))
        state_->queue.clips.pop_back();
}

// The order is beginStencil, the shape, endStencilShape, the content, endStencil.
void Renderer::beginStencil(bool inverted, float alphaThreshold)
{
    Run run;
    run.kind = Run::Kind::BeginStencil;
    run.inverted = inverted;
    run.threshold = alphaThreshold;
    addRun(state_->queue, run);
    ++state_->queue.stencilDepth;
    state_->queue.inShape = true;
}

void Renderer::endStencilShape()
{
    state_->queue.inShape = false;
    Run run;
    run.kind = Run::Kind::EndStencilShape;
    addRun(state_->queue, run);
}

void Renderer::endStencil()
{
    if (!ENGINE_ASSERT(state_->queue.stencilDepth > 0))
        return;
    --state_->queue.stencilDepth;
    Run run;
    run.kind = Run::Kind::EndStencil;
    addRun(state_->queue, run);
}

// Keeps the proportions and centres: 960 by 640 in 1920 by 1080 takes the smaller scale, 1.6875,
// and gives 1620 by 1080 at x = 150. A picture without area gets the whole window, which avoids
// dividing by zero.
Rect fitted(Size picture, Size window)
{
    if (picture.width <= 0 || picture.height <= 0)
        return {0, 0, window.width, window.height};
    const float scale = std::min(window.width / picture.width, window.height / picture.height);
    const float width = std::round(picture.width * scale), height = std::round(picture.height * scale);
    return {std::floor((window.width - width) / 2), std::floor((window.height - height) / 2), width, height};
}

void Renderer::beginFrame(Size visibleSize)
{
    Queue& queue = state_->queue;
    queue.clear();
    queue.surface = {0, 0, 0, visibleSize};
    state_->running = {};
    if (!hasContext())
        return;
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &width, &height);
    const Rect place = fitted(visibleSize, {static_cast<float>(width), static_cast<float>(height)});
    queue.surface = {0, static_cast<int>(place.width), static_cast<int>(place.height), visibleSize,
        static_cast<int>(place.x), static_cast<int>(place.y)};
    if (!isFromNow(std::exchange(state_->probedContext, state_->context))) {
        const char* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
        state_->repeatsAnySize = extensions && std::strstr(extensions, "GL_OES_texture_npot");
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilMask(0xff);
    glClearColor(0, 0, 0, 1);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::flush()
{
    Queue& queue = state_->queue;
    // Stable, so runs with equal globalZ keep the order of recording. The corners stay where they
    // are, as runs find them by first.
    if (queue.hasOtherZ)
        std::stable_sort(
            queue.runs.begin(), queue.runs.end(), [](const Run& a, const Run& b) { return a.globalZ < b.globalZ; });
    if (hasContext())
        State::Player(*state_, queue).play();
    for (const Run& run : queue.runs) {
        state_->running.drawCalls += isDrawn(run.kind);
        state_->running.quads += run.kind == Run::Kind::Quads ? run.count / 4 : 0;
    }
    // Sums up the flushes since beginFrame, those of offscreen pictures too.
    lastFrame_ = state_->running;
    queue.clear();
}

// Shows only what has been flushed, and has to come before the window's buffers are swapped, after
// which their contents are undefined.
RefPtr<Image> Renderer::readFrame() const
{
    if (!hasContext())
        return nullptr;
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &width, &height);
    const std::size_t row = static_cast<std::size_t>(width) * 4;
    std::vector<std::uint8_t> fromBottom(row * height), pixels(row * height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, fromBottom.data());
    for (int y = 0; y < height; ++y)
        std::memcpy(&pixels[row * y], &fromBottom[row * (height - 1 - y)], row);
    for (std::size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = 255; // the window shows no transparency
    return Image::fromPixels(width, height, PixelFormat::RGBA8888, std::move(pixels));
}

} // namespace engine
