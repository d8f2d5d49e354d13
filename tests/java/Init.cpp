// The least that the Java side needs to find behind it: a view, and a hub that passes events on.
#include "app/java/JavaSide.h"
#include "engine/app/Application.h"
#include "platform/BridgeHub.h"
#include "platform/GameAnalyticsBridge.h"
#include "platform/JavaEvent.h"
#include "platform/SocialBridges.h"

namespace {

class PassingHub : public BridgeHub {
    int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2) override
    {
        return ::sendJavaEvent(event, text1, number1, number2, text2);
    }
};

}

extern "C" JNIEXPORT void JNICALL Java_game_Renderer_nativeInit(JNIEnv* env, jclass)
{
    static auto* app = new engine::Application;
    static PassingHub hub;
    app->createView("test", {320, 180}, false);
    install(&hub);
    bindJavaSide(env);
}

extern "C" JNIEXPORT void JNICALL Java_game_JavaSideTest_tellUserName(JNIEnv*, jclass)
{
    const std::string name = FaceBookBridge::sharedFB().getUserName();
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceEvent(name.c_str(), nullptr, 7, 9);
}
