/*
 * Ties a login and a logout button to the Google Play Games platform and shows the one that fits.
 * Clicks go straight to the platform, which isn't told about the buttons: each update asks it
 * again and corrects the display.
 */
#include "services/SocialPlatformButton.h"

#include "engine/Button.h"
#include "screens/ButtonExtension.h"
#include "services/GooglePlayGamesServicePlatform.h"

DESCRIBE(SocialPlatformButton, logInButton, logOutButton)

void SocialPlatformButton::OnStart() {
  GooglePlayGamesServicePlatform& platform = *Manager::Get<GooglePlayGamesServicePlatform>();
  ButtonExtension::AddClickListener(
      logInButton, platform.Do(&GooglePlayGamesServicePlatform::Authenticate), true);
  ButtonExtension::AddClickListener(
      logOutButton, platform.Do(&GooglePlayGamesServicePlatform::Signout), true);
}

void SocialPlatformButton::Update() {
  const bool isSignedIn = Manager::Get<GooglePlayGamesServicePlatform>()->Authenticated();
  logInButton->Owner().SetActive(!isSignedIn);
  logOutButton->Owner().SetActive(isSignedIn);
}
