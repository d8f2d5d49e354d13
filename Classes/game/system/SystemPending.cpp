// Parts of the town that are still being written. Who writes one takes its lines out of here; the file goes with the
// last of them.
#include "game/system/SystemLayer.h"

// SystemBanner.cpp
void SystemLayer::cb_reqBanner() { }
void SystemLayer::onBannerList() { }
void SystemLayer::_updateIconBanner() { }
void SystemLayer::updateIconNBarBannerPosition() { }
bool SystemLayer::_menucallback_bannerList(Node*)
{
    return false;
}
void SystemLayer::showSubstantialSetInfoPopup() { }
bool SystemLayer::pressBanner(int)
{
    return false;
}

// SystemShopEvent.cpp
void SystemLayer::_handleSpecialShopButtonOpen() { }
bool SystemLayer::pressSecretShop(int)
{
    return false;
}
bool SystemLayer::_menucallback_buyCrystal(Node*)
{
    return false;
}
bool SystemLayer::_menucallback_buyOpenShop(Node*)
{
    return false;
}
void SystemLayer::onEventList() { }
bool SystemLayer::pressSpecialEvent(Node*)
{
    return false;
}
void SystemLayer::showFAQPopup() { }
bool SystemLayer::pressFAQ(Node*)
{
    return false;
}
void SystemLayer::showOpenContentsLvPopup() { }
bool SystemLayer::pressOpenContents(Node*)
{
    return false;
}
