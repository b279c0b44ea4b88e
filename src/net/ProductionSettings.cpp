/*
 * Fills the build's switches by preset; production A and the bot's call another preset first,
 * because that one clears the flag they then raise.
 */
#include "net/ProductionSettings.h"

void ProductionSettings::SetProductionVariablesA() {
  SetProductionVariablesB();
  isProA = true;
}

void ProductionSettings::SetProductionVariablesB() {
  showLog = localAssetBundles = botEnabled = isProA = validatModel = false;
  useProductionServer = true;
}

void ProductionSettings::SetBotVariables() {
  SetDevelopmentVariables();
  botEnabled = true;
}

void ProductionSettings::SetDevelopmentVariables() {
  showLog = localAssetBundles = true;
  botEnabled = useProductionServer = validatModel = false;
}
