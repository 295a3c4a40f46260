#include "platform/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace {

struct Keyboard : testing::Test {
    void SetUp() override
    {
        ASSERT_TRUE(window);
        // From this patch level on SDL 2 is a layer over SDL 3.
        constexpr int firstOfLayer = 50;
        SDL_version version{};
        SDL_GetVersion(&version);
        if (version.patch >= firstOfLayer)
            GTEST_SKIP() << "It crashes on texts that a program pushes itself.";
    }

    // The key of the letter A on a Persian keyboard, with what SDL sends along.
    void press(int held)
    {
        SDL_Event key{.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED}};
        key.key.keysym = {.scancode = SDL_SCANCODE_A, .sym = 0x634, .mod = Uint16(held)};
        SDL_PushEvent(&key);
        type("ش");
    }

    void type(const char* letter)
    {
        SDL_Event text{.text = {.type = SDL_TEXTINPUT}};
        SDL_strlcpy(text.text.text, letter, sizeof text.text.text);
        SDL_PushEvent(&text);
    }

    std::string heard()
    {
        std::string all;
        for (const InputEvent& event : window->takeEvents(0)) {
            if (const auto* key = std::get_if<Key>(&event))
                all += key->control ? "Ctrl+" + key->name : key->name;
            else if (const auto* typed = std::get_if<TypedText>(&event))
                all += typed->text;
        }
        return all;
    }

#ifdef __SANITIZE_ADDRESS__
    // The graphics driver leaves a little behind when it is unloaded.
    const __lsan::ScopedDisabler disabler{};
#endif
    const std::unique_ptr<Window> window = Window::open({.isOffscreen = true});
};

} // namespace

TEST_F(Keyboard, TypesNoLettersWithCtrlAltOrSuper)
{
    const std::pair<int, const char*> cases[] = {
        {KMOD_NONE, "aش"},      {KMOD_LSHIFT, "aش"}, {KMOD_RALT, "aش"}, {KMOD_LCTRL, "Ctrl+a"},
        {KMOD_RCTRL, "Ctrl+a"}, {KMOD_LALT, "a"},    {KMOD_LGUI, "a"},
    };
    heard();
    for (const auto& [held, expected] : cases) {
        press(held);
        EXPECT_EQ(heard(), expected) << held;
    }
    // An input method types by itself, whatever is held.
    press(KMOD_LCTRL);
    type("سلام");
    EXPECT_EQ(heard(), "Ctrl+aسلام");
}
