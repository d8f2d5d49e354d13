// Reports levels, purchases, the flow of currencies and log lines to the platform's analytics.
#pragma once

// Gives the game one method for each thing it reports and narrows them down to a few private or
// general ones. The log methods pick a kind for log(), and the methods for spent crystals pick a
// code for spent(). The object holds no data, so calls need no particular order.
class GameAnalyticsBridge {
public:
    // The instance is created on the first call and shared from then on.
    static GameAnalyticsBridge& shareds_psharedGameAnalytics();

    // The second argument is ignored.
    void setUserId(const char* id, bool);
    void traceLevelUp();
    void traceFriendCount(int count);
    // Also reports the crystals as gained, so a caller that adds
    // traceMoneyAcquisition_E_POINT_TYPE_CRYSTAL() would count them twice.
    void tracePurchase(const char* productCode, float price, int crystals);
    // The level comes from the caller here, unlike in the crystal methods, which ask the hub. The
    // amount loses its fraction, is held within the int range and becomes 0 when it is not a
    // number: 2.9 is sent as 2.
    void traceMoneyAcquisition(const char* code, const char* flag, double amount, int level);
    void traceMoneyConsumption(const char* code, const char* flag, double amount, int level);
    // The value is cut to a whole number just as amounts are, so a fraction such as 0.5 arrives as
    // 0.
    void traceEvent(const char* name, const char* text, double value, int number);
    void showCampaign(const char* name);
    void hideCampaign(const char* name);

    // Kinds 0 to 4 carry a second text.
    void logFatal(int code, const char* text, const char* text2) { log(0, code, text, text2); }
    void logError(int code, const char* text, const char* text2) { log(1, code, text, text2); }
    void logWarn(int code, const char* text, const char* text2) { log(2, code, text, text2); }
    void logInfo(int code, const char* text, const char* text2) { log(3, code, text, text2); }
    void logDebug(int code, const char* text, const char* text2) { log(4, code, text, text2); }
    // Kinds 5 to 9 repeat the same levels without a second text, so a warning is kind 2 with one
    // and kind 7 without.
    void logFatal(int code, const char* text) { log(5, code, text, ""); }
    void logError(int code, const char* text) { log(6, code, text, ""); }
    void logWarn(int code, const char* text) { log(7, code, text, ""); }
    void logInfo(int code, const char* text) { log(8, code, text, ""); }
    void logDebug(int code, const char* text) { log(9, code, text, ""); }

    // Does nothing; the arguments are dropped.
    void ToastLogNDKinitialize(const char*, const char*, const char*) { }

    // Crystals bought for money.
    void traceMoneyAcquisition_E_POINT_TYPE_CRYSTAL(double crystals);

    // Crystals spent, and what they were spent on.
    // clang-format off
    void traceMoneyAcquisition_E_POINT_TYPE_GAMEMONEY(double crystals, double amount) { spent("CODE_BUY_GAMEMONEY", crystals, amount); }
    // With 50 crystals and an amount of 100, this reports 50 spent under "CODE_USE_CRYSTAL" and
    // 100 gained under "CODE_BUY_STAMINA".
    void traceMoneyAcquisition_E_POINT_TYPE_STAMINA(double crystals, double amount) { spent("CODE_BUY_STAMINA", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_MYSTERIOUSFOREST_STAMINA(double crystals, double amount) { spent("CODE_BUY_MYSTERIOUSFOREST_STAMINA", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_SKILLPOINT(double crystals, double amount) { spent("CODE_BUY_SKILLPOINT", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_PVP1_STAMINA(double crystals, double amount) { spent("CODE_BUY_PVP1_STAMINA", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_PVP1_COOLTIME_INIT(double crystals, double amount) { spent("CODE_PVP1_COOLTIME_INIT", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_SERECTSHOP_OPEN(double crystals, double amount) { spent("CODE_SERECTSHOP_OPEN", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_MAPPASS_TICKET(double crystals, double amount) { spent("CODE_BUY_MAPPASS_TICKET", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_HEROMAP_INIT(double crystals, double amount) { spent("CODE_HEROMAP_INIT", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_EQUIPITEM_REINFORCEMENT(double crystals, double amount) { spent("CODE_EQUIPITEM_REINFORCEMENT", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_CHANGE_NICKNAME(double crystals, double amount) { spent("CODE_CHANGE_NICKNAME", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_GUILD_CREATE(double crystals, double amount) { spent("CODE_GUILD_CREATE", crystals, amount); }
    // The code differs from the method's name here; the code is what the Java side receives.
    void traceMoneyAcquisition_E_POINT_TYPE_CHURCH_BLESS(double crystals, double amount) { spent("CODE_CHURCH_BLESS_STAMINA", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_1_GACHA_RUN(double crystals, double amount) { spent("CODE_1_GACHA_RUN", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_10_GACHA_RUN(double crystals, double amount) { spent("CODE_10_GACHA_RUN", crystals, amount); }
    void traceMoneyAcquisition_E_POINT_TYPE_VIP_GACHA_RUN(double crystals, double amount) { spent("CODE_VIP_GACHA_RUN", crystals, amount); }
    // clang-format on

private:
    // The kind must be from 0 to 9, as it is added to the first log event.
    void log(int kind, int code, const char* text, const char* text2);
    void spent(const char* code, double crystals, double amount);
};
