// The outcome of a battle, routed to the request of its kind; main-status checks; tracking. A base of GameContext.
#pragma once

class RequestsBattle {
};
