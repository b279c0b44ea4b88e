#pragma once

#include "framework/BuildKind.h"
#include "framework/Singleton.h"

// The switches of the build: ProductionSettings::Get().showLog. They are set once, before any other
// manager starts.
class ProductionSettings : public Singleton<ProductionSettings> {
 public:
  void SetProductionVariablesA();
  void SetProductionVariablesB();
  void SetBotVariables();
  void SetDevelopmentVariables();

  static bool enableDevMode() { return isDebugBuild; }

  bool showLog = true;            // also what is neither an error nor a warning
  bool localAssetBundles = true;  // pictures and levels from the game's own files
  bool botEnabled = true;         // the bot plays
  bool useProductionServer = true;
  bool isProA = false;        // which of the two production environments
  bool validatModel = false;  // the bot tries all levels of the model
};
