#include "app/java/JavaSide.h"

#include "engine/base/Utf8.h"
#include "platform/JavaEvent.h"

#include <optional>
#include <string>

namespace {

JavaVM* machine = nullptr;
jclass activity = nullptr;
jmethodID activityEvent = nullptr;

// JNI's own UTF-8 knows no characters of four bytes, such as emoji; UTF-16 holds them all.
jstring toJava(JNIEnv* env, const char* text)
{
    const std::u16string wide = engine::utf8::toUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(wide.data()), static_cast<jsize>(wide.size()));
}

std::optional<std::string> fromJava(JNIEnv* env, jstring text)
{
    if (!text)
        return std::nullopt;
    std::u16string wide(static_cast<std::size_t>(env->GetStringLength(text)), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(wide.size()), reinterpret_cast<jchar*>(wide.data()));
    return engine::utf8::fromUtf16(wide);
}

const char* orNull(const std::optional<std::string>& text)
{
    return text ? text->c_str() : nullptr;
}

JNIEnv* currentEnvironment()
{
    void* env = nullptr;
    if (machine->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK)
        return static_cast<JNIEnv*>(env);
#ifdef __ANDROID__
    JNIEnv* attached = nullptr;
    return machine->AttachCurrentThread(&attached, nullptr) == JNI_OK ? attached : nullptr;
#else
    return machine->AttachCurrentThread(&env, nullptr) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
#endif
}

void callActivity(const char* text1, const char* text2, int event, int number1, int number2)
{
    JNIEnv* env = currentEnvironment();
    if (!env)
        return;
    const jstring java1 = toJava(env, text1);
    const jstring java2 = toJava(env, text2);
    if (java1 && java2)
        env->CallStaticVoidMethod(activity, activityEvent, java1, java2, event, number1, number2);
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        env->ExceptionClear();
    }
    env->DeleteLocalRef(java1);
    env->DeleteLocalRef(java2);
}

}

void bindJavaSide(JNIEnv* env)
{
    const jclass found = env->FindClass("game/Activity");
    if (found)
        activityEvent = env->GetStaticMethodID(found, "sendJavaEvent", "(Ljava/lang/String;Ljava/lang/String;III)V");
    if (!activityEvent || env->GetJavaVM(&machine) != JNI_OK) {
        env->ExceptionClear();
        return;
    }
    activity = static_cast<jclass>(env->NewGlobalRef(found));
    env->DeleteLocalRef(found);
    setJavaSide(callActivity);
}

extern "C" JNIEXPORT void JNICALL Java_game_Renderer_nativeSendEvent(
    JNIEnv* env, jclass, jint event, jstring text1, jstring text2, jstring text3, jint value)
{
    const auto first = fromJava(env, text1);
    const auto second = fromJava(env, text2);
    const auto third = fromJava(env, text3);
    receiveJavaEvent(event, orNull(first), orNull(second), orNull(third), value);
}
