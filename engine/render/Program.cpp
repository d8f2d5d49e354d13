/*
 * Compiles shader programs from their source texts and makes them again when the drawing context
 * they belonged to is gone. The texts outlive the handles: build keeps and compiles them, link
 * joins the parts, updateUniforms looks up where the values live, in that order. use, called by
 * the renderer, repeats the three steps when the handle is absent, stale or not linked. A failure
 * sets failed_, and drawing falls back to the standard program. ProgramState pairs a program with
 * named values to send.
 */
#include "engine/render/Program.h"

#include "engine/base/Log.h"
#include "engine/render/RenderState.h"

#include <GLES2/gl2.h>

namespace engine {

namespace {

// u_projection turns points into the range from -1 to 1: with a scale of 2/960 and an offset of
// -1, x = 480 lands at 0, the middle.
const std::string kStandardVertex = R"(
attribute vec2 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform vec4 u_projection; // scale, offset
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main()
{
    gl_Position = vec4(a_position * u_projection.xy + u_projection.zw, 0.0, 1.0);
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
}
)";

const char* const kStandardFragment = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture0;
void main()
{
    gl_FragColor = v_fragmentColor * texture2D(u_texture0, v_texCoord);
}
)";

// Fragment shaders in GLES 2 have no default precision for floats, so a text that declares none
// would not compile. The #line keeps the added lines out of the numbering in compile messages.
const char* const kPrecision = "#ifdef GL_FRAGMENT_PRECISION_HIGH\nprecision highp float;\n"
                               "#else\nprecision mediump float;\n#endif\n#line 1\n";

GLuint compile(GLenum kind, const std::string& text)
{
    const char* parts[] = {kind == GL_FRAGMENT_SHADER ? kPrecision : "", text.c_str()};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled)
        return shader;
    char message[1024] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    log(LogLevel::Error, "shader", message);
    glDeleteShader(shader);
    return 0;
}

} // namespace

const std::string& Program::standardVertex()
{
    return kStandardVertex;
}

Program* Program::standard()
{
    static Program* program = new Program; // its one reference is never given back
    if (program->fragment_.empty())
        program->build(kStandardVertex, kStandardFragment);
    return program;
}

// A broken program is returned as well, so ask isUsable. Without a context both steps succeed with
// nothing built yet.
RefPtr<Program> Program::create(std::string vertex, std::string fragment)
{
    auto program = make<Program>();
    if (program->build(std::move(vertex), std::move(fragment)) && program->link())
        program->updateUniforms();
    return program;
}

Program::~Program()
{
    reset();
}

bool Program::isCurrent() const
{
    return handle_ && isFromNow(context_);
}

// A handle from an earlier context is only forgotten, as its number may belong to another object
// by now. The texts stay, and clearing failed_ lets use try them again.
void Program::reset()
{
    if (isCurrent() && renderer().hasContext())
        glDeleteProgram(handle_);
    handle_ = 0;
    linked_ = false;
    failed_ = false;
    locations_.clear();
}

// Without a drawing context the texts are only kept; the first drawing builds the program.
bool Program::build(std::string vertex, std::string fragment)
{
    reset();
    vertex_ = std::move(vertex);
    fragment_ = std::move(fragment);
    failed_ = vertex_.empty() || fragment_.empty();
    if (failed_)
        log(LogLevel::Error, "shader", "a program without text");
    if (failed_ || !renderer().hasContext())
        return !failed_;

    const GLuint shaders[] = {compile(GL_VERTEX_SHADER, vertex_), compile(GL_FRAGMENT_SHADER, fragment_)};
    failed_ = !shaders[0] || !shaders[1];
    if (!failed_) {
        context_ = renderState().context;
        handle_ = glCreateProgram();
        // Locations take effect at linking, so they are bound before it. The numbers 0, 1 and 2
        // are the ones the renderer passes to glVertexAttribPointer.
        static constexpr const char* kAttributes[] = {"a_position", "a_texCoord", "a_color"};
        for (GLuint i = 0; i < 3; ++i)
            glBindAttribLocation(handle_, i, kAttributes[i]);
        for (const GLuint shader : shaders)
            glAttachShader(handle_, shader);
    }
    for (const GLuint shader : shaders)
        glDeleteShader(shader); // the program keeps what it needs
    return !failed_;
}

bool Program::link()
{
    if (failed_ || !isCurrent())
        return !failed_;
    glLinkProgram(handle_);
    GLint linked = GL_FALSE;
    glGetProgramiv(handle_, GL_LINK_STATUS, &linked);
    linked_ = linked != GL_FALSE;
    failed_ = !linked_;
    if (failed_)
        log(LogLevel::Error, "shader", "a program does not link");
    return linked_;
}

void Program::updateUniforms()
{
    // A uniform that the shader declares but doesn't use is not active, so it gets no entry here
    // and location gives -1 for it.
    locations_.clear();
    if (!linked_ || !isCurrent())
        return;
    GLint count = 0;
    glGetProgramiv(handle_, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[128] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(handle_, static_cast<GLuint>(i), sizeof name, nullptr, &size, &type, name);
        locations_[name] = glGetUniformLocation(handle_, name);
    }
}

bool Program::isUsable() const
{
    return !failed_ && !fragment_.empty();
}

int Program::location(const std::string& uniform) const
{
    const auto it = locations_.find(uniform);
    return it == locations_.end() ? -1 : it->second;
}

bool Program::use()
{
    // A failed program is turned away here, so a broken text is not compiled and logged again in
    // every frame; build or reset gives it another chance.
    if (!isUsable())
        return false;
    const bool isReady = isCurrent() && linked_;
    if (!isReady) {
        if (!build(std::string(vertex_), std::string(fragment_)) || !link())
            return false;
        updateUniforms();
    }
    glUseProgram(handle_);
    return true;
}

RefPtr<ProgramState> ProgramState::create(Program* program)
{
    auto state = make<ProgramState>();
    state->program_ = program;
    return state;
}

void ProgramState::set(const std::string& name, Value value)
{
    values_[name] = std::move(value);
}

// The pointer leads into the map, so a later set of the same name changes what it shows.
const ProgramState::Value* ProgramState::value(const std::string& name) const
{
    const auto it = values_.find(name);
    return it == values_.end() ? nullptr : &it->second;
}

} // namespace engine
