#pragma once

#include <chrono>
#include <cstdint>
#include <string>

#include "engine/Math.h"

// What the device shows at a later time, also when the game is closed.
struct LocalNotification {
  enum class ExecuteMode { Inexact, Exact, ExactAndAllowWhileIdle };

  int id = 0;
  std::string callbackData;  // for the game, when it is opened by this notification
  std::chrono::seconds delay{0};
  std::chrono::seconds repeatsEvery{0};  // after the first time; 0: it comes once
  std::string title, message;
  std::string bigPicture;
  Color bgColor;
  bool sound = true, vibrate = false, lights = true;
  ExecuteMode executeMode = ExecuteMode::Inexact;
};

// The device's own part. Desktops have none.
class LocalNotificationsPlugin {
 public:
  virtual ~LocalNotificationsPlugin() = default;
  virtual void SetNotification(const LocalNotification& notification) = 0;
  virtual void CancelNotification(int id) = 0;
  virtual std::string GetNotificationCallbackData() = 0;  // "" when none has opened the game
};

// Gives notifications their numbers, and remembers those on the device. A number is taken until all
// are cancelled, since a notification that was shown may still lie there.
class LocalNotificationsProvider {
 public:
  using Time = std::chrono::system_clock::time_point;

  explicit LocalNotificationsProvider(LocalNotificationsPlugin* plugin) : plugin(plugin) {}

  bool IsAuthorized() const { return plugin; }
  int ScheduleNotification(const std::string& callbackData, const std::string& name,
      const std::string& body, Time time, const std::string& imagePath = "");  // its number
  void CancelNotification(int id);
  void CancelAllNotifications();
  std::string GetOpenedWithNotificationCallbackData();

 private:
  LocalNotificationsPlugin* plugin;  // null: nothing is ever shown
};
