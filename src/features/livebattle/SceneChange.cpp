/*
 * Emits whether the ticket bar may be seen, at each announced change of scene and on demand: not
 * in a fight, a live battle or while loading, unless forced.
 */
#include "features/livebattle/SceneChange.h"

#include "core/CommonScenes.h"
#include "features/battle/FightScenes.h"
#include "scene/SceneManager.h"

SceneChange::SceneChange()
{
    scenes.willChange.connect(life_, [this](const std::string&) { refresh(); });
}

void SceneChange::refresh(bool force)
{
    constexpr std::string_view undisturbed[] = {BattleAnimationParams::scenePath, LiveBattleParams::scenePath,
                                                LoadingParams::scenePath};
    ticketBarAllowed.emit(force || std::ranges::count(undisturbed, scenes.currentPath()) == 0);
}
