// A picture on the graphics side, and the cache that shares it. Sizes are right without a drawing context.
#pragma once

#include "engine/render/Image.h"

#include <functional>

namespace engine {

class Texture : public Object {
public:
    static RefPtr<Texture> create(const Image& image);
    static RefPtr<Texture> create(const Image& image, PixelFormat format);

    Size size() const { return size_; }       // points
    Size pixelSize() const { return size_; }  // the same: one pixel a point
    PixelFormat format() const { return format_; }
    const std::string& file() const { return file_; } // empty when made in memory
    bool isInvisible() const { return invisible_; } // a file's picture without any visible pixel
    void setSmooth(bool smooth);
    bool isSmooth() const { return smooth_; }
    void setRepeat(bool repeat); // for any size: the renderer wraps where the hardware can't
    bool isRepeating() const { return repeat_; }
    unsigned handle() const { return handle_; } // 0 without a drawing context

    static PixelFormat defaultFormat();
    static void setDefaultFormat(PixelFormat format);

protected:
    ~Texture() override;

private:
    friend class TextureCache;
    friend class RenderTarget;
    friend class Renderer;
    friend class GlyphPage;
    static RefPtr<Texture> create(RefPtr<Image> source, PixelFormat format, std::string file);
    static RefPtr<Texture> createBlank(int width, int height);
    void bind(); // makes or refreshes the graphics side first where that is due
    void upload();
    void changeFormat(PixelFormat format); // of a file's picture, which is read again
    bool isCurrent() const; // made in the drawing context of now

    Size size_;
    PixelFormat format_ = PixelFormat::RGBA8888;
    std::string file_;
    RefPtr<Image> source_; // kept for pictures that no file can bring back after a lost context
    bool invisible_ = false;
    bool smooth_ = true;
    bool repeat_ = false;
    bool parametersDirty_ = true;
    int dirtyTop_ = 0; // rows of the source that changed since they were uploaded
    int dirtyBottom_ = 0;
    unsigned handle_ = 0;
    unsigned context_ = 0;
};

class TextureCache {
public:
    using Loaded = std::function<void(const std::string& name, Texture* texture)>;

    Texture* find(const std::string& name) const;
    Texture* load(const std::string& name); // null when missing or broken
    // For those who are about to load many: they are decoded side by side, and `load` takes them from there.
    void prepare(const std::vector<std::string>& names);
    bool isBeingPrepared(const std::string& name) const; // loading it now would wait
    // Calls back exactly once, in a later frame, whatever happens, while the target lives.
    void loadAsync(const std::string& name, Loaded callback, Trackable* target = nullptr);
    void cancelAsync();                  // no pending callback fires
    void cancelAsync(Trackable* target); // only this one's
    void shutDown(); // nothing is decoded behind the end of the program
    Texture* put(const std::string& key, Image* image); // stays until it is removed or replaced
    void remove(const std::string& name);
    void removeUnused();
    std::size_t count() const;
    std::size_t created() const; // textures made since the start, for measurements

    void deliverLoaded(); // step 2 of a frame
    void reload(PixelFormat format); // pictures from files that were kept in another one
    void rebuild();       // after a lost context: whatever is drawn next makes its graphics side anew

    struct State;

private:
    friend TextureCache& textures();
    friend void resetTextures();
    TextureCache();
    State* state_;
};

TextureCache& textures();

} // namespace engine
