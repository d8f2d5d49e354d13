// Maps, trials tower, forest and PVP. A base of GameContext.
#pragma once

class RequestsMap {
};
