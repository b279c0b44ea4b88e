/*
 * Keeps a list of used notification numbers in the preferences and passes the notifications on to
 * the device's plugin, if there is one. Scheduling takes the lowest free number and stores the
 * title under it. Cancelling one leaves its number taken; cancelling all frees the numbers.
 */
#include "services/LocalNotifications.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"

namespace {

constexpr int mostNotifications = 1000;

std::string KeyOfNotification(int id) { return "notification-id-" + std::to_string(id); }

// -1 when all are taken.
int GetFirstEmptyId() {
  const Preferences& stored = App::Current().preferences();
  for (int id = 0; id < mostNotifications; ++id) {
    if (!stored.HasKey(KeyOfNotification(id))) return id;
  }
  return -1;
}

}  // namespace

int LocalNotificationsProvider::ScheduleNotification(const std::string& callbackData,
    const std::string& name, const std::string& body, Time time, const std::string& imagePath) {
  const int id = GetFirstEmptyId();
  Log("notyfiing with id: " + std::to_string(id));
  App::Current().preferences().SetString(KeyOfNotification(id), name);

  // The plugin wants a wait in whole seconds: a time 90.7 s ahead becomes 90.
  const auto delay = time - std::chrono::system_clock::now();
  if (plugin) {
    plugin->SetNotification({.id = id,
        .callbackData = callbackData,
        .delay = std::chrono::duration_cast<std::chrono::seconds>(delay),
        .title = name,
        .message = body,
        .bigPicture = imagePath});
  }
  return id;
}

void LocalNotificationsProvider::CancelNotification(int id) {
  if (plugin) plugin->CancelNotification(id);
}

void LocalNotificationsProvider::CancelAllNotifications() {
  Preferences& stored = App::Current().preferences();
  // Numbers are given lowest first and this class frees them only here, so the first missing key
  // ends the search: with 0, 1 and 2 taken it stops at 3.
  for (int id = 0; id < mostNotifications && stored.HasKey(KeyOfNotification(id)); ++id) {
    stored.DeleteKey(KeyOfNotification(id));
    CancelNotification(id);
  }
}

std::string LocalNotificationsProvider::GetOpenedWithNotificationCallbackData() {
  return plugin ? plugin->GetNotificationCallbackData() : "";
}
