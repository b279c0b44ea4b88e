/*
 * Schedules and cancels notifications through a provider whose device writes down every call as
 * text, "+" with number and title for a new one and "-" with the number for a cancelled one. The
 * whole order of calls can so be compared as one string.
 */
#include "services/LocalNotifications.h"

#include "TestApp.h"

namespace {

struct Device : LocalNotificationsPlugin {
  void SetNotification(const LocalNotification& notification) override {
    said += "+" + std::to_string(notification.id) + notification.title;
    delay = notification.delay;
  }
  void CancelNotification(int id) override { said += "-" + std::to_string(id); }
  std::string GetNotificationCallbackData() override { return "pond"; }

  std::string said;
  std::chrono::seconds delay{0};
};

}  // namespace

TEST_CASE("a notification's number is taken until all are cancelled") {
  TestApp app;
  Device device;
  LocalNotificationsProvider provider(&device);
  const auto schedule = [&](const std::string& name) {
    const auto time = std::chrono::system_clock::now() + std::chrono::seconds(3600);
    return provider.ScheduleNotification("data", name, "The frogs wait", time);
  };
  for (const std::string name : {"a", "b", "c"}) schedule(name);
  provider.CancelNotification(1);
  // Cancelling 1 does not free its number: 0, 1 and 2 were given out, so the next is 3.
  CHECK(schedule("d") == 3);
  // The provider reads the clock later than the test did, so a little less than 3600 seconds may
  // be left.
  CHECK(device.delay.count() >= 3590);

  provider.CancelAllNotifications();
  CHECK(schedule("e") == 0);
  CHECK(device.said == "+0a+1b+2c-1+3d-0-1-2-3+0e");

  LocalNotificationsProvider desktop(nullptr);
  CHECK_FALSE(desktop.IsAuthorized());
  CHECK(desktop.ScheduleNotification("", "f", "", std::chrono::system_clock::now()) == 1);
}
