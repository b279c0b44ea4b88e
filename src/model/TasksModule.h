#pragma once

#include "model/ModelModule.h"

// What the story's tasks cost. Their ids are keys of the common table, so none may be equal to
// another key.
class TasksModule : public ModelModule {
 public:
  int GetTaskPrice(std::string_view id) const { return settings->GetInt(id); }  // stars
  bool UseAlternativeFirstGarden() const { return IsOne("use.alternative.firstgarden"); }
};
