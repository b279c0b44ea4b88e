/*
 * Lends listeners the server's answer during Raise only; afterwards the pointer is null again.
 */
#include "player/InitialData.h"

DESCRIBE(InitialData)

void InitialData::Raise(const messages::InitResponse& told) {
  answer = &told;
  GameEvent::Raise();
  answer = nullptr;
}
