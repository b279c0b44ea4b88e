#include "engine/InputField.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Text.h"

DESCRIBE(InputField, text, maxLength, accepts, label, placeholder, cursor, selection, SetText)

namespace {

struct FocusedField {
  Ref<InputField> field;
};

bool HasKeyboard() { return SDL_WasInit(SDL_INIT_VIDEO); }

// Letters are what the player counts: bytes that go on with one do not begin another.
bool BeginsLetter(char byte) { return (byte & 0xC0) != 0x80; }

int LetterCount(std::string_view text) {
  return static_cast<int>(std::ranges::count_if(text, BeginsLetter));
}

size_t ByteOf(std::string_view text, int letter) {
  size_t byte = 0;
  for (; byte < text.size(); ++byte) {
    if (BeginsLetter(text[byte]) && letter-- == 0) break;
  }
  return byte;
}

bool Fits(InputField::Accepts accepts, char letter) {
  const bool isDigit = letter >= '0' && letter <= '9';
  switch (accepts) {
    case InputField::Accepts::Text:
    case InputField::Accepts::Password: return static_cast<unsigned char>(letter) >= ' ';
    case InputField::Accepts::WholeNumber: return isDigit || letter == '-';
    case InputField::Accepts::Number: return isDigit || letter == '-' || letter == '.';
  }
  return false;
}

}  // namespace

InputField* InputField::Focused() { return App::State<FocusedField>().field.Get(); }

void InputField::Validate() const {
  if (!label) throw std::runtime_error("needs a label to write in");
}

void InputField::OnCreate() {
  label->style.richText = false;  // what somebody types is shown as it is
  label->style.wraps = false;
  restingAt_ = label->Get<Widget>().AnchoredPosition().x;
  Show();
}

void InputField::SetText(const std::string& to) {
  text = to;
  cursor_ = anchor_ = LetterCount(text);
  Show();
}

void InputField::SetChangeListener(Callback<const std::string&> listener) {
  changed_ = std::move(listener);
}

void InputField::SetEndListener(Callback<const std::string&> listener) {
  ended_ = std::move(listener);
}

// ---- The focus

void InputField::Focus() {
  if (HasFocus() || !IsInteractable()) return;
  if (InputField* former = Focused()) former->EndEdit();
  App::State<FocusedField>().field = *this;
  MoveCursor(LetterCount(text), false);
  if (HasKeyboard()) SDL_StartTextInput();
}

void InputField::EndEdit() {
  if (!HasFocus()) return;
  App::State<FocusedField>().field = nullptr;
  anchor_ = cursor_;
  if (HasKeyboard()) SDL_StopTextInput();
  Show();
  const std::string written = text;
  ended_(written);
}

void InputField::OnDisable() {
  Control::OnDisable();
  EndEdit();
}

void InputField::OnPointerClick(const Pointer& pointer) {
  const Canvas* canvas = FindAbove<Canvas>();
  if (!IsInteractable() || !canvas) return;
  Focus();
  const Vec2 point = label->Owner().ToLocal(canvas->ToWorld(pointer.position));
  const float x = point.x - label->UpperLeft().x;
  int nearest = 0;
  const TextLayout& layout = label->Layout();
  for (int i = 1; i <= layout.CharacterCount(); ++i) {
    const auto distance = [&](int letter) { return std::abs(layout.CharacterRect(letter).x - x); };
    if (distance(i) < distance(nearest)) nearest = i;
  }
  MoveCursor(nearest, false);
}

// ---- Keys

void InputField::Insert(const std::string& typed) {
  std::string fitting;
  std::ranges::copy_if(
      typed, std::back_inserter(fitting), [this](char letter) { return Fits(accepts, letter); });
  if (!fitting.empty()) ReplaceSelection(fitting);
}

void InputField::PressKey(int key, bool withControl, bool withShift) {
  const int length = LetterCount(text);
  if (withControl && HasKeyboard()) {
    if (key == SDLK_c || key == SDLK_x) SDL_SetClipboardText(Selected().c_str());
    if (key == SDLK_x) ReplaceSelection("");
    if (key == SDLK_v) {
      const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
      if (copied) Insert(copied.get());
    }
  }
  if (withControl && key == SDLK_a) {
    anchor_ = 0;
    return MoveCursor(length, true);
  }
  switch (key) {
    case SDLK_LEFT: return MoveCursor(cursor_ - 1, withShift);
    case SDLK_RIGHT: return MoveCursor(cursor_ + 1, withShift);
    case SDLK_HOME:
    case SDLK_UP: return MoveCursor(0, withShift);
    case SDLK_END:
    case SDLK_DOWN: return MoveCursor(length, withShift);
    case SDLK_BACKSPACE:
      if (cursor_ == anchor_) MoveCursor(cursor_ - 1, true);
      return ReplaceSelection("");
    case SDLK_DELETE:
      if (cursor_ == anchor_) MoveCursor(cursor_ + 1, true);
      return ReplaceSelection("");
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return EndEdit();
  }
}

void InputField::MoveCursor(int to, bool selects) {
  cursor_ = std::clamp(to, 0, LetterCount(text));
  if (!selects) anchor_ = cursor_;
  movedAt_ = App::Current().realNow;
  Show();
}

std::string InputField::Selected() const {
  const auto [from, to] = std::minmax(cursor_, anchor_);
  const size_t start = ByteOf(text, from);
  return text.substr(start, ByteOf(text, to) - start);
}

void InputField::ReplaceSelection(std::string by) {
  const auto [from, to] = std::minmax(cursor_, anchor_);
  if (maxLength > 0) {
    const int room = maxLength - (LetterCount(text) - (to - from));
    by.resize(ByteOf(by, std::max(room, 0)));
  }
  const size_t start = ByteOf(text, from);
  std::string now = text;
  now.replace(start, ByteOf(text, to) - start, by);
  if (now == text) return;
  text = now;
  MoveCursor(from + LetterCount(by), false);
  changed_(now);
}

// ---- Its look

void InputField::LateUpdate() {
  if (cursor) {
    const double blinks = (App::Current().realNow - movedAt_) / 1.1;
    cursor->Owner().SetActive(HasFocus() && blinks - std::floor(blinks) < 0.5);
  }
}

void InputField::Show() {
  std::string shown = text;
  if (accepts == Accepts::Password) {
    shown.clear();
    for (int i = LetterCount(text); i > 0; --i) shown += "•";
  }
  label->SetText(shown);
  if (placeholder) placeholder->SetActive(text.empty() && !HasFocus());

  // A long text moves left, so that its cursor stays in the field.
  Widget& line = label->Get<Widget>();
  const TextLayout& layout = label->Layout();
  const float cursorAt = layout.CharacterRect(cursor_).x;
  const float room = line.Size().x;
  const float shift = HasFocus() ? std::max(0.0f, cursorAt - room + 4) : 0;
  line.SetAnchoredPosition({restingAt_ - shift, line.AnchoredPosition().y});

  if (cursor) cursor->SetAnchoredPosition({cursorAt, 0});
  if (selection) {
    const float from = layout.CharacterRect(anchor_).x;
    selection->Owner().SetActive(anchor_ != cursor_);
    selection->SetAnchoredPosition({std::min(from, cursorAt), 0});
    selection->SetSize({std::abs(cursorAt - from), selection->Size().y});
  }
}
