/*
 * Brings resources onto the device in stages: a worker thread copies the packaged files, then
 * archives, patches, banner pictures or a font are downloaded. All downloads share batch_ and one
 * path: downloadCurrent asks for the current file, response_DownLoadData takes the answer, and
 * downloadFinished calls the handler that the kind's row in kDownloads names. The handlers of
 * archives, patches and banners move batch_ on until no file is left. Copying and unpacking report
 * through setCurState, and a timer acts on that state.
 */
#include "game/system/start/InitLayer.h"

#include "GameContext.h"
#include "engine/app/Application.h"
#include "engine/render/DrawingNodes.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "platform/WriteableFileSystem.h"
#include "ui/NodeTools.h"

#include <filesystem>

namespace {

constexpr const char* kCopyTimer = "schedule_ThreadActionTimer";
constexpr const char* kUnpackTimer = "schedule_UncompressThreadActionTimer";
constexpr const char* kBarName = "PatchBar";

bool isOnDisk(const std::string& path)
{
    std::error_code none;
    return std::filesystem::exists(path, none);
}

}

// --- Tables that a patch has brought and that were damaged later

// With the next start the packaged files are copied again, and all patches follow.
void InitLayer::renewTables()
{
    const std::string tables = engine::files().fullPath("data.zip");
    if (!tables.empty() && !tables.starts_with(engine::files().writableFolder()))
        return; // packaged ones can't be bettered
    engine::files().remove(tables);
    // _initCopyResourceData reads this back as the number 1, and a number below kBaseVersion makes
    // it copy the packaged files again.
    engine::settings().setText("LastApkResourseCopyVersion", "1");
    if (!engine::files().exists("data.zip")) // nor in a patch
        engine::settings().setBool("IsNeedFirstZipFileDownload", true);
}

// --- Packaged resources, copied once for each installation

void InitLayer::_initCopyResourceData()
{
    setCurState(UPDATE_IDLE);
    const std::string list = engine::files().fullPath("filelist.txt");
    // Keeps the last slash, so that names can be appended directly: "a/b/filelist.txt" gives
    // "a/b/". Without a slash rfind gives npos, npos + 1 wraps to 0 and the folder is empty.
    resourceFolder_ = list.substr(0, list.rfind('/') + 1);
    const std::string copied = engine::settings().getText("LastApkResourseCopyVersion", "1");
    copyNeeded_ = std::strtoll(copied.c_str(), nullptr, 10) < kBaseVersion;
    if (copyNeeded_ && !_setCopyList())
        return showUnpackFailure();

    const std::string writable = engine::files().writableFolder();
    WriteableFileSystem::initializePath(
        resourceFolder_, writable, writable + "Resources_" + hub().getRegionString() + ".zip", copyNeeded_);
    WriteableFileSystem::m_bForceCopy = copyNeeded_; // over those of an earlier version
    every(kCopyTimer, 0, [this](float) { schedule_ThreadActionTimer(); });
    // Must be set before the worker starts. A short copy could otherwise reach UPDATE_FINISHED
    // first, have it overwritten here and leave the timer polling for ever.
    setCurState(UPDATE_STARTED);
    worker_ = std::jthread([this](const std::stop_token& stop) { callUpdateThread(stop); });
}

bool InitLayer::_setCopyList()
{
    copyList_ = listEntries(engine::files().readText(resourceFolder_ + "filelist.txt"));
    return !copyList_.empty();
}

// Runs in worker_ and reads copyList_ and copyNeeded_ without a lock, so the main thread must
// leave both alone until it has joined. The final state is set last, because the timer takes it as
// the sign to join. The first file that can't be copied ends the loop with UPDATE_FAILED; a stop
// request ends it with no final state.
void InitLayer::callUpdateThread(const std::stop_token& stop)
{
    if (copyNeeded_)
        setCurState(UPDATE_WORKING);
    for (const std::string& entry : copyList_) {
        if (stop.stop_requested())
            return;
        if (!WriteableFileSystem::copyfile(WriteableFileSystem::m_strResourcePath.c_str(),
                WriteableFileSystem::m_strWritablePath.c_str(), entry.c_str()))
            return setCurState(UPDATE_FAILED);
    }
    setCurState(UPDATE_FINISHED);
}

void InitLayer::schedule_ThreadActionTimer()
{
    const E_UPDATESTATE state = getCurState();
    if (state != UPDATE_FINISHED && state != UPDATE_FAILED)
        return;
    cancel(kCopyTimer);
    worker_.join();
    if (state == UPDATE_FAILED)
        return showUnpackFailure();
    setCurState(UPDATE_IDLE);
    // Comes before _InitPatchVersion, so that files are looked up afresh now that the copies are
    // in place.
    engine::files().purgeLookup();
    _InitPatchVersion();
    if (copyNeeded_)
        WriteableFileSystem::finalizeStep(); // last: who is killed before copies again and misses no patch
    hub().Network_ConnectTry();
    awaitFrontServer();
}

// --- Downloads of all kinds

struct InitLayer::DownloadRow {
    E_DOWNLOAD_KIND kind;
    const char* status;
    const char* pause; // until the file is used: the full bar is to be seen
    const char* errorPopup;
    void (InitLayer::*arrived)();
};

// The rows are found as kDownloads[kind - 1], so they must follow the values of E_DOWNLOAD_KIND
// without a gap, from 1 on. A new kind needs its row at the matching place.
const InitLayer::DownloadRow InitLayer::kDownloads[] = {
    {DOWNLOAD_FONT, "ui.patch.download", "schedule_FontFile_downloadComplete", "downloadErr_FontFile.xml",
        &InitLayer::fontArrived},
    {DOWNLOAD_PATCH, "ui.patch.patchFile.download", "schedule_PatchFile_downloadComplete", "downloadErr_patchFile.xml",
        &InitLayer::res_patchFile},
    {DOWNLOAD_ZIP, "ui.patch.download", "schedule_ZipFile_downloadComplete", "downloadErr_zipFile.xml",
        &InitLayer::res_zipFile},
    {DOWNLOAD_BANNER, "ui.patch.bannerFile.download", "schedule_BannerFile_downloadComplete",
        "downloadErr_bannerFile.xml", &InitLayer::res_bannerFile},
};

void InitLayer::downloadCurrent()
{
    if (!batch_.isRunning())
        return;
    const ST_PATCH_INFO& file = batch_.current();
    _updatePatchProgressBar(0);
    showStatus(kDownloads[batch_.kind() - 1].status);
    // A request that can't even be sent goes the way of a failed one. ASYNCHTTP_ERROR counts as
    // refused there, so a banner is passed over and the next one asked for within this same call.
    if (!hub().Request_GetType(requestId(), file.url.c_str(), nullptr, file.path.c_str()))
        downloadFailed(LQuindle::ASYNCHTTP_ERROR);
}

// Results of downloads that an earlier start-up has left behind still arrive.
std::uint16_t InitLayer::requestId() const
{
    // The kind takes the low three bits and must stay below 8: pass 5 with kind 3 gives 5 * 8 + 3
    // = 43. The cast keeps 16 bits, so pass 8192 has the same numbers as pass 0.
    return static_cast<std::uint16_t>(pass_ << 3 | batch_.kind());
}

void InitLayer::response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj* result)
{
    if (!result || !batch_.isRunning() || result->id != requestId())
        return;
    if (result->status == LQuindle::ASYNCHTTP_PROGRESS)
        _updatePatchProgressBar(result->progress);
    else if (result->status == LQuindle::ASYNCHTTP_DONE)
        downloadFinished();
    else
        downloadFailed(result->status);
}

void InitLayer::downloadFinished()
{
    const DownloadRow& row = kDownloads[batch_.kind() - 1];
    _updatePatchProgressBar(100);
    if (row.kind == DOWNLOAD_ZIP)
        showStatus("ui.patch.uncompress");
    // The row lies in a static table and outlives the pause. batch_ is read only after the pause
    // and must still stand at the same file. A download reported as done whose file is missing
    // counts as failed.
    once(row.pause, 0.2f, [this, &row](float) {
        if (isOnDisk(batch_.current().path))
            (this->*row.arrived)();
        else
            downloadFailed(LQuindle::ASYNCHTTP_ERROR);
    });
}

void InitLayer::downloadFailed(int status)
{
    const DownloadRow& row = kDownloads[batch_.kind() - 1];
    const bool isRefused = status == LQuindle::ASYNCHTTP_ERROR || status == LQuindle::ASYNCHTTP_NOT_FOUND;
    // A refused banner is skipped without being counted. Other failures are counted: the first
    // finds 0, so 0 > 0 is false and the popup offers another try; the next finds 1 and the banner
    // is skipped.
    if (row.kind == DOWNLOAD_BANNER && (isRefused || bannerFailures_++ > 0))
        return res_bannerFile(); // nobody is kept out by a picture of a banner
    const std::string text = _getNetWorkErrMessage(status) + batch_.current().name;
    if (!pushMessage("PopupOkCancel.xml", row.errorPopup, text, {ui::kPopupSecond}))
        return;
    offerOtherLanguage();
    onPopup(ui::kPopupSecond, [this, kind = row.kind] {
        if (kind == DOWNLOAD_FONT)
            layouts().GoInitScene(false);
        else
            downloadCurrent();
    });
}

std::string InitLayer::_getNetWorkErrMessage(int status)
{
    switch (status) {
    case LQuindle::ASYNCHTTP_NETWORK_ERROR:
        return ui::words("ui.fileDownload.NetworkErr");
    case LQuindle::ASYNCHTTP_NOT_FOUND:
        return ui::words("ui.fileDownload.NotFoundErr");
    case LQuindle::ASYNCHTTP_WRITE_ERROR:
        return ui::words("ui.fileExtract.Fail");
    default:
        return ui::words("ui.fileDownload.UnkownErr");
    }
}

void InitLayer::showUnpackFailure()
{
    if (!pushMessage(
            "PopupOkCancel.xml", "extractFail_popup.xml", ui::words("ui.fileExtract.Fail"), {ui::kPopupSecond}))
        return;
    offerOtherLanguage();
    onPopup(ui::kPopupSecond, [] { engine::Application::instance()->quit(); });
}

// Who has chosen a language that can't be loaded may go back to another.
void InitLayer::offerOtherLanguage()
{
    // An archive of a language is known by the slash that _setZipFileDownloadList_Locale puts into
    // its entry, as in "ko/a.zip". After a failed unpacking batch_ has not moved on, so the bad
    // archive is still the current one here.
    const bool isOfLanguage = batch_.isRunning()
        && (batch_.kind() == DOWNLOAD_FONT
            || (batch_.kind() == DOWNLOAD_ZIP && batch_.current().name.find('/') != std::string::npos));
    Node* cancel = ui::find(popupRoot(), {ui::kPopupClose});
    if (!isOfLanguage || !cancel || !build_.has("LOCALE_ARRAY") || !build_.has("LOCALENAME_ARRAY"))
        return;
    cancel->setVisible(true);
    if (const Node* right = ui::find(popupRoot(), {ui::kPopupOk})) // the single button stands in the middle
        ui::find(popupRoot(), {ui::kPopupSecond})->setPosition(right->position());
    onPopup(ui::kPopupClose, [this] { _selectLanguage(); });
}

// --- The first full set of resources

bool InitLayer::_setZipFileDownloadList()
{
    zipList_ = listEntries(engine::files().readText(resourceFolder_ + "zipfilelist.txt"));
    return !zipList_.empty() && _setZipFileDownloadList_Locale();
}

bool InitLayer::_setZipFileDownloadList_Locale()
{
    const auto names = listEntries(engine::files().readText(resourceFolder_ + "zipfilelist_locale.txt"));
    for (const std::string& name : names)
        zipList_.push_back(hub().getLocaleString() + "/" + name);
    return !names.empty();
}

void InitLayer::startZipFiles()
{
    std::vector<ST_PATCH_INFO> files;
    for (const std::string& entry : zipList_)
        files.push_back(fullSetPart(baseUrl_, entry));
    batch_.begin(DOWNLOAD_ZIP, std::move(files));
    _downloadZipFile();
}

void InitLayer::_downloadZipFile()
{
    constexpr int lastStep = 39; // the next ones tell of other things
    if (!batch_.isRunning())
        return _completeZipFileDownload();
    // A started() of 10 reports step 13; from 36 on the step stays at 39, since
    // _completeZipFileDownload reports 40.
    track(std::min(batch_.started() + 3, lastStep));
    downloadCurrent();
}

// The unpacking runs in the calling thread and is over before this method returns. The timer set
// here then finds the final state at its first call and goes on to the next archive.
void InitLayer::res_zipFile()
{
    every(kUnpackTimer, 0, [this](float) { schedule_UncompressThreadActionTimer(); });
    setCurState(UPDATE_STARTED);
    callUpdateUncompressThread();
}

void InitLayer::callUpdateUncompressThread()
{
    setCurState(UPDATE_WORKING);
    const std::string archive = batch_.current().path;
    if (WriteableFileSystem::uncompress(archive, engine::files().writableFolder()) != 0)
        return setCurState(UPDATE_FAILED);
    engine::files().remove(archive);
    setCurState(UPDATE_FINISHED);
}

void InitLayer::schedule_UncompressThreadActionTimer()
{
    cancel(kUnpackTimer);
    if (getCurState() != UPDATE_FINISHED)
        return showUnpackFailure();
    setCurState(UPDATE_IDLE);
    batch_.next();
    _downloadZipFile();
}

void InitLayer::_completeZipFileDownload()
{
    track(40);
    // Cleared only when no archive is left, so a start-up that breaks off earlier leaves the mark
    // as it was.
    engine::settings().setBool("IsNeedFirstZipFileDownload", false);
    engine::settings().setBool(hub().getLocaleString() + ".IsNeedFirstZipFileDownload_ObbCancel", false);
    if (!patchesPending_)
        return _completePatch();
    showStatus("ui.patch.patchFile.check");
    hub().FrontPlayer_PACKET_REQ_PATCHVERSIONLIST();
    awaitFrontServer();
}

// --- Patches

void InitLayer::_downloadPatchFile()
{
    downloadCurrent();
}

void InitLayer::res_patchFile()
{
    const ST_PATCH_INFO done = batch_.current();
    if (WriteableFileSystem::uncompress(done.path, engine::files().writableFolder()) != 0)
        return showUnpackFailure();
    engine::files().remove(done.path);
    // Stored patch by patch, and only after the unpacking has succeeded. If a later patch fails,
    // the versions of those before it are already kept.
    _savePatchVersion(done.version);
    batch_.next();
    if (batch_.isRunning())
        _downloadPatchFile();
    else
        _completePatch();
}

// --- Pictures of banners

void InitLayer::_downloadBannerFile()
{
    if (batch_.isRunning())
        return downloadCurrent();
    engine::files().purgeLookup();
    ui::setText(patchView(), {9000}, "");
    ui::setText(patchView(), {9001}, "");
    track(45);
    PopupBannerList();
}

void InitLayer::res_bannerFile()
{
    batch_.next();
    _downloadBannerFile();
}

// --- Progress

void InitLayer::makePatchBar()
{
    const Node* place = ui::find(patchView(), {8002});
    Node* frame = ui::find(patchView(), {8001});
    if (!place || !frame || frame->childNamed(kBarName))
        return;
    const auto bar = engine::ProgressBar::create("Kelda/image/patch_bar.png");
    bar->setAnchor(0.5f, 0.5f);
    bar->setPosition(place->position());
    bar->setPercent(100);
    frame->add(bar, 0, kBarName);
}

void InitLayer::_updatePatchProgressBar(int percent)
{
    if (batch_.kind() == DOWNLOAD_BANNER)
        return _updatePatchBannerProgressBar();
    // A single file shows "40%", the second of five shows "40% (2/5)".
    const std::string words = batch_.total() < 2
        ? text::format("%d%%", percent)
        : text::format("%d%% (%d/%d)", percent, batch_.started(), batch_.total());
    showProgress(static_cast<float>(percent), words);
}

// There are many small ones: the bar shows how far all of them are.
void InitLayer::_updatePatchBannerProgressBar()
{
    // Counts files, not bytes: a started() of 3 with a total() of 4 gives 75. The total must not
    // be 0; the callers see to that by checking isRunning() first.
    const float share = 100 * static_cast<float>(batch_.started()) / static_cast<float>(batch_.total());
    showProgress(share, text::format("%d%%", static_cast<int>(share)));
}

void InitLayer::showProgress(float percent, const std::string& words)
{
    Node* frame = ui::find(patchView(), {8001});
    if (auto* bar = frame ? dynamic_cast<engine::ProgressBar*>(frame->childNamed(kBarName)) : nullptr)
        bar->setPercent(percent);
    ui::setText(patchView(), {9000}, words);
}
