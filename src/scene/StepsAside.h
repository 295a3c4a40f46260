#pragma once

// An overlay that also derives from this is not closed when another is shown. It is interrupted, and so comes back.
struct StepsAside {};
