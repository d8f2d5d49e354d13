/*
 * Answers what the program asks of the device: message boxes, opening links and the user's locale.
 * The free functions go through host(), which gives the host set by setHost() or else the real
 * device. deviceLanguage() builds on the locale, so a recording host can choose the language too.
 */
#include "engine/app/Application.h"
#include "engine/base/Log.h"

#include <SDL.h>

#include <atomic>
#include <mutex>
#include <thread>

namespace engine {

namespace {

class Device : public Host {
public:
    void messageBox(const std::string& text, const std::string& title) override
    {
        // Logged before the driver is looked at, so the text isn't lost where no box can be shown.
        log(LogLevel::Info, title, text);
        const char* driver = SDL_GetCurrentVideoDriver();
        if (!driver || std::string(driver) == "offscreen" || std::string(driver) == "dummy")
            return;
        // The box blocks until it is closed, so it waits on a thread of its own. The strings are
        // captured by copy because the caller's may be gone by then.
        std::thread([=] {
            SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
        }).detach();
    }

    void openUrl(const std::string& url) override
    {
        if (SDL_OpenURL(url.c_str()) != 0)
            log(LogLevel::Warning, "device", "no browser for " + url);
    }

    std::string deviceLocale() override
    {
        SDL_Locale* locales = SDL_GetPreferredLocales();
        std::string result = "en-US";
        // The list comes in order of preference, so the first entry is the one to use. The country
        // may be null: "pt" with "BR" gives "pt-BR", and "pt" alone stays "pt".
        if (locales && locales->language)
            result = std::string(locales->language) + (locales->country ? std::string("-") + locales->country : "");
        SDL_free(locales);
        return result;
    }
};

// Atomic because messageBox() may be called from other threads.
std::atomic<Host*> chosenHost = nullptr;

constexpr struct {
    const char* code;
    Language language;
} kLanguages[] = {
    {"en", Language::English},
    {"zh", Language::Chinese},
    {"fr", Language::French},
    {"it", Language::Italian},
    {"de", Language::German},
    {"es", Language::Spanish},
    {"nl", Language::Dutch},
    {"ru", Language::Russian},
    {"ko", Language::Korean},
    {"ja", Language::Japanese},
    {"hu", Language::Hungarian},
    {"pt", Language::Portuguese},
    {"ar", Language::Arabic},
    {"nb", Language::Norwegian},
    {"no", Language::Norwegian},
    {"pl", Language::Polish},
    {"tr", Language::Turkish},
    {"uk", Language::Ukrainian},
    {"ro", Language::Romanian},
    {"bg", Language::Bulgarian},
};

} // namespace

Host& host()
{
    // Left undeleted on purpose of lifetime: threads and static destructors may still call it
    // while the program ends.
    static auto& device = *new Device;
    Host* chosen = chosenHost;
    return chosen ? *chosen : device;
}

void setHost(Host* host)
{
    // Just the pointer is kept, so the host must outlive its use here; pass null before destroying
    // it.
    chosenHost = host;
}

void messageBox(const std::string& text, const std::string& title)
{
    host().messageBox(text, title);
}

void openUrl(const std::string& url)
{
    if (!url.empty())
        host().openUrl(url);
}

std::string deviceLocale()
{
    return host().deviceLocale();
}

Language deviceLanguage()
{
    const std::string locale = deviceLocale();
    // "zh-TW" and "zh_TW" both give "zh". Without a separator the whole text is the code. The
    // match is exact, so "EN" would be Other.
    const std::string code = locale.substr(0, locale.find_first_of("-_"));
    for (const auto& row : kLanguages)
        if (code == row.code)
            return row.language;
    return Language::Other;
}

void RecordingHost::messageBox(const std::string& text, const std::string& title)
{
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    messages.push_back({text, title});
}

} // namespace engine
