/*
 * Lets the player pick one of several strings from a list that opens over the canvas. Open copies
 * the hidden row for each option, moves the list from the dropdown to the canvas and shows it;
 * Close undoes this. Both take a filled rows_ as the sign that it is open. A tap on a row goes
 * through Close to SetValue, which updates the label and tells the listener.
 */
#include "engine/Dropdown.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Text.h"

DESCRIBE(Dropdown, options, value, label, list, row, Open, Close)
OPTIONAL(Dropdown, label)

void Dropdown::Validate() const {
  if (!list || !row) throw std::runtime_error("needs a list that opens, and a row for each option");
}

void Dropdown::OnCreate() {
  list->SetActive(false);
  row->SetActive(false);
  Show();
}

void Dropdown::SetOptions(std::vector<std::string> to) {
  Close();
  options = std::move(to);
  // Set directly and not through SetValue, so the listener isn't told.
  value = 0;
  Show();
}

void Dropdown::SetValue(int to) {
  // Without options the upper bound is held at 0. With three options, 7 becomes 2.
  to = std::clamp(to, 0, std::max(0, static_cast<int>(options.size()) - 1));
  if (value == to) return;
  value = to;
  Show();
  listener_(value);
}

void Dropdown::SetListener(Callback<int> listener) { listener_ = std::move(listener); }

void Dropdown::Show() {
  if (label) label->SetText(value < static_cast<int>(options.size()) ? options[value] : "");
}

void Dropdown::OnPointerClick(const Pointer&) {
  if (IsInteractable()) Open();
}

void Dropdown::Open() {
  if (!rows_.empty()) return;
  for (int i = 0; i < static_cast<int>(options.size()); ++i) {
    SceneObject& option = row->Instantiate(row->Parent());
    option.FindBelow<Text>(true)->SetText(options[i]);
    option.Get<Button>().SetListener(Do([this, i] {
      // Closed first, so that the listener called by SetValue finds the rows gone.
      Close();
      SetValue(i);
    }));
    option.SetActive(true);
    rows_.push_back(option);
  }
  // It lies before everything on the canvas, as large and where it was.
  Widget& widget = list->Get<Widget>();
  // Saved before SetAnchors overwrites them; Close puts them back.
  listAnchors_ = widget.GetAnchors();
  listOffsetMin_ = widget.OffsetMin();
  listOffsetMax_ = widget.OffsetMax();
  const Vec2 size = widget.Size();
  const Vec3 place = list->WorldPosition();
  const Canvas& canvas = *FindAbove<Canvas>();
  list->SetParent(&canvas.Owner(), SceneObject::Placement::KeepWorld);
  widget.SetAnchors({});
  widget.SetSize(size);
  list->SetWorldPosition(place);
  // Without room below, it opens above.
  const auto heightOf = [&canvas](const Widget& part) {
    return canvas.Owner().ToLocal(part.WorldCenter()).y;
  };
  // Heights count from the canvas's middle. Mirrors the list about the dropdown's centre: with
  // centres at -275 and -200 it rises by 150, to -125.
  if (list->position.y + widget.LocalRect().y < -canvas.Size().y / 2) {
    list->position.y += 2 * (heightOf(Get<Widget>()) - heightOf(widget));
  }
  list->SetActive(true);
}

void Dropdown::Close() {
  if (rows_.empty()) return;
  for (const Ref<SceneObject>& option : std::exchange(rows_, {})) {
    if (option) option->Destroy();
  }
  list->SetActive(false);
  list->SetParent(&Owner(), SceneObject::Placement::KeepWorld);
  if (!list) return;  // it has come home to an object that goes
  list->Get<Widget>().SetAnchors(listAnchors_);
  list->Get<Widget>().SetOffsets(listOffsetMin_, listOffsetMax_);
}

void Dropdown::OnDisable() {
  Control::OnDisable();
  Close();
}

// An open list hangs below the canvas, so it wouldn't go with the dropdown.
void Dropdown::OnDestroy() {
  if (list && !list->IsBelow(Owner())) list->Destroy();
}
