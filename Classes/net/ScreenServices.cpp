/*
 * Holds the one record of hooks, made on first use.
 */
#include "net/ScreenServices.h"

ScreenServices& screenServices()
{
    static ScreenServices services;
    return services;
}
