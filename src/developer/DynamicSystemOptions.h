#pragma once

#include <vector>

#include "engine/Component.h"

class Button;
class InputField;
struct LevelAdhocData;

// Shows what the deal's plan is drawn from. What is applied here holds for all games that follow,
// whatever numbers their levels bring.
class DynamicSystemOptions : public Component {
  COMPONENT(DynamicSystemOptions, Component)

 public:
  void InitDynamicOptions();

 private:
  void SetPreviousSettings();
  void ApplySettings();
  static void SaveSetup(const LevelAdhocData& deal);

  // A field for each number of the plan; more are left empty.
  std::vector<Ref<InputField>> streakWeights, rewardWeights;
  Ref<InputField> winRate;  // percent
  std::vector<Ref<InputField>> winCardsAmounts, winWeightsAmounts;
  std::vector<Ref<InputField>> loseCardsAmounts, loseWeightsAmounts;
  Ref<Button> applyButton;
};
