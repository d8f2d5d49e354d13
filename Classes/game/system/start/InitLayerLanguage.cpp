/*
 * Decides at start what the player still lacks, in a fixed order: a language, the font for it, a
 * region. The first one missing opens its popup or download, and with all three present the logo
 * follows. Both popups share choices_ and pressChoice, so choices_ must hold the list that belongs
 * to the popup on top. A new language or font leads through GoInitScene, a new region straight on
 * to the logo.
 */
#include "game/system/start/InitLayer.h"

#include "GameContext.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/text/Font.h"
#include "game/system/start/Regions.h"
#include "manager/LayoutManager.h"
#include "platform/WriteableFileSystem.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kLanguagePopup = "SelectLanguagePopup.xml";
constexpr const char* kRegionPopup = "SelectServerPopup.xml";
constexpr int kList = 10000;
constexpr int kToast = 100000;

}

void InitLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    const std::string font = usableFont();
    layouts().createLayer(view, "InitUITest.xml");
    ui::hide(this, {BG});
    _initStringManager();
    if (engine::settings().getText("Locale").empty())
        _selectLanguage();
    else if (font.empty())
        downloadFont(hub().getCurLocale_DefaultFontName());
    else if (engine::settings().getText("Region").empty())
        _selectResionServer();
    else
        once("schedule_delayNextLogo", 0.01f, [this](float) { schedule_delayNextLogo(); });
}

// --- Font

// Empty when it must be downloaded. One that was downloaded and can't be opened goes; a packaged one can't be bettered.
std::string InitLayer::usableFont()
{
    constexpr float anySize = 18;
    const std::string font = hub().getCurLocale_DefaultFontName();
    const std::string found = engine::files().fullPath(font);
    if (found.starts_with(engine::files().writableFolder()) && !engine::Font::open(font, anySize)) {
        WriteableFileSystem::delFile(found);
        // Without this the second lookup could still name the file just deleted. It may now find a
        // packaged font of the same name, or nothing.
        engine::files().purgeLookup();
    }
    return engine::files().fullPath(font);
}

void InitLayer::downloadFont(const std::string& font)
{
    const std::string path = engine::files().writableFolder() + font;
    const std::string url = build_.value("FONT_URL").value_or("") + font;
    engine::files().makeFolder(path.substr(0, path.rfind('/') + 1));
    makePatchBar();
    ui::show(patchView(), {});
    // A batch of one with version 0, which the font's handler doesn't use. For the font
    // "fonts/a.ttf" the name shown on failure is "a.ttf", and the folder "fonts/" has been made
    // above.
    batch_.begin(DOWNLOAD_FONT, {{0, url, url.substr(url.rfind('/') + 1), path}});
    downloadCurrent();
}

void InitLayer::fontArrived()
{
    engine::files().purgeLookup();
    layouts().GoInitScene(false);
}

// --- Language and region

void InitLayer::_selectLanguage()
{
    makeLanguagePopup();
    choices_ = languages_;
    ui::hide(popupRoot(), {ui::kPopupClose}); // there is no going on without a language
}

void InitLayer::_selectResionServer()
{
    choices_ = regions::offered();
    if (choices_.empty())
        return;
    pushPopup(kRegionPopup);
    regions::fillRows(ui::find(popupRoot(), {kList}));
}

// Returns false only if neither popup is on top; otherwise each button counts as handled, even one
// that does nothing. Row buttons merely move the mark, and the choice takes effect with the
// confirm button.
bool InitLayer::pressChoice(int button)
{
    constexpr int confirm = 22007021;
    constexpr int lastRow = 22007019;
    const bool isLanguage = isTopPopup(kLanguagePopup);
    if (!isLanguage && !isTopPopup(kRegionPopup))
        return false;
    Node* list = ui::find(popupRoot(), {kList});
    if (button >= ui::kPopupOk && button <= lastRow)
        ui::toggleChoice(list, button - ui::kPopupOk);
    if (button != confirm)
        return true;

    // The cast turns a negative row into a huge number, so the one check below catches both no
    // valid choice and a row beyond the list.
    const auto chosen = static_cast<std::size_t>(ui::chosenRow(list));
    if (chosen >= choices_.size())
        ui::toast(
            popupRoot(), {kToast}, ui::words(isLanguage ? "ui.select.language.please" : "ui.select.server.please"));
    else if (isLanguage)
        chooseLanguage(choices_[chosen]);
    else
        chooseRegion(choices_[chosen]);
    return true;
}

void InitLayer::chooseLanguage(const std::string& locale)
{
    popPopup(false);
    useLanguage(locale);
    layouts().GoInitScene(false);
}

void InitLayer::chooseRegion(const std::string& region)
{
    regions::choose(region);
    popPopup(false);
    once("schedule_delayNextLogo", 0.01f, [this](float) { schedule_delayNextLogo(); });
}
