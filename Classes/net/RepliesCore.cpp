/*
 * Joins the five reply families into one table, built on the first call and kept for the whole
 * run.
 */
#include "net/RepliesCore.h"

std::span<const ReplyRow> coreReplies()
{
    static const std::vector<ReplyRow> rows = [] {
        std::vector<ReplyRow> all;
        for (const auto& family : {signInReplies(), mapReplies(), growthReplies(), shopReplies(), accountReplies()})
            all.insert(all.end(), family.begin(), family.end());
        return all;
    }();
    return rows;
}
