#pragma once

#include "base/Json.h"

// Where the game reports what players do. No service stands behind it: nothing is stored or sent.
namespace Analytics {

inline void init(std::string_view /*key*/) {}
inline void logEvent(std::string_view /*name*/, const Json& /*parameters*/ = {}) {}

// Nothing in the game calls these.
inline void startTimerForSendLogEventsWithDelay(int /*delay*/) {}
inline void pauseLogEventsTimer() {}
inline void resumerLogEventsTimer() {}
inline void cancelLogEventsTimer() {}
inline void sendLogEvents() {}

} // namespace Analytics
