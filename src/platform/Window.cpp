/*
 * Opens the game's window through SDL and stands between it and the game. `takeEvents` empties
 * SDL's queue and translates what the game should know, while full screen and lost frames are
 * dealt with here. Drawing goes to the `Renderer`, and `toPixels` places the content for it.
 * Touches go through the inverse of the same matrix, so they land where things were drawn.
 */
#include "platform/Window.h"

#include "base/Log.h"
#include "platform/Platform.h"
#include "platform/Renderer.h"

#include <SDL.h>
#include <SDL_image.h>

namespace {

// In points. It is also the content size until `setContentSize` is called, and half of it is the
// smallest window.
constexpr Size usualShape{568, 320};

class SystemDesktop final : public Desktop {
public:
    std::string clipboard() override
    {
        // SDL hands over a copy that must be released with `SDL_free`.
        const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }
    void setClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
    void setTyping(bool isTyping) override { isTyping ? SDL_StartTextInput() : SDL_StopTextInput(); }
    void setKeepAwake(bool keepsAwake) override { keepsAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
    bool openURL(const std::string& url) override { return SDL_OpenURL(url.c_str()) == 0; }
};

// Two pixels a point, the size that the art is drawn for, unless the display is much larger or too small.
Size sizeForDisplay()
{
    SDL_Rect display{};
    if (SDL_GetDisplayUsableBounds(0, &display) != 0 || SDL_RectEmpty(&display))
        return usualShape * 2;
    // How often the usual shape fits. A usable area of 1920 by 1040 gives 3.25, so the window is
    // 1136 by 640; 3840 by 2160 gives 6.75 and so 1704 by 960; 1024 by 768 gives 1.8, which is cut
    // to 1.5.
    const double room = std::min(display.w / usualShape.width, display.h / usualShape.height);
    return usualShape * (room >= 4 ? 3 : room >= 2.1 ? 2 : std::min(room, 1.5));
}

std::string keyName(const SDL_Keysym& key)
{
    // Two keys share a name with another, so that the game needn't know both.
    switch (key.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return "back";
    case SDLK_KP_ENTER: return "return";
    default:
        // On a Persian keyboard Ctrl+C is where it is on an English one.
        const bool isForeignLetter = key.sym > 127 && !(key.sym & SDLK_SCANCODE_MASK);
        return lowerCase(isForeignLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym));
    }
}

// The right Alt key isn't one of these: on many keyboards it only chooses another sign.
bool isShortcut(const SDL_Event& event)
{
    // The type comes first, for only a key event has `key` filled in.
    return event.type == SDL_KEYDOWN && event.key.keysym.mod & (KMOD_CTRL | KMOD_LALT | KMOD_GUI);
}

class SystemWindow final : public Window {
public:
    SystemWindow(SDL_Window* window, SDL_Renderer* renderer)
        : window_(window), sdlRenderer_(renderer), renderer_(std::in_place, renderer)
    {}

    ~SystemWindow() override
    {
        // The order matters: the renderer's textures belong to the SDL renderer and must go before
        // it, and that goes before its window.
        renderer_.reset();
        SDL_DestroyRenderer(sdlRenderer_);
        SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    Size pixelSize() const override
    {
        int width = 0;
        int height = 0;
        // On a dense display this is more than the window's own size, which SDL counts in other
        // units.
        SDL_GetRendererOutputSize(sdlRenderer_, &width, &height);
        return {width, height};
    }

    void setContentSize(Size size) override { contentSize_ = size; }
    std::unique_ptr<Desktop> makeDesktop() override { return std::make_unique<SystemDesktop>(); }

    // `SDL_PollEvent(nullptr)` tells whether an event is waiting and leaves it in the queue, so
    // the sleep comes only when there is nothing to hand over.
    std::vector<InputEvent> takeEvents(int timeout) override
    {
        // Without a display SDL's own waiting wakes every millisecond.
        if (timeout > 0 && !SDL_PollEvent(nullptr))
            SDL_Delay(timeout);
        std::vector<InputEvent> events;
        SDL_Event last{};
        // `last = event` runs after `continue` as well, so `last` is the event directly before,
        // and text is dropped only right behind the shortcut's key press.
        for (SDL_Event event; SDL_PollEvent(&event); last = event) {
            // A key without a Latin letter comes with its text even while it is a shortcut. What an input method types
            // comes by itself.
            if (event.type == SDL_TEXTINPUT && isShortcut(last))
                continue;
            if (auto translated = translate(event))
                events.push_back(std::move(*translated));
        }
        return events;
    }

    bool show(const DrawList& list) override
    {
        // Nothing is presented without drawing, for SDL doesn't promise what the back buffer holds
        // after the last present.
        if (!renderer_->draw(list, toPixels()))
            return false;
        SDL_RenderPresent(sdlRenderer_);
        return true;
    }

    Bitmap capture(const DrawList& list) override
    {
        // A list equal to the last one isn't drawn. Forgetting the frame forces it, so that the
        // pixels read below are those of this list.
        if (!renderer_->draw(list, toPixels())) {
            renderer_->forgetFrame();
            renderer_->draw(list, toPixels());
        }
        Bitmap bitmap{int(pixelSize().width), int(pixelSize().height)};
        // Widened before multiplying, so that the product isn't worked out in `int`.
        bitmap.pixels.resize(size_t(bitmap.width) * bitmap.height);
        SDL_RenderReadPixels(sdlRenderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), bitmap.width * 4);
        return bitmap;
    }

    void showPlainly(const DrawList& list) override
    {
        renderer_->copyPlainly(list, toPixels());
        SDL_RenderPresent(sdlRenderer_);
    }

    void finishDrawing() override
    {
        // Reading a pixel back makes SDL send its batched commands and wait until the card has
        // carried them out.
        const SDL_Rect corner{0, 0, 1, 1};
        std::uint32_t pixel = 0;
        SDL_RenderReadPixels(sdlRenderer_, &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, sizeof pixel);
    }

    double textureMegabytes() const override { return renderer_->textureMegabytes(); }

private:
    Matrix toPixels() const
    {
        // The tighter side sets the scale. 568 by 320 in 1280 by 720 gives min(2.254, 2.25) =
        // 2.25, so 1278 by 720 are covered and the content starts at x = 1. `floor` keeps that
        // start on a whole pixel.
        const Size pixels = pixelSize();
        const double scale = std::min(pixels.width / contentSize_.width, pixels.height / contentSize_.height);
        const Size shown = contentSize_ * scale;
        return Matrix::placing(
            {std::floor((pixels.width - shown.width) / 2), std::floor((pixels.height - shown.height) / 2)}, 0, scale,
            scale);
    }

    Point toContent(int x, int y) const
    {
        // The mouse is reported in window units. If the window is 800 wide and has 1600 pixels,
        // the density is 2 and x = 100 is pixel 200.
        int width = 1;
        SDL_GetWindowSize(window_, &width, nullptr);
        const double density = pixelSize().width / width;
        return toPixels().inverse() * (Point{x, y} * density);
    }

    std::optional<InputEvent> translate(const SDL_Event& event)
    {
        switch (event.type) {
        case SDL_QUIT: return SystemEvent{SystemEvent::Type::applicationExit};
        case SDL_APP_WILLENTERBACKGROUND: return SystemEvent{SystemEvent::Type::applicationSuspend};
        case SDL_APP_DIDENTERFOREGROUND: return SystemEvent{SystemEvent::Type::applicationResume};
        case SDL_WINDOWEVENT: return translate(event.window);
        case SDL_KEYDOWN:
        case SDL_KEYUP: return translate(event.key);
        case SDL_TEXTINPUT: return TypedText{event.text.text};
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT)
                return {};
            return Touch{event.button.state == SDL_PRESSED ? TouchPhase::Began : TouchPhase::Ended,
                         toContent(event.button.x, event.button.y)};
        case SDL_MOUSEMOTION:
            // Kept even while no button is down, because a wheel event takes its place from here.
            pointer_ = toContent(event.motion.x, event.motion.y);
            if (!(event.motion.state & SDL_BUTTON_LMASK))
                return {};
            return Touch{TouchPhase::Moved, pointer_};
        // SDL counts scrolling away from the user as positive y, so the subtraction makes down and
        // right positive.
        case SDL_MOUSEWHEEL: return Wheel{pointer_, event.wheel.preciseX - event.wheel.preciseY};
        // After a device reset the textures themselves are lost; after a targets reset only what
        // was drawn into targets is, and a new drawing is enough.
        case SDL_RENDER_DEVICE_RESET: renderer_->dropTextures(); return {};
        case SDL_RENDER_TARGETS_RESET: renderer_->forgetFrame(); return {};
        default: return {};
        }
    }

    std::optional<InputEvent> translate(const SDL_WindowEvent& event)
    {
        switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED: return SystemEvent{SystemEvent::Type::applicationSuspend};
        // A minimised window may come back maximised, so this resumes as well.
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_RESTORED: return SystemEvent{SystemEvent::Type::applicationResume};
        case SDL_WINDOWEVENT_FOCUS_LOST: return Focus{false};
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Focus{true};
        case SDL_WINDOWEVENT_EXPOSED:
        // The picture on the screen is no longer good, and without this an unchanged list wouldn't
        // be drawn again.
        case SDL_WINDOWEVENT_SIZE_CHANGED: renderer_->forgetFrame(); return {};
        default: return {};
        }
    }

    std::optional<InputEvent> translate(const SDL_KeyboardEvent& event)
    {
        const bool isDown = event.state == SDL_PRESSED;
        // Neither press nor release of F11 reaches the game. Repeats are passed over, or holding
        // the key would switch back and forth.
        if (event.keysym.sym == SDLK_F11) {
            if (isDown && !event.repeat)
                toggleFullScreen();
            return {};
        }
        return Key{keyName(event.keysym), isDown, bool(event.keysym.mod & KMOD_SHIFT),
                   bool(event.keysym.mod & KMOD_CTRL)};
    }

    void toggleFullScreen()
    {
        const Uint32 flags = SDL_GetWindowFlags(window_);
        // The desktop kind of full screen includes this bit, so the test finds it too.
        if (!(flags & SDL_WINDOW_FULLSCREEN)) {
            wasMaximized_ = flags & SDL_WINDOW_MAXIMIZED;
            SDL_SetWindowFullscreen(window_, SDL_WINDOW_FULLSCREEN_DESKTOP);
            return;
        }
        SDL_SetWindowFullscreen(window_, 0);
        if (wasMaximized_)
            SDL_MaximizeWindow(window_);
    }

    SDL_Window* window_;
    SDL_Renderer* sdlRenderer_;
    std::optional<Renderer> renderer_;
    Size contentSize_ = usualShape;
    Point pointer_;
    // Before it went to full screen.
    bool wasMaximized_ = false;
};

} // namespace

std::unique_ptr<Window> Window::open(const Options& options)
{
    // SDL picks its driver when the video system starts, so this has to be set before.
    if (options.isOffscreen)
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
    // SDL otherwise holds the screen saver off from the start; this leaves it to `setKeepAwake`.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");

    // Stays null if the video system or the window fails, so that the one check of the renderer
    // below catches all three failures.
    SDL_Window* window = nullptr;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
        const Size size = options.size.isEmpty() ? sizeForDisplay() : options.size;
        const Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                             (options.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        window = SDL_CreateWindow("Grovanta", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.width),
                                  int(size.height), flags);
    }
    SDL_Renderer* renderer =
        window ? SDL_CreateRenderer(window, -1, options.isOffscreen ? 0 : SDL_RENDERER_PRESENTVSYNC) : nullptr;
    if (!renderer) {
        log("Could not open a window:", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }

    if (!options.isOffscreen && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
        log("There is no display here: the game runs, but nobody can see it.");
    // A missing icon doesn't stop the game. SDL copies the picture, so the surface can go at once.
    if (SDL_Surface* icon = IMG_Load(options.iconFile.c_str())) {
        SDL_SetWindowIcon(window, icon);
        SDL_FreeSurface(icon);
    }
    SDL_SetWindowMinimumSize(window, int(usualShape.width / 2), int(usualShape.height / 2));
    // On desktops SDL starts with text input on. It stays off until `setTyping` asks for it.
    SDL_StopTextInput();
    // From here the `SystemWindow` owns both, and its destructor also shuts the video system.
    return std::make_unique<SystemWindow>(window, renderer);
}
