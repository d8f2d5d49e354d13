// Local notifications, and what the Java side told about the device: push token, identifiers, memory, permissions.
#pragma once

#include <string>

class PushNotificationBridge {
public:
    static PushNotificationBridge& sharedPNS();

    void registerGCMToken();
    void registerAdvertisingID();
    void OpenOfficialCommunity();

    // Shown after a delay and then again after each repeat, in seconds; a repeat of 0: once.
    void add(int id, int delay, int repeat, const char* ticker, const char* title, const char* message);
    void remove(int id);

    void setToken(const std::string& token) { token_ = token; }
    const std::string& getToken() const { return token_; }
    void setContactInformation(const std::string& contact) { contact_ = contact; }
    const std::string& getContactInformation() const { return contact_; }
    void setReferrer(const std::string& referrer) { referrer_ = referrer; }
    const std::string& getReferrer() const { return referrer_; }
    void setAdvertisingID(const std::string& id) { advertisingId_ = id; }
    const std::string& getAdvertisingID() const { return advertisingId_; }
    void setFirstMemAvail(int memory) { firstMemory_ = memory; }
    int getFirstMemAvail() const { return firstMemory_; }
    void setGooglePermissions(bool granted) { permissions_ = granted; }
    bool getGooglePermissions() const { return permissions_; }

private:
    std::string token_;
    std::string contact_;
    std::string referrer_;
    std::string advertisingId_;
    int firstMemory_ = 0;
    bool permissions_ = false;
};
