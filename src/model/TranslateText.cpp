/*
 * Builds the shown text in fixed steps: translation or default, values, visitors, letter case,
 * SetText. Show, enabling and the language event run them at once. A change of visitors only marks
 * the text, and Update then refreshes once, however many changes came before.
 */
#include "model/TranslateText.h"

#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "library/StringExtensions.h"
#include "model/TranslationsManager.h"

DESCRIBE(TranslateText, translationKey, defaultText, transformation)

namespace {

GameEvent* LanguageUpdatedEvent() {
  // The manager may be missing, so callers check for null; the text then doesn't follow the
  // language.
  const TranslationsManager* texts = Manager::Get<TranslationsManager>();
  return texts ? texts->languageUpdatedEvent.Get() : nullptr;
}

}  // namespace

void TranslateText::Show(const std::string& key, const std::string& fallback,
    const std::vector<std::string>& newValues) {
  translationKey = key;
  defaultText = fallback;
  values = newValues;
  RefreshText();
}

void TranslateText::OnEnable() {
  // The language may have changed while this component was disabled and not listening.
  RefreshText();
  if (GameEvent* event = LanguageUpdatedEvent()) event->RegisterListener(*this);
}

void TranslateText::OnDisable() {
  if (GameEvent* event = LanguageUpdatedEvent()) event->UnregisterListener(*this);
}

void TranslateText::OnEventRaised(GameEvent&) { RefreshText(); }

void TranslateText::AddVisitor(OnVisitText visitor) {
  onVisitTexts.push_back(std::move(visitor));
  ForceRefresh();
}

void TranslateText::RemoveVisitor(const OnVisitText& visitor) {
  std::erase(onVisitTexts, visitor);
  ForceRefresh();
}

void TranslateText::ClearVisitors() {
  onVisitTexts.clear();
  ForceRefresh();
}

void TranslateText::Update() {
  // The mark is cleared first, so a visitor that calls ForceRefresh meanwhile gets another refresh
  // in a later Update.
  if (std::exchange(textDirty, false)) RefreshText();
}

void TranslateText::RefreshText() {
  std::string text = Translate(translationKey);
  if (text.empty()) text = defaultText;  // a translator may have left it for later
  // Without values this is skipped, and a {0} in the text stays as it is.
  if (!values.empty()) text = FillIn(text, values);
  // Goes over a copy, since a visitor may add or remove visitors, which would invalidate the
  // loop's iterators. Each visitor gets the text as the one before left it.
  for (const OnVisitText& visitor : std::vector(onVisitTexts)) visitor(text);
  SetText(ApplyTransformation(text));
}

void TranslateText::SetText(const std::string& text) { Get<Text>().SetText(text); }

std::string TranslateText::ApplyTransformation(const std::string& text) const {
  switch (transformation) {
    case TransformationMode::TO_UPPER: return StringExtensions::ToUpper(text);
    case TransformationMode::TO_LOWER: return StringExtensions::ToLower(text);
    case TransformationMode::TO_TITLE_CASE: return StringExtensions::ToTitleCase(text);
    case TransformationMode::FIRST_LETTER_UPPER: return StringExtensions::ToFirstLetterUpper(text);
    case TransformationMode::UNTOUCHED: break;
  }
  return text;
}
