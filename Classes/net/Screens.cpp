/*
 * Hands out the installed implementation of each interface or, without one, a silent default.
 */
#include "net/Screens.h"

namespace {

// One pointer for each type. It isn't owned, so its object must outlive its use.
template <class T>
T*& installed()
{
    static T* current = nullptr;
    return current;
}

template <class T>
T& currentOrSilent()
{
    static T silent;
    return installed<T>() ? *installed<T>() : silent;
}

}

Screens& screens() { return currentOrSilent<Screens>(); }
Guidance& guidance() { return currentOrSilent<Guidance>(); }
Battles& battles() { return currentOrSilent<Battles>(); }
void install(Screens* s) { installed<Screens>() = s; }
void install(Guidance* g) { installed<Guidance>() = g; }
void install(Battles* b) { installed<Battles>() = b; }
