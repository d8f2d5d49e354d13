// The frame loop, and what the platform under it must do.
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

enum class Language { English, Chinese, French, Italian, German, Spanish, Dutch, Russian, Korean, Japanese,
    Hungarian, Portuguese, Arabic, Norwegian, Polish, Turkish, Ukrainian, Romanian, Bulgarian, Other };

// The device. Desktop programs use the real one, tests and headless runs the recording one.
class Host {
public:
    virtual ~Host() = default;
    virtual void messageBox(const std::string& text, const std::string& title) = 0; // any thread, never waits
    virtual void openUrl(const std::string& url) = 0;
    virtual std::string deviceLocale() = 0; // "en-US", "zh-TW"
};

class RecordingHost : public Host {
public:
    void messageBox(const std::string& text, const std::string& title) override;
    void openUrl(const std::string& url) override { urls.push_back(url); }
    std::string deviceLocale() override { return locale; }
    struct Message { std::string text, title; };
    std::vector<Message> messages;
    std::vector<std::string> urls;
    std::string locale = "en-US";
};

Host& host();
void setHost(Host* host); // null: the device again
void messageBox(const std::string& text, const std::string& title);
void openUrl(const std::string& url); // empty text does nothing
Language deviceLanguage();
std::string deviceLocale();

class Application {
public:
    Application();
    virtual ~Application();
    static Application* instance(); // null before and after

    virtual bool launched() { return true; } // false ends the run
    virtual void toBackground() { }
    virtual void toForeground() { }

    // A window on the desktop, or the offscreen driver; without one everything but pixels still works.
    bool createView(const std::string& title, Size points, bool visible = true);
    bool hasView() const;
    void setFrameInterval(double seconds);
    double frameInterval() const;
    void skipNextDelta();
    void stopLoop();
    void startLoop();
    void quit(); // the frame ends first
    bool isQuitting() const;
    void post(std::function<void()> work, Trackable* target = nullptr); // from any thread

    int run();            // launched(), then frames until quit
    void frame(double dt); // one whole frame by hand
    void pollPlatform();   // window, touches and keys
    void enterBackground(); // the platform's side; headless runs call them too
    void enterForeground();

    struct State;

private:
    void handleLifecycle(unsigned type, int windowEvent);
    std::unique_ptr<State> state_;
};

// Puts every service back to its first state; for tests.
void resetServices();

} // namespace engine
