#pragma once

#include <fstream>
#include <functional>
#include <nlohmann/json.hpp>
#include <string>

#include "engine/Text.h"
#include "game/Visitor.h"

inline std::string Label(Visitor& visitor, const std::string& path) {
  return visitor.At(path).Get<Text>().GetText();
}

// Answers the test store: "Pay", "Cancel" or "Fail".
inline void EndPurchase(App& app, const std::string& button) {
  TestFinger{app}.Tap(*FindObject("TestPurchase")->At("Panel/" + button));
}

// The server's own settings, a little different.
inline Garden::Texts ServerThat(const std::function<void(nlohmann::json& settings)>& differs) {
  std::ifstream file(PROJECT_FOLDER "/content/server.json");
  auto settings = nlohmann::json::parse(file, nullptr, true, true);
  differs(settings);
  return {{"server.json", settings.dump()}};
}
