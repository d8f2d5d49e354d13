// The first screen after the logos: asks for language and region, brings the game's data up to date, shows the banners
// of the day and goes on to the title. It starts over whenever one of these changes.
// Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "GameUserData.h"
#include "game/system/start/InitDownload.h"
#include "net/Banners.h"

#include <atomic>
#include <thread>

class InitLayer : public AbsLayer {
public:
    // Of the work that copies and unpacks; the copying thread sets it as well.
    enum E_UPDATESTATE { UPDATE_IDLE, UPDATE_STARTED, UPDATE_WORKING, UPDATE_FINISHED, UPDATE_FAILED };

    InitLayer();
    virtual E_UPDATESTATE getCurState() const { return state_; }
    virtual void setCurState(E_UPDATESTATE state) { state_ = state; }

    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override; // InitLayerLanguage.cpp
    bool menuCallback(Node* sender) override;
    bool onBackKey_released() override;
    void updateDataOnTop(const Packet* packet) override;
    void response_DownLoadData(const LQuindle::ST_Response_AsyncHttpObj* result) override; // InitLayerDownload.cpp

private:
    struct ReplyRow;
    struct DownloadRow;
    static const ReplyRow kReplies[];
    static const DownloadRow kDownloads[];

    // --- InitLayer.cpp: the road from the logos to the title, and what the front server says on it

    void schedule_delayNextLogo();
    void schedule_delayShowPatchView();
    void _InitPatchVersion();
    void awaitFrontServer();
    void versionChecked(const Packet& packet);
    void redirected(const Packet& packet);
    void patchesBegin(const Packet& packet);
    void patchesListed(const Packet& packet);
    void patchesEnd(const Packet& packet);
    void bannersBegin(const Packet& packet);
    void bannerListed(const Packet& packet);
    void bannersEnd(const Packet& packet);
    void askToUpdate();
    void askToDownload();
    void _completePatch();
    bool loadGameData();
    void loadGuidance();
    void _initStringManager();
    void loadWordFilters();
    void PopupBannerList();
    void ShowNextBannerPopUp();
    void cb_showNextBanner();
    bool pressBanner(const Node& button);
    void schedule_delayRunScene();
    void _update_TipUI();
    void _update_GirlUI();
    void showNextLine(int& number, const char* key, int textTag);
    Node* patchView() const;
    void showStatus(const std::string& key);
    void track(int step);

    // --- InitLayerLanguage.cpp: font, language, region

    std::string usableFont();
    void downloadFont(const std::string& font);
    void _selectLanguage();
    void _selectResionServer();
    bool pressChoice(int button);
    void chooseLanguage(const std::string& locale);
    void chooseRegion(const std::string& region);

    // --- InitLayerDownload.cpp: copying, downloading, unpacking

    static void renewTables();
    void _initCopyResourceData();
    bool _setCopyList();
    void callUpdateThread(const std::stop_token& stop);
    void schedule_ThreadActionTimer();
    bool _setZipFileDownloadList();
    bool _setZipFileDownloadList_Locale();
    void startZipFiles();
    void _downloadZipFile();
    void res_zipFile();
    void callUpdateUncompressThread();
    void schedule_UncompressThreadActionTimer();
    void _completeZipFileDownload();
    void _downloadPatchFile();
    void res_patchFile();
    void _savePatchVersion(std::int64_t version);
    void _downloadBannerFile();
    void res_bannerFile();
    void fontArrived();
    std::uint16_t requestId() const;
    void downloadCurrent();
    void downloadFinished();
    void downloadFailed(int status);
    void showUnpackFailure();
    void offerOtherLanguage();
    void makePatchBar();
    void _updatePatchProgressBar(int percent);
    void _updatePatchBannerProgressBar();
    void showProgress(float bar, const std::string& words);
    static std::string _getNetWorkErrMessage(int status);

    const GameUserData build_;
    const unsigned pass_; // how often the game has started over
    std::vector<std::string> choices_; // codes of the open selection popup

    bool copyNeeded_ = false;
    std::string resourceFolder_;
    std::vector<std::string> copyList_;
    std::atomic<E_UPDATESTATE> state_ = UPDATE_IDLE;

    std::int64_t patchVersion_ = 0;
    bool patchesPending_ = false;
    std::string baseUrl_;
    std::vector<std::string> zipList_;
    std::vector<ST_PATCH_INFO> listed_; // by the front server, until the list ends
    DownloadBatch batch_;
    int bannerFailures_ = 0;

    bool isReady_ = false; // only banners stand before the title
    std::vector<ST_Banner> startBanners_;
    std::size_t bannerIndex_ = 0;
    int tip_ = 0;
    int girlLine_ = 0;

    std::jthread worker_; // last: it uses all the others
};

using InitScene = ScreenScene<InitLayer, SCENE_INIT>;
