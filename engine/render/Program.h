// Shader programs and the values they are drawn with.
// A fragment file declares what it uses of: varying vec4 v_fragmentColor; varying vec2 v_texCoord;
// uniform sampler2D u_texture0; uniform float u_time (seconds). The precision line is added for it.
#pragma once

#include "engine/render/Texture.h"

#include <map>
#include <variant>

namespace engine {

struct Vec2 { float x, y; };
struct Vec3 { float x, y, z; };

class Program : public Object {
public:
    static RefPtr<Program> create(std::string vertex, std::string fragment);
    static Program* standard();      // texture x colour; corners arrive in world space
    static const std::string& standardVertex();

    void reset();
    bool build(std::string vertex, std::string fragment);
    bool link();
    void updateUniforms();
    bool isUsable() const; // false: the node draws with the standard program
    unsigned handle() const { return handle_; }

protected:
    ~Program() override;

private:
    friend class Renderer;
    std::string vertex_;
    std::string fragment_;
    bool use(); // for the renderer: makes it in the drawing context of now when due; false when it can't be
    bool isCurrent() const;
    int location(const std::string& uniform) const; // -1: the program has no such value

    unsigned handle_ = 0;
    unsigned context_ = 0;
    bool linked_ = false;
    bool failed_ = false;
    std::map<std::string, int> locations_;
};

class ProgramState : public Object {
public:
    using Value = std::variant<float, Vec2, Vec3, RefPtr<Texture>>;

    static RefPtr<ProgramState> create(Program* program);
    Program* program() const { return program_; }
    void set(const std::string& name, Value value); // unknown names are ignored when drawing
    const Value* value(const std::string& name) const;
    const std::map<std::string, Value>& values() const { return values_; }

private:
    RefPtr<Program> program_;
    std::map<std::string, Value> values_;
};

} // namespace engine
