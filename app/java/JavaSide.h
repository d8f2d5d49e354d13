// The native end of the app's Java classes.
#pragma once

#include <jni.h>

// Lets native events reach game.Activity. To be called by the init entry, where the app's classes can be found.
void bindJavaSide(JNIEnv* env);
