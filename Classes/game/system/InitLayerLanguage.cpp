/*
 * Walks the player through what must be settled before the next logo: a language, then a font,
 * then a region. initMenu handles only the first of these that is missing. Choosing a language and
 * receiving a font both ask for the init scene anew, so that the checks run again on the new
 * state, while choosing a region goes straight on to the logo. The two popups share choices_,
 * where a row's index in the list is the index of its value, and pressChoice tells them apart by
 * which one is on top.
 */
#include "game/system/InitLayer.h"

#include "GameContext.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/text/Font.h"
#include "game/system/Regions.h"
#include "manager/EffectManager.h"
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
    // Asked before the layout is created, so a downloaded font that can't be opened is already
    // deleted by then.
    const std::string font = usableFont();
    LayoutManager::getLayoutManager()->createLayer(view, "InitUITest.xml");
    ui::hide(this, {BG});
    _initStringManager();
    // The language comes first because the font's name follows from it: chooseLanguage sets the
    // locale and then the name of the font.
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
        // The lookup may still know the deleted file. Without the purge the next line could return
        // its path, and initMenu would take the font as present.
        engine::files().purgeLookup();
    }
    return engine::files().fullPath(font);
}

void InitLayer::downloadFont(const std::string& font)
{
    const std::string path = engine::files().writableFolder() + font;
    const std::string url = build_.value("FONT_URL").value_or("") + font;
    // The font's name may hold folders: with "/data/" and "fonts/a.ttf" this makes "/data/fonts/",
    // and the batch below gets "a.ttf" as the bare name.
    engine::files().makeFolder(path.substr(0, path.rfind('/') + 1));
    makePatchBar();
    ui::show(patchView(), {});
    batch_.begin(DOWNLOAD_FONT, {{0, url, url.substr(url.rfind('/') + 1), path}});
    downloadCurrent();
}

void InitLayer::fontArrived()
{
    engine::files().purgeLookup();
    LayoutManager::getLayoutManager()->GoInitScene(false);
}

// --- Language and region

void InitLayer::_selectLanguage()
{
    if (!build_.has("LOCALE_ARRAY") || !build_.has("LOCALENAME_ARRAY"))
        return;
    choices_ = build_.list("LOCALE_ARRAY");
    pushPopup(kLanguagePopup);
    ui::hide(popupRoot(), {ui::kPopupClose}); // there is no going on without a language
    Node* list = ui::find(popupRoot(), {kList});
    // Stops at the end of the choices or of the rows, whichever comes first. Row i must stand for
    // choices_[i], since pressChoice goes from row to value by that index.
    for (int i = 0; i < static_cast<int>(choices_.size()); ++i) {
        Node* row = ui::choiceRow(list, i);
        if (!row)
            break;
        const std::string& locale = choices_[static_cast<std::size_t>(i)];
        row->setVisible(true);
        ui::setPicture(row, {8002}, text::format("Kelda/image/mask/txt_%s.png", locale));
        ui::show(row, {8000}, locale == hub().getLocaleString());
    }
}

void InitLayer::_selectResionServer()
{
    choices_ = regions::offered();
    if (choices_.empty())
        return;
    pushPopup(kRegionPopup);
    regions::fillRows(ui::find(popupRoot(), {kList}));
}

// False only if neither popup is on top, which leaves the button to others. The row buttons run
// from kPopupOk, which is row 0, up to lastRow.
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

    // A negative row turns into a huge number in this cast, so the one comparison below catches
    // both no choice and a row past the end.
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

// The locale refers into choices_, so that list must not be refilled before its last use here.
void InitLayer::chooseLanguage(const std::string& locale)
{
    popPopup(false);
    engine::settings().setText("Locale", locale);
    hub().setLocaleString(locale);
    hub().setLocale_DefaultFontName();
    EffectManager::getEffectManager()->init(
        "Kelda/image/effect/", text::format("Kelda/%s/image/effect/", locale), "s/");
    LayoutManager::getLayoutManager()->GoInitScene(false);
}

void InitLayer::chooseRegion(const std::string& region)
{
    regions::choose(region);
    popPopup(false);
    // Scheduled instead of called, so the logo starts after this press has been dealt with.
    once("schedule_delayNextLogo", 0.01f, [this](float) { schedule_delayNextLogo(); });
}
