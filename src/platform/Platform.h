#pragma once

#include "base/BuildSettings.h"
#include "base/Global.h"
#include "base/Random.h"
#include "base/Seconds.h"
#include "platform/Device.h"
#include "platform/Folders.h"
#include "platform/Speaker.h"
#include "platform/Transport.h"

#include <functional>
#include <memory>
#include <string>

// What the game asks of the desktop around its window. This base class keeps it all to itself.
class Desktop {
public:
    virtual ~Desktop() = default;

    virtual std::string clipboard() { return clipboard_; }
    virtual void setClipboard(const std::string& text) { clipboard_ = text; }
    // Whether typed text is wanted: this brings up the on-screen keyboard or the input method.
    virtual void setTyping(bool) {}
    virtual void setKeepAwake(bool) {}
    // Says whether something took the address.
    virtual bool openURL(const std::string&) { return false; }

private:
    std::string clipboard_;
};

// Everything outside the game. `main` fills it with the real things, a test with its own.
struct Platform {
    BuildSettings settings{};
    Device device{};
    Folders folders{};
    std::unique_ptr<Transport> transport{};
    std::unique_ptr<Speaker> speaker = std::make_unique<Speaker>();
    std::unique_ptr<Desktop> desktop = std::make_unique<Desktop>();
    std::function<Seconds()> wallClock{};
    Random random{1};
    // Set to leave the game at the end of the frame.
    bool wantsExit = false;
};

inline Platform& platform = globalPlace<Platform>.object;
inline Random& dice = globalPlace<Platform>.object.random;
