#pragma once

#include "server/subjects/Balances.h"

int LevelsToFreeWheel(const Turn& turn);  // 0 until the free wheel has been spun

void CloseWheel(Turn& turn);

// What a bought spin brings, which was drawn before it was paid. Its number counts from 1 since the
// wheel was opened.
Rewards TakePaidSpin(Turn& turn, int number);
