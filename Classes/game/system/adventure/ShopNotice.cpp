/*
 * Tells the player in one popup that one or both of the secret shops have news, and offers the way
 * there. Two flags in the shared context decide everything: whether to speak, which pictures and
 * words to use, and which shop the button opens.
 */
#include "game/system/adventure/ShopNotice.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "data/ShopRecords.h"
#include "engine/action/Actions.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "ui/NodeTools.h"

void showShopNotice(AbsLayer& screen)
{
    constexpr int visit = 22007011;
    GameContext& hub = AbsLayer::hub();
    const bool hasWagon = hub.getIsNeedNotiSecret1Shop();
    const bool hasBoat = hub.getIsNeedNotiSecret2Shop();
    if (!hasWagon && !hasBoat)
        return;
    // Cleared before the popup opens, so the next call stays silent.
    hub.setIsNeedNotiSecret1Shop(false);
    hub.setIsNeedNotiSecret2Shop(false);

    screen.pushPopup("PopupShopOpenNoti.xml");
    using engine::Node;
    Node* root = screen.popupRoot();
    for (const int picture : {8000, 8001, 8002, 8003}) {
        Node* node = ui::find(root, {picture});
        ui::show(node, {}, picture <= 8001 ? hasWagon : hasBoat);
        if (node && hasWagon != hasBoat) // it stands alone in the middle
            node->setPosition(root->width() / 2, node->position().y);
    }
    ui::setText(root, {ui::kText},
        ui::words(hasWagon && hasBoat ? "ui.shop.open.noti.all"
                : hasWagon            ? "ui.shop.open.noti.0"
                                      : "ui.shop.open.noti.1"));
    if (hasWagon != hasBoat)
        keeperVoice().playSystemMessage(hasWagon ? "store_carrage_is_opend" : "store_airplane_opened");
    if (Node* button = ui::find(root, {visit}))
        button->run(engine::forever(engine::sequence({engine::scaleTo(0.6f, 1.15f), engine::scaleTo(0.6f, 1)})));

    // With news of both shops the button leads to SHOP_SECRETE_2.
    screen.onPopup(visit, [shop = hasBoat ? SHOP_SECRETE_2 : SHOP_SECRETE_1] {
        // Asked at the press, not at opening: above the map two scenes are closed, elsewhere one.
        const bool isAboveMap = layouts().topSceneTag() == SCENE_MAP_INFO;
        layouts().CloseScene(!isAboveMap, isAboveMap ? 2 : 1);
        layouts().openScene(SCENE_STORE, false, false, std::to_string(shop).c_str());
    });
}
