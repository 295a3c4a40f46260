/*
 * Starts a scene as not shown, and throws for parameters of the wrong struct.
 */
#include "scene/Scene.h"

#include "base/Strings.h"

#include <stdexcept>

void SceneParams::failOnWrongStruct() const
{
    throw std::logic_error(concat("the parameters for ", scenePath_, " were read as another struct"));
}

Scene::Scene()
{
    shown.end();
}

Scene::~Scene() = default;
