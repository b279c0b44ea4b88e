/*
 * Pays coins for a survey, once. Two flags in the player's record lead through it: SurveyIsTaken
 * sets the first, and PaySurvey needs it before it adds the coins and sets the second. Until then
 * the survey is offered whenever a game has started. Decipher stands apart from this and turns an
 * enciphered id back into text.
 */
#include "server/subjects/PartnerSurvey.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

namespace {

struct FreeCipher {
  void operator()(EVP_CIPHER_CTX* cipher) const { EVP_CIPHER_CTX_free(cipher); }
};

const records::PartnerSurveySettings& PartnerSettings(const Turn& turn) {
  return turn.content.settings.partnersurvey();
}

void OfferSurvey(Turn& turn) {
  // An empty key in the settings switches the survey off. One that is taken but not yet paid is
  // still offered.
  const bool isOffered =
      !PartnerSettings(turn).key().empty() && !turn.player.partnersurvey().ispaid() &&
      turn.player.progress().levelprogress() >= PartnerSettings(turn).fromlevel();
  if (!isOffered) return;

  messages::Traits12Available offer;
  offer.set_reward(PartnerSettings(turn).coins());
  turn.Push(offer);
}

// Anybody can open the link that leads back into the game, so only the partner's word counts.
messages::Traits12Done PaySurvey(Turn& turn, const messages::Traits12Done&) {
  records::PartnerSurvey& survey = *turn.player.mutable_partnersurvey();
  messages::Traits12Done reply;
  reply.set_success(survey.istaken() && !survey.ispaid());
  if (reply.success()) {
    AddCoins(turn.player, PartnerSettings(turn).coins());
    survey.set_ispaid(true);
  }
  // Read after the coins are added, so the game gets the new balance, or the unchanged one when it
  // was refused.
  reply.set_currency(turn.player.player().currency());
  return reply;
}

}  // namespace

// Reads two hexadecimal digits for each byte, "4a6f" giving 0x4a and 0x6f, then deciphers them
// with AES-256.
std::string Decipher(const std::string& playerId, const std::string& key) {
  constexpr size_t keyLength = 32;
  std::string bytes;
  for (size_t i = 0; i + 1 < playerId.size(); i += 2) {
    unsigned char byte = 0;
    const char* digits = playerId.data() + i;
    if (std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2) return "";
    bytes += static_cast<char>(byte);
  }
  // OpenSSL gets only a pointer and reads 32 bytes from it, whatever the length of the string.
  if (key.size() != keyLength) return "";

  const std::unique_ptr<EVP_CIPHER_CTX, FreeCipher> cipher(EVP_CIPHER_CTX_new());
  const auto* in = reinterpret_cast<const unsigned char*>(bytes.data());
  // EVP_DecryptUpdate may write up to a block of 16 bytes more than it was given, so there has to
  // be room beyond the input.
  std::string text(bytes.size() + keyLength, '\0');
  auto* out = reinterpret_cast<unsigned char*>(text.data());
  int length = 0, rest = 0;
  const bool isRight =
      EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr,
          reinterpret_cast<const unsigned char*>(key.data()), nullptr) == 1 &&
      EVP_DecryptUpdate(cipher.get(), out, &length, in, static_cast<int>(bytes.size())) == 1 &&
      EVP_DecryptFinal_ex(cipher.get(), out + length, &rest) == 1;
  // The last block is held back until the end to take off its padding. Of 32 bytes that hold 20
  // characters, the first call writes 16 and the last one 4.
  return isRight ? text.substr(0, length + rest) : "";
}

void SurveyIsTaken(Turn& turn) { turn.player.mutable_partnersurvey()->set_istaken(true); }

const Subject subjects::partnerSurvey = {.answers = {To(PaySurvey)}, .gameHasStarted = OfferSurvey};
