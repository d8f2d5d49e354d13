#include "net/Dispatcher.h"

std::span<const ReplyRow> guildReplies()
{
    return {};
}
