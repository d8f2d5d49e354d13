#include "net/Dispatcher.h"

std::span<const ReplyRow> modeReplies()
{
    return {};
}
