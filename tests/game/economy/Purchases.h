#pragma once

#include <string>

#include "engine/Text.h"
#include "game/Visitor.h"

inline int Coins() { return Manager::Get<CurrencyManager>()->coinsAmount; }

inline std::string Label(Visitor& visitor, const std::string& path) {
  return visitor.Layout().At(path)->Get<Text>().GetText();
}

// Answers the test store: "Pay", "Cancel" or "Fail".
inline void EndPurchase(App& app, const std::string& button) {
  TestFinger{app}.Tap(*FindObject("TestPurchase")->At("Panel/" + button));
}
