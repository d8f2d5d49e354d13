// Questions to the support: writing one, the list with its answers, and leaving the game for good.
#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/widget/Widgets.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/BaseTextTableView.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr const char* kForm = "RequestQnAPopup.xml";
constexpr const char* kList = "QnAListPopup.xml";
constexpr const char* kDetail = "QnADetailPopup.xml";
constexpr const char* kWithdrawal = "QnAWithDrawalPopup.xml";
constexpr int kQuestionText = 500000;
constexpr int kAnswerText = 510000;

// The server puts the text between apostrophes. What is too long for it is never cut between two that belong together.
std::string withDoubledApostrophes(const std::string& text)
{
    // One byte of the field is left for the closing zero.
    constexpr std::size_t longest = sizeof(ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD::question) - 1;
    std::string out;
    // Doubling comes before cutting, because the doubled text is what has to fit into the field.
    for (const char c : text)
        out += c == '\'' ? "''" : std::string(1, c);
    out = text::cut(out, longest);
    // After doubling, each run of apostrophes is even, so an odd run at the end means that the cut
    // split a pair: "a'''" loses one and becomes "a''". If the text is nothing but apostrophes, or
    // empty, npos + 1 wraps to 0 and the whole length is counted.
    const std::size_t apostrophesAtEnd = out.size() - (out.find_last_not_of('\'') + 1);
    if (apostrophesAtEnd % 2 != 0)
        out.pop_back();
    return out;
}

void showLongText(Node* root, int tag, const std::string& text)
{
    if (auto* view = ui::find<BaseTextTableView>(root, {20000, tag})) {
        view->setVisible(true);
        view->setString(text);
    }
}

}

// --- The form

void AbsLayer::makeRequestQnAPopup()
{
    if (isTopPopup(kForm))
        return;
    pushPopup(kForm);
    Node* root = popupRoot();
    auto* box = ui::find<engine::EditBox>(root, {6000});
    // Remembered so that editBoxReturn can tell this box from the other boxes with the same
    // delegate. A form without a box clears the old one.
    questionBox_ = box;
    if (box)
        box->setDelegate(&editBox_);
    // The question grows line by line in this member, so text left from an earlier form has to go.
    questionText_.clear();
    const std::string region = hub().getRegionString();
    ui::showOnly(root, {}, region == "eu" ? 40000 : region == "jp" ? 50000 : 30000, {30000, 40000, 50000});
}

void AbsLayer::editBoxEditingDidBegin(engine::EditBox* box)
{
    if (!isTopPopup(kForm) || !box)
        return;
    // Cancels the delayed clearing that editBoxReturn starts after an unreadable line; it would
    // otherwise wipe out what is being typed now.
    box->stopAll();
    callback_Hide(box);
}

void AbsLayer::callback_Hide(Node* editBox)
{
    ui::setText(editBox, {}, "");
    ui::setText(editBox, {ui::kText}, "");
}

// Serves all boxes with this delegate. For any box but the question's, the text goes to
// lastEditText_, which the coupon uses. The question box collects: a readable line is appended to
// questionText_, the box is emptied for the next one, and the whole text is shown above.
void AbsLayer::editBoxReturn(engine::EditBox* box)
{
    if (!box)
        return;
    const std::string typed = box->text();
    if (box != questionBox_.get()) {
        lastEditText_ = typed;
        return ui::setText(box, {ui::kText}, typed);
    }
    const bool isReadable = LayoutManager::checkEnableFontChar(ui::find<engine::Label>(box, {ui::kText}), typed);
    callback_Hide(box);
    if (isReadable) {
        questionText_ += typed;
        showLongText(popupRoot(), kQuestionText, questionText_);
    } else if (isTopPopup(kForm)) {
        // questionText_ stays as it was, and takeLastLine recognises the refusal by that. The
        // message stands in the box for 1.4 seconds; the action runs on the box itself, so that
        // new typing can stop it.
        ui::setText(box, {ui::kText}, ui::words("ui.profile.MessageText.NickName.Error.BadWord"));
        box->run(
            engine::sequence({engine::wait(1.4f), engine::callWithNode([this](Node* node) { callback_Hide(node); })}));
    }
}

// --- The list

void AbsLayer::makeQnAListPopup()
{
    if (isTopPopup(kList))
        return;
    pushPopup(kList);
    auto* table = ui::find<engine::TableView>(popupRoot(), {20000, 550000});
    if (!table)
        return;
    table->setVisible(true);
    table->setFillOrder(engine::FillOrder::TopDown);
    table->setSource(&tableView_);
    table->setDelegate(&tableView_);
    // Comes last, since the rows are supplied by the source set above.
    table->reload();
}

void AbsLayer::fillQuestionRow(Node& row, int index)
{
    // The cast turns a negative index into a huge one, so this single test covers both ends.
    if (static_cast<std::size_t>(index) >= questions_.size())
        return;
    // The row number is a position in the container's order. showQuestion counts in the same way,
    // so a pressed row opens the question it displays.
    const auto& question = std::next(questions_.begin(), index)->second;
    ui::setText(&row, {9000}, CLocalTimer::converttime_t2String_M(question.askedAt));
    ui::setLine(&row, {9001}, question.question);
    ui::show(&row, {9002}, question.isAnswered != 0);
    ui::show(&row, {9003}, question.isAnswered == 0);
}

void AbsLayer::makeQnADetailPopup()
{
    if (!isTopPopup(kDetail))
        pushPopup(kDetail);
}

void AbsLayer::showQuestion(int index)
{
    if (index < 0 || static_cast<std::size_t>(index) >= questions_.size())
        return;
    const auto question = std::next(questions_.begin(), index)->second;
    makeQnADetailPopup();
    showLongText(popupRoot(), kQuestionText, question.question);
    auto* answer = ui::find<BaseTextTableView>(popupRoot(), {20000, kAnswerText});
    // Without an answer its view is left untouched, and only the question is filled in.
    if (!answer || question.isAnswered == 0)
        return;
    answer->setTextColor({0, 255, 255});
    showLongText(popupRoot(), kAnswerText, question.answer);
}

// This only asks. The request itself goes out from questionMenuCallback, on the second button.
void AbsLayer::makeQnAWithDrawalPopup()
{
    pushMessage(kWithdrawal, kWithdrawal, ui::words("ui.qna.withdrawal.warning"));
}

// --- Buttons

// Whoever presses the button at once has not confirmed the line. False: it can't be read, and the form says so.
bool AbsLayer::takeLastLine()
{
    engine::EditBox* box = questionBox_.get();
    if (!box || box->text().empty())
        return true;
    // editBoxReturn reports nothing, so its success is read from the length: an accepted line
    // makes the text longer, a refused one leaves it as it was.
    const std::size_t before = questionText_.size();
    AbsLayer::editBoxReturn(box);
    return questionText_.size() > before;
}

// The same two tags mean something different in each popup, so the popup on top decides. In the
// form they send the question or ask for the list, in the list they open a row or the warning
// about withdrawal. False leaves the press to others.
bool AbsLayer::questionMenuCallback(Node* sender)
{
    const int button = sender->tag();
    if (button != ui::kPopupOk && button != ui::kPopupSecond)
        return false;
    const bool isFirst = button == ui::kPopupOk;
    if (isTopPopup(kForm)) {
        // The form stays open with its message, and nothing is sent. The press still counts as
        // handled.
        if (isFirst && !takeLastLine())
            return true;
        if (isFirst)
            hub().ZYRPlayer_PACKET_REQ_QA_REGISTER(withDoubledApostrophes(questionText_).c_str());
        else
            hub().ZYRPlayer_PACKET_REQ_QA_LIST();
    } else if (isTopPopup("MyInfoPopup.xml")) {
        if (isFirst)
            hub().ZYRPlayer_PACKET_REQ_QA_LIST();
        else
            makeRequestQnAPopup();
    } else if (isTopPopup(kList)) {
        if (isFirst)
            showQuestion(ui::rowOf(sender));
        else
            makeQnAWithDrawalPopup();
    } else {
        // Popups not named above end up here, where the second button requests the withdrawal.
        // Another popup routed through this method needs its own branch before this one.
        if (isFirst)
            return false;
        hub().ZYRPlayer_PACKET_REQ_WITHDRAWAL();
    }
    return true;
}
