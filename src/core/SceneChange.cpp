/*
 * Emits `ticketBarAllowed` whenever `scenes.willChange` fires: true if forced or if
 * `scenes.currentPath()` is none of the three listed scenes, otherwise false.
 */
#include "core/SceneChange.h"

#include "scene/SceneManager.h"

SceneChange::SceneChange()
{
    scenes.willChange.connect(life_, [this](const std::string&) { refresh(); });
}

void SceneChange::refresh(bool force)
{
    constexpr std::string_view undisturbed[] = {"Scenes.BattleAnimationScene", "Scenes.LiveBattle", "Scenes.Loading"};
    ticketBarAllowed.emit(force || std::ranges::count(undisturbed, scenes.currentPath()) == 0);
}
