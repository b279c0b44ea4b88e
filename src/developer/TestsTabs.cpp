/*
 * Draws the contents of three developer tabs: the log, the model as text and the purchases. Log
 * entries are gathered by KeptLog from the moment KeepLines is called, not only while the tab is
 * open, and the list is handed on through App's legacy so that it outlasts a restart. The model's
 * text is kept between frames and made again only after the filters have rested.
 */
#include "developer/TestsTabs.h"

#include <imgui.h>
#include <imgui_stdlib.h>

#include <deque>

#include "economy/RemoteValidationIAPManager.h"
#include "engine/App.h"
#include "framework/PlayerId.h"
#include "model/ModelManager.h"

// ---- The log

namespace {

struct KeptLine {
  LogEntry entry;
  bool expanded = false;
};

// A restarted game goes on with the lines of the one before.
struct KeptLog {
  KeptLog();
  void Keep(const LogEntry& entry);

  std::shared_ptr<std::deque<KeptLine>> lines;
  Logger::Subscription listening;
};

KeptLog::KeptLog() {
  std::any& handedOver = App::Current().legacy["log lines"];
  if (!handedOver.has_value()) handedOver = std::make_shared<std::deque<KeptLine>>();
  lines = std::any_cast<std::shared_ptr<std::deque<KeptLine>>>(handedOver);
  // Keep changes the deque without a lock, hence the main thread.
  listening =
      App::Current().logger->ListenOnMainThread([this](const LogEntry& entry) { Keep(entry); });
}

void KeptLog::Keep(const LogEntry& entry) {
  lines->push_back({entry});
  if (lines->size() > LogsTestsTab::LOGS_LIMIT) lines->pop_front();
}

ImVec4 ColorOf(LogLevel level) {
  switch (level) {
    case LogLevel::Log: return {1, 1, 1, 1};
    case LogLevel::Warning: return {1, 0.92f, 0.016f, 1};
    case LogLevel::Error:
    case LogLevel::Assert:
    case LogLevel::Exception: break;
  }
  return {1, 0.4f, 0.3f, 1};
}

}  // namespace

// The result isn't needed; asking for the state creates the KeptLog, whose constructor starts to
// listen.
void LogsTestsTab::KeepLines() { App::State<KeptLog>(); }

void LogsTestsTab::OnContentGUI() {
  ImGui::PushStyleVar(ImGuiStyleVar_ButtonTextAlign, ImVec2(0, 0.5f));
  int number = 0;
  for (KeptLine& line : *App::State<KeptLog>().lines) {
    // Equal messages would otherwise share one ImGui id.
    ImGui::PushID(number++);
    ImGui::PushStyleColor(ImGuiCol_Text, ColorOf(line.entry.level));
    const std::string text =
        std::string("[") + NameOf(line.entry.level) + "] " + line.entry.message;
    // A tiny negative width makes ImGui stretch the button to the right edge.
    const ImVec2 wholeRow(-std::numeric_limits<float>::min(), 0);
    if (ImGui::Button(text.c_str(), wholeRow)) line.expanded = !line.expanded;
    ImGui::PopStyleColor();
    if (line.expanded) ImGui::TextUnformatted(line.entry.StackTrace().c_str());
    ImGui::PopID();
  }
  ImGui::PopStyleVar();
}

// ---- The model

std::vector<std::string> SplitFilter(std::string text) {
  std::erase_if(text, [](unsigned char letter) { return std::isspace(letter); });
  if (text.empty()) return {};
  std::vector<std::string> words;
  for (size_t from = 0, to = 0; to != std::string::npos; from = to + 1) {
    // "a;b" gives "a" and "b"; with no further ';' substr takes the rest and the loop ends.
    to = text.find(';', from);
    words.push_back(text.substr(from, to - from));
  }
  // After a final ';' the last word is empty and gets this filler instead.
  if (words.back().empty()) words.back() = "Blafoihoaf1284ulkndsgno";
  return words;
}

void ShowModelTestsTab::OnContentGUI() {
  constexpr double secondsToWrite = 1.5;
  ImGui::InputText("Forbidden", &forbidden);
  ImGui::InputText("Allowed", &allowed);
  const ModelManager* model = Manager::Get<ModelManager>();
  if (!model) return;

  const double now = App::Current().realNow;
  if (forbidden != prevForbidden || allowed != prevAllowed) {
    prevForbidden = forbidden;
    prevAllowed = allowed;
    // Typing pushes the moment back: changes at 10 s and 11 s lead to one refresh after 12.5 s.
    prevTime = now + secondsToWrite;
  }
  if (prevTime != -1 && now > prevTime) {
    prevTime = -1;
    refresh = true;
  }
  if (std::exchange(refresh, false)) {
    prevString = model->ToString(SplitFilter(forbidden), SplitFilter(allowed));
  }
  ImGui::TextUnformatted(prevString.c_str());
}

// ---- Purchases

void IapTestsTab::OnContentGUI() {
  ImGui::Text("Player ID: %s", PlayerId::GetId().c_str());
  RemoteValidationIAPManager* shop = Manager::Get<RemoteValidationIAPManager>();
  // The button comes first in the condition, so it is drawn even without a shop.
  if (ImGui::Button("Consume all purchases") && shop) shop->ConsumeAllProducts();
}
