/*
 * Runs the panels of components through ImGui and hands the result to the engine as one graphic on
 * an overlay canvas. Components join a list kept by the App. Step picks those that run and have
 * something to show, calls their OnPanels between NewFrame and Render, and leaves the draw data to
 * PanelsPicture, which turns it into meshes. The context and its canvas are made by the first Step
 * with something to show and dropped by the first without.
 */
#include "engine/Panels.h"

#include <SDL_keycode.h>
#include <imgui.h>
#include <imgui_internal.h>

#include <algorithm>
#include <mutex>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/DrawList.h"
#include "engine/Input.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"

class PanelList {
 public:
  std::vector<PanelEvents*> events;  // in the order of their creation, those of templates, too
};

namespace {

constexpr float fontPixels = 26;  // as the letters are stored

// The library knows one context at a time, for all threads.
std::mutex contextMutex;

// Keys as SDL names them, and as the library does.
constexpr std::pair<int, ImGuiKey_> keys[] = {{SDLK_TAB, ImGuiKey_Tab},
    {SDLK_LEFT, ImGuiKey_LeftArrow}, {SDLK_RIGHT, ImGuiKey_RightArrow}, {SDLK_UP, ImGuiKey_UpArrow},
    {SDLK_DOWN, ImGuiKey_DownArrow}, {SDLK_HOME, ImGuiKey_Home}, {SDLK_END, ImGuiKey_End},
    {SDLK_DELETE, ImGuiKey_Delete}, {SDLK_BACKSPACE, ImGuiKey_Backspace},
    {SDLK_RETURN, ImGuiKey_Enter}, {SDLK_ESCAPE, ImGuiKey_Escape}, {SDLK_a, ImGuiKey_A},
    {SDLK_c, ImGuiKey_C}, {SDLK_v, ImGuiKey_V}, {SDLK_x, ImGuiKey_X}, {SDLK_z, ImGuiKey_Z}};

// What the panels have come to in this frame, as part of an overlay canvas.
class PanelsPicture : public Graphic {
  COMPONENT(PanelsPicture, Graphic)

 public:
  void Draw(DrawList& list) override;

  std::shared_ptr<Texture> letters;
  const ImDrawData* data = nullptr;
};
DESCRIBE(PanelsPicture)

void PanelsPicture::Draw(DrawList& list) {
  if (!data) return;
  const Vec2 half = App::State<Screen>().size * 0.5f;
  // The library counts y downwards from the upper left corner, the canvas upwards from its middle:
  // on a screen of 800 by 600, (0, 0) becomes (-400, 300).
  const auto place = [half](float x, float y) { return Vec2(x, -y) + Vec2(-half.x, half.y); };
  std::vector<Vertex> vertices;
  for (const ImDrawList* part : std::span(data->CmdLists, data->CmdListsCount)) {
    vertices.clear();
    for (const ImDrawVert& vertex : part->VtxBuffer) {
      const ImVec4 color = ImGui::ColorConvertU32ToFloat4(vertex.col);
      vertices.push_back({.position = Vec3(place(vertex.pos.x, vertex.pos.y), 0),
          .pixel = Vec2(vertex.uv.x, vertex.uv.y) * Vec2(letters->Width(), letters->Height()),
          .color = {color.x, color.y, color.z, color.w}});
    }
    for (const ImDrawCmd& command : part->CmdBuffer) {
      const ImVec4& clip = command.ClipRect;
      // A clip is left, top, right, bottom, but PushClip gets the lower left corner and a size: on
      // a screen of 800 by 600, (100, 50, 300, 200) becomes (-300, 100) with 200 by 150.
      const Vec2 corner = place(clip.x, clip.w);
      list.PushClip({corner.x, corner.y, clip.z - clip.x, clip.w - clip.y});
      list.AddMesh(letters, vertices,
          {part->IdxBuffer.Data + command.IdxOffset, static_cast<size_t>(command.ElemCount)});
      list.PopClip();
    }
  }
}

}  // namespace

// Holds its own share of the list, so the destructor can still take itself out when the App's
// state is already gone.
PanelEvents::PanelEvents() : list_(App::State<std::shared_ptr<PanelList>>()) {
  if (!list_) list_ = App::State<std::shared_ptr<PanelList>>() = std::make_shared<PanelList>();
  list_->events.push_back(this);
}

PanelEvents::~PanelEvents() { std::erase(list_->events, this); }

struct Panels::Context {
  Context();
  ~Context();
  void Use() { ImGui::SetCurrentContext(context); }
  void TakeInput();
  void Show();

  ImGuiContext* context = nullptr;
  Ref<Canvas> canvas;
  Ref<PanelsPicture> picture;
};

Panels::Context::Context() : context(ImGui::CreateContext()) {
  Use();
  ImGuiIO& io = ImGui::GetIO();
  // Otherwise the library would keep the places of its windows in a file.
  io.IniFilename = nullptr;
  // KeysDown is indexed by the place in the table above, since SDL's codes for arrows and the like
  // are far larger than that array.
  for (int i = 0; i < static_cast<int>(std::size(keys)); ++i) io.KeyMap[keys[i].second] = i;
  ImFontConfig font;
  font.SizePixels = fontPixels;
  io.Fonts->AddFontDefault(&font);
  unsigned char* bytes = nullptr;
  Pixels letters;
  io.Fonts->GetTexDataAsRGBA32(&bytes, &letters.width, &letters.height);
  letters.bytes.assign(bytes, bytes + 4 * letters.width * letters.height);

  SceneObject& object = SceneObject::Create("Panels", &WorldRoot());
  canvas = object.Add<Canvas>();
  canvas->SetMode(Canvas::Mode::Overlay);
  canvas->sortingLayer = SortingLayer::Front;
  canvas->order = 1000000;
  picture = object.Add<PanelsPicture>();
  picture->letters = Texture::FromPixels(std::move(letters));
}

Panels::Context::~Context() {
  // The object may have been destroyed already; then the reference reads as missing.
  if (canvas) canvas->Owner().Destroy();
  const std::lock_guard lock(contextMutex);
  ImGui::DestroyContext(context);
}

void Panels::Context::Show() {
  if (!picture) return;
  // One unit of the canvas is one pixel of the screen, also after the screen has changed its size;
  // PanelsPicture::Draw counts on this.
  canvas->SetReferenceSize(App::State<Screen>().size);
  picture->data = ImGui::GetDrawData();
}

void Panels::Context::TakeInput() {
  const Input& input = App::State<Input>();
  ImGuiIO& io = ImGui::GetIO();
  const Vec2 screen = App::State<Screen>().size;
  io.DisplaySize = {screen.x, screen.y};
  // A height of 1040 gives 0.025 * 1040 / 26 = 1; at 2080 the stored letters are shown twice as
  // large.
  io.FontGlobalScale = 0.025f * screen.y / fontPixels;
  // The library demands a time above zero.
  io.DeltaTime = std::max(App::Current().realFrameTime, 0.0001f);

  const std::span<const Touch> touches = input.Touches();
  const Vec2 pointer = touches.empty() ? input.MousePosition() : touches.front().position;
  io.MousePos = {pointer.x, screen.y - pointer.y};
  // Only the first touch presses. Without one the button is up, and the mouse merely points.
  io.MouseDown[0] = !touches.empty() && touches.front().phase < TouchPhase::Ended;
  io.MouseWheel = input.Scrolled().y;

  for (const InputEvent& event : input.Keys()) {
    if (event.kind == InputEvent::Kind::Text) io.AddInputCharactersUTF8(event.text.c_str());
    const bool isDown = event.kind == InputEvent::Kind::KeyDown;
    for (size_t i = 0; i < std::size(keys); ++i) {
      if (keys[i].first == event.key) io.KeysDown[i] = isDown;
    }
    if (event.key == SDLK_LCTRL || event.key == SDLK_RCTRL) io.KeyCtrl = isDown;
    if (event.key == SDLK_LSHIFT || event.key == SDLK_RSHIFT) io.KeyShift = isDown;
  }
}

Panels::Panels() = default;
Panels::~Panels() = default;

void Panels::Step() {
  const auto list = App::State<std::shared_ptr<PanelList>>();
  std::vector<Ref<Component>> shown;
  // The conditional yields a copy, so a HasPanels that creates further panels does not disturb the
  // loop.
  for (PanelEvents* events : list ? list->events : std::vector<PanelEvents*>()) {
    Component& component = dynamic_cast<Component&>(*events);
    if (component.IsRunning() && events->HasPanels()) shown.push_back(component);
  }
  if (shown.empty()) {
    // This comes before the lock, since the context's destructor takes the same mutex and would
    // otherwise wait for its own thread.
    context_.reset();
    return;
  }

  const std::lock_guard lock(contextMutex);
  if (!context_) context_ = std::make_unique<Context>();
  context_->Use();
  context_->TakeInput();
  ImGui::NewFrame();
  for (const Ref<Component>& component : shown) {
    // The OnPanels of an earlier one may have destroyed this component.
    if (!component) continue;
    Guarded(*component, [&] { dynamic_cast<PanelEvents&>(*component).OnPanels(); });
    ImGui::ErrorCheckEndFrameRecover(nullptr);  // closes what an exception has left open
  }
  ImGui::Render();
  context_->Show();
}

// Reads the windows straight from this App's context, so it needs neither the lock nor a current
// context. Windows that take no mouse input let the point through.
bool Panels::Covers(Vec2 screenPoint) const {
  if (!context_) return false;
  const ImVec2 point(screenPoint.x, App::State<Screen>().size.y - screenPoint.y);
  return std::ranges::any_of(context_->context->Windows, [point](const ImGuiWindow* window) {
    return window->WasActive && !window->Hidden &&
           !(window->Flags & ImGuiWindowFlags_NoMouseInputs) && window->Rect().Contains(point);
  });
}

bool Panels::WantsKeys() const { return context_ && context_->context->IO.WantTextInput; }
