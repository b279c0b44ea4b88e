#pragma once

#include <memory>
#include <string>

#include "engine/Routine.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

struct SurveyParameter;

// Small questions of the server, each with a picture for every answer. One is shown once on this
// device, in the garden, when all that it needs has arrived. A newer one takes the place of one
// that still waits.
class SurveyManager : public Manager {
  COMPONENT(SurveyManager, Manager)

 public:
  void Init() override;
  void OpenSurvey(const messages::SurveyToDisplay& survey);

  // Asks for its layout and pictures, which come whenever they come, as long as somebody keeps it.
  std::shared_ptr<SurveyParameter> InitializeDownloadingAssets(
      const messages::SurveyToDisplay& survey);

 private:
  Routine OpenStorySurveyCO(std::shared_ptr<SurveyParameter> survey);

  std::shared_ptr<RoutineLife> waiting;
};
