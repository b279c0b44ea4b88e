#pragma once

#include <string>

#include "engine/Action.h"
#include "rules/ModelDocuments.h"

// Who brings the model and the texts of a language: the line to the server, where there is one.
// Both say whether the answer is on its way.
class ModelSource {
 public:
  virtual ~ModelSource() = default;

  virtual bool GetModel(Callback<const rules::ModelDocuments&> then) = 0;
  virtual bool GetTranslations(
      const std::string& language, Callback<const std::string&> then) = 0;  // as a JSON text
  virtual void OnStartFailed() = 0;  // the game can't begin with what has come
};
