#pragma once

#include <string>
#include <vector>

#include "engine/Ref.h"

class SceneObject;
class Template;

// Stories name people, things and places by the objects of their templates, in any case. A copy that
// bears the name as it was asked for; null when there is none.
SceneObject* CopyByName(const std::vector<Ref<Template>>& templates, const std::string& name);
