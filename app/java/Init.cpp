#include "GameApplication.h"
#include "app/java/JavaSide.h"
#include "engine/base/Log.h"
#include "game/system/SceneFactory.h"
#include "platform/JavaEvent.h"

// The first call of the app: from here on the hub exists and both sides hear each other.
extern "C" JNIEXPORT void JNICALL Java_game_Renderer_nativeInit(JNIEnv* env, jclass)
{
    engine::log(engine::LogLevel::Debug, "ZYR", "native core loaded");
    static auto* const application = new GameApplication;
    static_cast<void>(application);
    installScreens();
    GameApplication::bindXXOSFuncPtr(sendJavaEvent);
    bindJavaSide(env);
}
