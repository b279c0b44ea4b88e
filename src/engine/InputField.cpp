/*
 * Edits one line of UTF-8 text whose cursor and anchor count letters, so an edit first turns them
 * into byte offsets. Typing, pasting and deleting end in ReplaceSelection, which moves the cursor
 * by MoveCursor, and that redraws through Show. What an input method is still composing stays
 * apart from the text until Insert takes it in. One field per App has the focus: Focus ends the
 * former field's editing before it takes over, and EndEdit takes in an open composition before it
 * tells the listener.
 */
#include "engine/InputField.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Text.h"

DESCRIBE(InputField, text, maxLength, accepts, label, placeholder, cursor, selection, SetText)
OPTIONAL(InputField, placeholder, cursor, selection)

namespace {

struct FocusedField {
  Ref<InputField> field;
};

bool HasClipboard() { return SDL_WasInit(SDL_INIT_VIDEO); }

int LetterCount(const std::string& text) { return static_cast<int>(LetterStarts(text).size()); }

// A letter past the last one gives the length in bytes, so a cursor at the very end is valid. In
// "aé" the letters start at bytes 0 and 1: letter 1 gives 1, letter 2 gives 3.
size_t ByteOf(const std::string& text, int letter) {
  const std::vector<int> starts = LetterStarts(text);
  return letter < static_cast<int>(starts.size()) ? starts[letter] : text.size();
}

bool Fits(InputField::Accepts accepts, char letter) {
  const bool isDigit = letter >= '0' && letter <= '9';
  switch (accepts) {
    // Judges single bytes. Without the cast, the bytes of letters beyond ASCII would be negative
    // where char is signed, and be dropped as line breaks and tabs are.
    case InputField::Accepts::Text: return static_cast<unsigned char>(letter) >= ' ';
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
  // Has to be read before Show, which places the label relative to it.
  restingAt_ = label->Get<Widget>().AnchoredPosition().x;
  Show();
}

// Neither maxLength nor accepts is applied here; they hold for what is typed or pasted.
void InputField::SetText(const std::string& to) {
  text = ValidUtf8(to);
  composed_.clear();
  cursor_ = anchor_ = LetterCount(text);
  Show();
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
}

void InputField::EndEdit() {
  if (!HasFocus()) return;
  if (!composed_.empty()) Insert(composed_);  // phones compose each word
  App::State<FocusedField>().field = nullptr;
  anchor_ = cursor_;
  Show();
  // A copy, because the listener may call SetText while it still holds the reference.
  const std::string written = text;
  ended_(written);
}

void InputField::OnDisable() {
  Control::OnDisable();
  EndEdit();
}

void InputField::OnPointerClick(const Pointer& pointer) {
  const Ref canvas = FindAbove<Canvas>();
  // While composing, the label also holds letters that are not in the text, so a place in its
  // layout would not be a place in the text.
  if (!IsInteractable() || !canvas || !composed_.empty()) return;
  Focus();
  const Vec2 point = label->Owner().ToLocal(canvas->ToWorld(pointer.position));
  MoveCursor(label->Layout().CharacterAt(point - label->UpperLeft()), false);
}

Rect InputField::ScreenPlace() const {
  const Ref canvas = FindAbove<Canvas>();
  if (!canvas) return {};
  const Rect own = Get<Widget>().LocalRect();
  const Vec2 from = canvas->ToScreen(Owner().ToWorld({own.x, own.y, 0}));
  const Vec2 to = canvas->ToScreen(Owner().ToWorld({own.Right(), own.Top(), 0}));
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// ---- Keys

void InputField::Compose(const std::string& soFar) {
  // Insert relies on this: with nothing composed, its empty string returns here and leaves the
  // selection for the new text to replace.
  if (soFar == composed_) return;
  if (cursor_ != anchor_) ReplaceSelection("");
  composed_ = soFar;
  Show();
}

void InputField::Insert(const std::string& given) {
  // EndEdit passes composed_ itself, which the next line clears, so the copy has to come first.
  const std::string typed = ValidUtf8(given);
  Compose("");
  std::string fitting;
  std::ranges::copy_if(
      typed, std::back_inserter(fitting), [this](char letter) { return Fits(accepts, letter); });
  // If no character is accepted, the selection stays instead of being deleted.
  if (!fitting.empty()) ReplaceSelection(fitting);
}

void InputField::PressKey(int key, bool withControl, bool withShift) {
  if (!composed_.empty()) return;  // the input method's own
  const int length = LetterCount(text);
  if (withControl && HasClipboard()) {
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
      // With nothing selected, the letter before the cursor gets selected and then removed: from
      // cursor 3, letters 2 to 3 go. At the start the clamp in MoveCursor leaves nothing to
      // remove.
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
  // Clamps to the present text, so a change of text has to be stored before the cursor moves.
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
  // These are references to the two members, not copies, so they change as soon as MoveCursor sets
  // the cursor.
  const auto [from, to] = std::minmax(cursor_, anchor_);
  if (maxLength > 0) {
    // The selected letters make room: with a limit of 5, 5 letters and 2 of them selected, 2 new
    // ones fit. It is negative when SetText has gone beyond the limit.
    const int room = maxLength - (LetterCount(text) - (to - from));
    by.resize(ByteOf(by, std::max(room, 0)));
  }
  const size_t start = ByteOf(text, from);
  std::string now = text;
  now.replace(start, ByteOf(text, to) - start, by);
  if (now == text) return;
  text = std::move(now);
  MoveCursor(from + LetterCount(by), false);
}

// ---- Its look

void InputField::LateUpdate() {
  if (cursor) {
    const double blinks = (App::Current().realNow - movedAt_) / 1.1;
    // Visible for the first 0.55 of every 1.1 seconds, counted from the last move, so it shows
    // right after a key.
    cursor->Owner().SetActive(HasFocus() && blinks - std::floor(blinks) < 0.5);
  }
}

void InputField::Show() {
  std::string shown = text;
  shown.insert(ByteOf(text, cursor_), composed_);
  label->SetText(shown);
  if (placeholder) placeholder->SetActive(shown.empty());

  // A long text moves left, so that its cursor stays in the field.
  Widget& line = label->Get<Widget>();
  const TextLayout& layout = label->Layout();
  const int end = cursor_ + LetterCount(composed_);
  const float cursorAt = layout.CursorPlace(end);
  const float room = line.Size().x;
  // With a room of 100 and the cursor at 130, the label goes 34 to the left and the cursor stands
  // 4 inside the right edge. Without the focus the line returns to its beginning.
  const float shift = HasFocus() ? std::max(0.0f, cursorAt - room + 4) : 0;
  line.SetAnchoredPosition({restingAt_ - shift, line.AnchoredPosition().y});

  if (cursor) cursor->SetAnchoredPosition({cursorAt, 0});
  if (selection) {
    const float from = layout.CursorPlace(anchor_);
    // Compared with the end of the composition, not with cursor_, so letters being composed are
    // marked like a selection.
    selection->Owner().SetActive(anchor_ != end);
    selection->SetAnchoredPosition({std::min(from, cursorAt), 0});
    selection->SetSize({std::abs(cursorAt - from), selection->Size().y});
  }
}
