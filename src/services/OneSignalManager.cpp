/*
 * Logs a requested push notification with its template, wait in seconds and delivery options. When
 * the features module has push notifications switched off, the call returns before logging.
 */
#include "services/OneSignalManager.h"

#include <fmt/format.h>

#include "engine/Log.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"

DESCRIBE(OneSignalManager, OnInit)

void OneSignalManager::ScheduleNotification(const std::string& templateId, int timeSeconds,
    const std::string& deleyedOption, const std::string& deliveryTimeOfDay) {
  if (!ModelManager::GetModule<FeaturesModule>()->ArePushNotificationsEnabled()) return;
  Log(fmt::format(
      "[PUSH] {} in {} s {} {}", templateId, timeSeconds, deleyedOption, deliveryTimeOfDay));
}
