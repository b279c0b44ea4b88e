/*
 * Takes a survey from the server's offer to the player's reward. An offer stores its reward in the
 * preferences and queues a window with the page's address, in which the player's id is enciphered.
 * The link back only makes the manager ask the server. If that answers with success, the stored
 * reward is read again and a second window is queued to pay it.
 */
#include "services/TwelveTraitsManager.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "mechanics/Reward.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "services/TwelveTraitsState.h"

DESCRIBE(TwelveTraitsManager, surveySite, cipherKey)

static constexpr const char* rewardKey = "t12.reward";
// In bytes: the 256 bits of an AES-256 key.
static constexpr size_t cipherKeyLength = 32;

void TwelveTraitsManager::Init() {
  NetworkManager::Hear<messages::Traits12Available>(Do(&TwelveTraitsManager::OnAvailable));
}

std::string TwelveTraitsManager::Encrypt(const std::string& data, const std::string& key) {
  // OpenSSL gets only a pointer to the key and reads 32 bytes from there, so a shorter key would
  // have it read past the end.
  if (key.size() != cipherKeyLength) throw std::invalid_argument("A cipher key has 32 characters");
  const auto bytes = [](const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  };
  // Frees the context on each way out, the exception below included.
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(
      EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Filling up adds 1 to 16 bytes, so the result is longer than the text: 20 bytes become 32, and
  // 16 become 32 as well.
  std::string encrypted(data.size() + EVP_MAX_BLOCK_LENGTH, '\0');
  auto* out = reinterpret_cast<unsigned char*>(encrypted.data());
  int length = 0, rest = 0;
  const bool isDone =
      EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr, bytes(key), nullptr) == 1 &&
      EVP_EncryptUpdate(cipher.get(), out, &length, bytes(data), static_cast<int>(data.size())) ==
          1 &&
      EVP_EncryptFinal_ex(cipher.get(), out + length, &rest) == 1;
  if (!isDone) throw std::runtime_error("The text can't be enciphered");
  // Cuts off the spare room. Of 20 bytes, the update writes the first full block of 16 and the
  // final call the filled-up second one.
  encrypted.resize(length + rest);
  return encrypted;
}

std::string TwelveTraitsManager::Url() const {
  const std::string authId = App::Current().preferences().GetString("player auth id");
  std::string digits;
  // Two digits for each byte, so 32 enciphered bytes make 64. As unsigned char, bytes from 128
  // upwards don't count as negative.
  for (const unsigned char byte : Encrypt(authId, cipherKey)) digits += fmt::format("{:02X}", byte);
  return surveySite + "/s3/Quorvale-Cardavel?playerid=" + digits;
}

void TwelveTraitsManager::OnAvailable(const messages::Traits12Available& offer) {
  // Asked before anything is stored or queued, since Url would throw with such a key.
  if (cipherKey.size() != cipherKeyLength) {
    return Log("[12T] There is no key for the survey, so it isn't offered");
  }
  Log("[12T] Opening survey window");
  // OnSurveyFinishedResponse takes the amount from here, not from the server's answer.
  App::Current().preferences().SetInt(rewardKey, offer.reward());
  auto shown = std::make_shared<TwelveTraitsStateParam>();
  shown->url = Url();
  shown->coinsAmount = offer.reward();
  TheScreens().EnqueueState(
      "MainHubState", Do([shown] { TheScreens().PushState<TwelveTraitsState>(shown); }));
}

void TwelveTraitsManager::OnDeeplink(const std::string&) {
  Get<NetworkManager>()->Send12TraitsSurveyDone(Do(&TwelveTraitsManager::OnSurveyFinishedResponse));
}

void TwelveTraitsManager::OnSurveyFinishedResponse(const messages::Traits12Done& answer) {
  if (!answer.success()) return;
  auto shown = std::make_shared<TwelveTraitsRewardStateParam>();
  shown->coinsAmount = App::Current().preferences().GetInt(rewardKey);
  CurrencyManager& currency = *Get<CurrencyManager>();
  // Travels in the window's parameter until Claim lets go of it.
  shown->present =
      currency.KeepBack({{shown->coinsAmount, currency.GetDailyDealReward("CURRENCY")}});
  TheScreens().EnqueueState(
      "MainHubState", Do([shown] { TheScreens().PushState<TwelveTraitsRewardState>(shown); }));
}
