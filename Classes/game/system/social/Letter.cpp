/*
 * Opens the letter popup, sends what was written and words the result. The popup's own button
 * calls send, which reads the text from the paper at that moment.
 */
#include "game/system/social/Letter.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kPaper = 6000;

}

namespace letter {

void write(AbsLayer& layer, const ST_PlayerBasic& receiver)
{
    if (layer.isTopPopup(kToOne))
        return;
    layer.pushPopup(kToOne);
    address(layer.popupRoot(), receiver.nickName);
    // The number is copied, since the receiver's record may be gone by the time the button is
    // pressed.
    layer.inPopup(ui::kPopupOk,
        [&layer, number = std::int64_t{receiver.uniqueNumber}](auto*) { send(layer.popupRoot(), number); });
}

void address(engine::Node* popupRoot, const std::string& name)
{
    ui::setText(popupRoot, {ui::kText}, ui::words("ui.mail.box.to", name));
}

// The answer closes the popup; until then the same letter doesn't leave twice.
void send(engine::Node* popupRoot, std::int64_t receiver)
{
    constexpr float patience = 5;
    const std::string text = ui::textAt(popupRoot, {kPaper});
    if (!popupRoot || receiver < 1 || text.empty())
        return;
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_MAILBOX_MESSAGE_SEND(receiver, text.c_str());
    ui::enable(popupRoot, {ui::kPopupOk}, false);
    // Without an answer the button works again after five seconds, so a lost request doesn't block
    // the letter.
    popupRoot->once("send_again", patience, [popupRoot](float) { ui::enable(popupRoot, {ui::kPopupOk}, true); });
}

std::string answer(bool isSent)
{
    return ui::localized(isSent ? "ui.mail.message.sent" : "ui.mail.message.sent.err");
}

}
