// What shop rows and banners say about something that can be bought for money.
#pragma once

#include "data/StoreRecords.h"

#include <string>

struct PurchaseOffer {
    std::string price; // empty: not for sale
    int vipPoints = 0;
    std::string limit; // how many more the player may buy
    std::string stock; // how many are left for everybody
    int endTime = 0; // to count down to; 0: none, or too far away
};

PurchaseOffer offerOf(const ST_CashItemPackageInfo& package);
// Of a banner with this package byte: the first limited package, or else the timed product of that group.
PurchaseOffer offerOfBanner(int packageByte);

const ST_CashItemPackageInfo* findPackage(int packageByte); // null: there is none
const ST_CashItemInfo* findDuration(int group);
bool isOnSale(const ST_CashItemPackageInfo& package); // for this player
int purchasesLeft(const ST_CashItemPackageInfo& package); // 0 or less: none, also without a limit
std::string vipPointsText(int points); // and the VIP level that they lead to
