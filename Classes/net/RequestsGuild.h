// Guild, guild raid and guild war. A base of GameContext.
#pragma once

class RequestsGuild {
};
