/*
 * Fetches the texts of the current language and hands them out by key, with a fallback where there
 * is no text. UpdateCurrentLanguage and Step both start a download into a fresh SafeModel; its
 * arrival sets the number separators and then raises languageUpdatedEvent. The free Translate goes
 * through the manager if there is one. The last part lets developers step through the languages
 * and shows the new name for two seconds.
 */
#include "model/TranslationsManager.h"

#include <fmt/args.h>
#include <fmt/format.h>
#include <imgui.h>

#include <algorithm>

#include "engine/App.h"
#include "engine/Fonts.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "framework/GameEvent.h"
#include "library/AmountText.h"
#include "library/StringExtensions.h"
#include "model/DeviceLanguage.h"
#include "model/ModelManager.h"
#include "model/SafeModel.h"
#include "model/SettingModule.h"
#include "model/TranslateText.h"

DESCRIBE(TranslationsManager, languageUpdatedEvent)
OPTIONAL(TranslationsManager, languageUpdatedEvent)

namespace {

using enum rules::LanguageId;

constexpr rules::LanguageId asianLanguages[] = {
    Chinese, ChineseSimplified, ChineseTraditional, Indonesian, Japanese, Korean, Thai, Vietnamese};
constexpr rules::LanguageId unsupportedLanguages[] = {Arabic, Hebrew};  // when developers step
// Step takes its remainder by this, so the language ids must run from 0 without a gap and Unknown
// must stay the last.
constexpr int languageCount = static_cast<int>(Unknown) + 1;

constexpr double NEW_LANGUAGE_DISPLAY_DURATION = 2;  // seconds

bool IsOneOf(std::span<const rules::LanguageId> languages, rules::LanguageId language) {
  return std::ranges::find(languages, language) != languages.end();
}

}  // namespace

std::string Translate(std::string_view key, std::string_view fallback) {
  const TranslationsManager* manager = Manager::Get<TranslationsManager>();
  return manager ? manager->GetText(key, fallback) : std::string(fallback);
}

TranslationsManager::TranslationsManager() = default;
TranslationsManager::~TranslationsManager() = default;

void TranslationsManager::Init() { UpdateCurrentLanguage(DeviceLanguage()); }

void TranslationsManager::UpdateCurrentLanguage(rules::LanguageId language) {
  currentLanguage = language;
  App::State<Fonts>().SetLanguage(std::string(rules::TextFileOf(language)));
  StartDownloadModel();
}

void TranslationsManager::StopRoutinesAndDownload() { StartDownloadModel(); }

void TranslationsManager::StartDownloadModel() {
  // The count rises before the download starts, so a callback that came at once would still find
  // it raised. From the new SafeModel on, GetText no longer sees the old texts.
  ++translationsBeingDownloaded;
  safeModel = std::make_shared<SafeModel>(SafeModel::Mode::TWO_STEPS_TRANSLATIONS);
  safeModel->StartDownloadFromServer(Do(&TranslationsManager::OnModelDownloaded));
}

void TranslationsManager::OnModelDownloaded() {
  // The separators are set before the event, so that listeners already write amounts in the new
  // style. The count falls only after it: while the event is raised, translationsDownloaded()
  // still says no.
  App::State<AmountStyle>() = {GetText("thousands.separator", ","), GetText("decimal.point", ".")};
  if (languageUpdatedEvent) languageUpdatedEvent->Raise();
  --translationsBeingDownloaded;
}

std::string TranslationsManager::GetText(std::string_view key, std::string_view fallback) const {
  return safeModel ? safeModel->settings->GetString(key, fallback) : std::string(fallback);
}

std::string TranslationsManager::GetAndFillTheText(
    std::string_view key, const std::vector<std::string>& values) const {
  return FillIn(GetText(key, ""), values);
}

// With "Level {0}" and no values, formatting throws and the text comes back as it is. Surplus
// values are ignored.
std::string FillIn(const std::string& text, const std::vector<std::string>& values) {
  fmt::dynamic_format_arg_store<fmt::format_context> arguments;
  for (const std::string& value : values) arguments.push_back(value);
  try {
    return fmt::vformat(text, arguments);
  } catch (const fmt::format_error&) {
    return text;  // a translator's slip: better a text with a hole than none
  }
}

std::string TranslationsManager::GetConnectionErrorText() const {
  return GetText("error.connection",
      "Please turn on the Internet connection or move to an area with good reception");
}

void TranslationsManager::LocalizeTextHolder(const Ref<Text>& textHolder, const std::string& key,
    const std::string& fallback, const std::vector<std::string>& values) {
  if (!textHolder) return;
  SceneObject& object = textHolder->Owner();
  // An existing label is used again, so that a second call changes the text and adds no second
  // TranslateText.
  TranslateText* label = object.Find<TranslateText>();
  if (!label) label = &object.Add<TranslateText>();
  label->Show(key, fallback, values);
}

const std::vector<std::string>& TranslationsManager::currenciesCodesToShow() {
  // Split once and then kept: a later model does not change the list.
  if (!_currenciesCodesToShow) {
    const std::string codes = ModelManager::GetModule<SettingModule>()->GetCurrencyCodes();
    _currenciesCodesToShow = StringExtensions::SplitToList(codes, ',');
  }
  return *_currenciesCodesToShow;
}

bool TranslationsManager::asianLanguageInUse() const {
  return IsOneOf(asianLanguages, currentLanguage);
}

// ---- For developers

void TranslationsManager::Step(int direction) {
  do {
    // Adding languageCount keeps the sum from going below zero: from 0 with direction -1 it is
    // languageCount - 1, the last id.
    const int next = static_cast<int>(currentLanguage) + direction + languageCount;
    currentLanguage = static_cast<rules::LanguageId>(next % languageCount);
  } while (IsOneOf(unsupportedLanguages, currentLanguage));
  hideNewLanguageDisplayTime = App::Current().realNow + NEW_LANGUAGE_DISPLAY_DURATION;
  StartDownloadModel();
}

bool TranslationsManager::HasPanels() const {
  return App::Current().realNow < hideNewLanguageDisplayTime;
}

void TranslationsManager::OnPanels() {
  const Vec2 screen = App::State<Screen>().size;
  // On a screen 1200 wide and 1000 high the window is 800 by 200 and begins at x = 200, at the top
  // edge.
  const ImVec2 size(screen.x / 1.5f, screen.y / 5);
  ImGui::SetNextWindowPos(ImVec2((screen.x - size.x) / 2, 0));
  ImGui::SetNextWindowSize(size);
  ImGui::Begin("Language", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs);
  // The scale must be set before CalcTextSize, which measures with it.
  ImGui::SetWindowFontScale(2);
  const std::string name = StringExtensions::ToUpper(std::string(rules::NameOf(currentLanguage)));
  const ImVec2 text = ImGui::CalcTextSize(name.c_str());
  ImGui::SetCursorPos(ImVec2((size.x - text.x) / 2, (size.y - text.y) / 2));
  ImGui::TextUnformatted(name.c_str());
  ImGui::End();
}
