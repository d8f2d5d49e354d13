#include "net/Dispatcher.h"

std::span<const ReplyRow> coreReplies()
{
    return {};
}
