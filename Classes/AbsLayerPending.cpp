// Popups of the screen base that are still being written. Who writes one takes its lines out of here; the file goes
// with the last of them.
#include "AbsLayer.h"

// AbsLayerMenu.cpp
void AbsLayer::updateTopMenuData(const Packet*) { }
void AbsLayer::showNetworkErrorPopup(bool) { }
bool AbsLayer::topMenuCallback(Node*) { return false; }
bool AbsLayer::righttopMenuCallback(Node*) { return false; }
bool AbsLayer::popupMenuCallback(Node*) { return false; }
void AbsLayer::showKickOutPopup(std::uint8_t) { }

// AbsLayerStore.cpp
engine::RefPtr<engine::TableCell> AbsLayer::tableCellAtIndex(engine::TableView*, int) { return nullptr; }
void AbsLayer::onPurchaseReported(const Packet&) { }
void AbsLayer::onProductList(const Packet&) { }

// AbsLayerQnA.cpp
void AbsLayer::editBoxEditingDidBegin(engine::EditBox*) { }
void AbsLayer::editBoxReturn(engine::EditBox*) { }
void AbsLayer::makeQnAListPopup() { }

// AbsLayerSettings.cpp
void AbsLayer::onCouponAnswered(const Packet&) { }

// AbsLayerCharge.cpp
void AbsLayer::onGoldBought(const Packet&) { }
void AbsLayer::makeGoChargeCrystalPopup() { }
void AbsLayer::makeGoChargeGamemoneyPopup() { }
void AbsLayer::makeGoChargeWingPopup() { }
