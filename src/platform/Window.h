#pragma once

#include "platform/DrawList.h"
#include "platform/InputEvent.h"

#include <memory>
#include <vector>

class Desktop;

// The game's window. The content area is shown whole and centred, with black bands where the shapes differ.
class Window {
public:
    struct Options {
        // In pixels; empty for a size that suits the display.
        Size size{};
        bool isFullScreen = false;
        // Draws without a display.
        bool isOffscreen = false;
        std::string iconFile{};
    };

    // Null, and a line in the log, if there is no way to draw.
    static std::unique_ptr<Window> open(const Options& options);
    virtual ~Window() = default;

    virtual Size pixelSize() const = 0;
    virtual void setContentSize(Size size) = 0;
    virtual std::unique_ptr<Desktop> makeDesktop() = 0;

    // What has happened, after waiting at most `timeout` ms for the first event.
    virtual std::vector<InputEvent> takeEvents(int timeout) = 0;

    // Draws only if the list differs from the last one, or the window needs it. Says whether it drew.
    virtual bool show(const DrawList& list) = 0;
    // Draws, and gives the pixels in place of showing them.
    virtual Bitmap capture(const DrawList& list) = 0;

    // For measuring: the same textures as bare copies; waiting for the graphics card; its memory in use.
    virtual void showPlainly(const DrawList& list) = 0;
    virtual void finishDrawing() = 0;
    virtual double textureMegabytes() const = 0;
};
