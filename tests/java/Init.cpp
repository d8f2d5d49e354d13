// What the test asks of the native side beyond the library itself.
#include "engine/app/Application.h"
#include "platform/GameAnalyticsBridge.h"
#include "platform/SocialBridges.h"

#include <jni.h>

extern "C" JNIEXPORT void JNICALL Java_game_JavaSideTest_openView(JNIEnv*, jclass)
{
    engine::Application::instance()->createView("test", {320, 180}, false);
}

extern "C" JNIEXPORT void JNICALL Java_game_JavaSideTest_tellUserName(JNIEnv*, jclass)
{
    const std::string name = FaceBookBridge::sharedFB().getUserName();
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceEvent(name.c_str(), nullptr, 7, 9);
}
