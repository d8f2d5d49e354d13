#include "AbsLayer.h"
#include "AbsScene.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "ui/NodeTools.h"

#include <ctime>

using engine::Point;

// --- Chat overlay

void LayoutManager::setNotificationLayer()
{
    Node* above = engine::director().notificationNode();
    if (ChatOverlay* chat = chatOverlay())
        return chat->refreshButtonUI();
    if (above && screenServices().makeChatOverlay)
        if (const auto chat = screenServices().makeChatOverlay())
            above->add(chat, 0, ChatOverlay::kName);
}

void LayoutManager::showChat()
{
    if (ChatOverlay* chat = topSceneTag() == SCENE_START ? nullptr : chatOverlay())
        chat->showChat();
}

void LayoutManager::hideChat()
{
    if (ChatOverlay* chat = chatOverlay())
        chat->hideChat();
}

void LayoutManager::nextChatMode()
{
    if (ChatOverlay* chat = chatOverlay())
        chat->nextChatMode();
}

bool LayoutManager::isChatModeFull()
{
    ChatOverlay* chat = chatOverlay();
    return chat && chat->isChatModeFull();
}

// --- The notice bar of the chat overlay: maintenance, and what the operators have to say

namespace {

constexpr int kScrolling = 1; // action of the label while a notice passes

void showBar(engine::Node* bar)
{
    bar->stopAll();
    bar->setVisible(true);
    bar->setCascadeOpacity(true);
    bar->setOpacity(0);
}

void runScroll(engine::Label* label, engine::RefPtr<engine::Action> scroll)
{
    label->stopAll();
    scroll->setTag(kScrolling);
    label->run(scroll);
}

// Nothing when the maintenance takes longer than announced.
std::string timeUntil(int end)
{
    const long seconds = end - CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT();
    return seconds > 0 ? ui::words("ui.notice.ment.07", seconds / 3600, seconds % 3600 / 60) : "";
}

std::string startOfMaintenance(long seconds)
{
    if (seconds < 0)
        return ui::words("ui.notice.ment.05");
    return seconds < 3600 ? ui::words("ui.notice.ment.02", seconds / 60)
                          : ui::words("ui.notice.ment.01", seconds / 3600);
}

std::string spanOfMaintenance(std::time_t start, std::time_t end)
{
    std::tm from{};
    std::tm to{};
    localtime_r(&start, &from);
    localtime_r(&end, &to);
    if (from.tm_mday == to.tm_mday)
        return ui::words("ui.notice.ment.03", from.tm_mon + 1, from.tm_mday, from.tm_hour, from.tm_min, to.tm_hour,
            to.tm_min, to.tm_hour - from.tm_hour);
    return ui::words("ui.notice.ment.04", from.tm_mon + 1, from.tm_mday, from.tm_hour, from.tm_min, to.tm_mon + 1,
        to.tm_mday, to.tm_hour, to.tm_min, end / 3600 - start / 3600);
}

}

LayoutManager::Node* LayoutManager::noticeBar() const
{
    return ui::find(chatLayer(), {AbsLayer::VIEW, 10000, 10000});
}

engine::Label* LayoutManager::noticeLabel() const
{
    return ui::find<engine::Label>(noticeBar(), {ui::kText});
}

void LayoutManager::displayMaintanenceNotice(int startTime, int endTime)
{
    const long untilStart = startTime - CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT();
    const std::string span = untilStart < 0 ? timeUntil(endTime) : spanOfMaintenance(startTime, endTime);
    const std::string rest = untilStart != 0 ? ui::words("ui.notice.ment.10") : "";
    showMaintenance(startOfMaintenance(untilStart) + " " + span + " " + rest);
}

void LayoutManager::displayEmergencyMaintanenceNotice(int endTime)
{
    showMaintenance(ui::words("ui.notice.ment.06") + " " + timeUntil(endTime));
}

// Passes twice; operator notices that it interrupts go on afterwards.
void LayoutManager::showMaintenance(const std::string& text)
{
    constexpr float pass = 22;
    Node* bar = noticeBar();
    engine::Label* label = noticeLabel();
    if (!label)
        return;
    showBar(bar);
    bar->run(engine::sequence({engine::fadeIn(0.2f), engine::wait(45), engine::fadeOut(0.2f), engine::hide(),
        engine::call([] { getLayoutManager()->resumeNotices(); })}));

    label->setText(text);
    const float visible = engine::director().visibleSize().width;
    const Point start{visible + label->width() / 2, label->y()};
    const Point end{-visible / 2 - label->width() / 2, label->y()};
    label->setPosition(start);
    runScroll(label, engine::sequence({engine::moveTo(pass, end), engine::place(start), engine::moveTo(pass, end)}));
}

void LayoutManager::quitAndHideNotice()
{
    engine::Label* label = noticeLabel();
    if (!label)
        return;
    label->stopAll();
    noticeBar()->stopAll();
    noticeBar()->setVisible(false);
}

void LayoutManager::pushRealTimeNoti(const ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE* record)
{
    if (!record)
        return;
    if (record->isUrgent)
        notices_.clear();
    notices_.push_back(*record);
    const engine::Label* label = noticeLabel();
    if (record->isUrgent || !label || !label->actionTagged(kScrolling))
        resumeNotices();
}

void LayoutManager::resumeNotices()
{
    startsNotices_ = true;
    cb_displayRealTimeNoti();
}

void LayoutManager::cb_displayRealTimeNoti()
{
    constexpr float speed = 200;
    Node* bar = noticeBar();
    engine::Label* label = noticeLabel();
    if (!label || notices_.empty())
        return;
    while (!notices_.empty() && notices_.front().repeatCount == 0)
        notices_.pop_front();
    if (notices_.empty()) {
        bar->run(engine::sequence({engine::fadeOut(0.2f), engine::hide()}));
        return;
    }
    auto& notice = notices_.front();
    --notice.repeatCount;
    if (std::exchange(startsNotices_, false)) {
        showBar(bar);
        bar->run(engine::fadeIn(0.2f));
    }

    const std::string text(notice.text, strnlen(notice.text, sizeof notice.text));
    const float width = engine::Label::create(text, label->font(), label->fontSize())->width();
    const float way = 1280 + width;
    label->setText(text);
    label->setPosition(way / 2, label->y());
    runScroll(label, engine::sequence({engine::moveTo(way / speed, {-way / 2, label->y()}), engine::call([] {
                                           getLayoutManager()->cb_displayRealTimeNoti();
                                       })}));
}

// --- Toasts

void LayoutManager::showMessageBox(Node* box, const char* text, float delay, float hold)
{
    if (!box)
        return;
    if (text)
        ui::setText(box, {ui::kText}, text);
    box->stopAll();
    box->setScale(0);
    box->setVisible(true);
    box->run(engine::sequence(
        {engine::wait(delay), engine::scaleTo(0.1f, 1), engine::wait(hold), engine::scaleTo(0.05f, 0)}));
}

void LayoutManager::showToast(const std::string& text)
{
    constexpr const char* name = "toast";
    Node* scene = engine::director().nextScene();
    if (!scene || text.empty())
        return;
    if (Node* earlier = scene->childNamed(name))
        scene->remove(earlier);

    const engine::Size visible = engine::director().visibleSize();
    const auto label = engine::Label::create(text, ui::defaultFont(), 26, {}, engine::HAlign::Center);
    const engine::Size room{label->width() + 80, label->height() + 40};
    const auto box = ui::container(room);
    box->setPosition(visible.width / 2, visible.height / 2);
    box->add(engine::ColorLayer::create({0, 0, 0, 200}, room));
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(room.width / 2, room.height / 2);
    box->add(label, 1, ui::kText);
    scene->add(box, 1000, name);
    showMessageBox(box, nullptr);
}

// --- Red dots

void LayoutManager::set_RES_MAINSTATUS_CHANGE_CHECK(const MainStatus& record)
{
    if (record.kind >= 1 && record.kind <= mainStatus_.size())
        mainStatus_[record.kind - 1u] = record;
}

void LayoutManager::set_RES_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind, std::int32_t value)
{
    set_RES_MAINSTATUS_CHANGE_CHECK(MainStatus{kind, value});
}

LayoutManager::MainStatus LayoutManager::get_RES_MAINSTATUS_CHANGE_CHECK(E_MAINSTATUS_CHANGE_CHECK_TYPE kind) const
{
    return kind >= 1 && kind <= mainStatus_.size() ? mainStatus_[kind - 1u] : MainStatus{};
}

bool LayoutManager::checkVisibleSideMenu() const
{
    for (const auto& scene : stack_) {
        const AbsLayer* layer = scene ? scene->getAbsLayer() : nullptr;
        if (layer && layer->popupCount() > 0)
            return false;
        const int tag = scene ? scene->getSceneTag() : 0;
        const bool isTop = scene == stack_.back();
        if (isTop ? tag == SCENE_FORGE : tag == SCENE_MISSION || tag == SCENE_DAILY_QUEST)
            return false;
    }
    return true;
}
