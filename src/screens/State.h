#pragma once

#include <memory>
#include <string>

#include "engine/Component.h"
#include "engine/TypeName.h"

enum class UIStateCanvas { OverlayCanvas, GardenCanvas, Canvas, DialogueCanvas };
NAMES(UIStateCanvas, OverlayCanvas, GardenCanvas, Canvas, DialogueCanvas)

// What a screen is opened with; screens derive their own.
struct StartParameter {
  explicit StartParameter(
      UIStateCanvas canvas = UIStateCanvas::Canvas, bool openedAutomatically = false)
      : canvas(canvas), openedAutomatically(openedAutomatically) {}
  virtual ~StartParameter() = default;

  UIStateCanvas canvas;
  bool openedAutomatically;
};
using StartParameterPtr = std::shared_ptr<StartParameter>;

// A screen or popup. It is open while it lies on the StateMachineManager's stack.
class State : public Component {
  COMPONENT(State, Component)

 public:
  virtual void StartState(StartParameterPtr) = 0;  // it opens; the parameter may be null
  virtual void UpdateState() = 0;                  // each frame while it is on top
  virtual void FreezeState() = 0;                  // another one opens above it
  virtual void UnfreezeState() = 0;                // it is on top again
  virtual void FinishState() = 0;                  // it closes
  virtual void RemoveLayout() {}                   // the last step, whatever went wrong before
  virtual void PrepareState() {}                   // reads ahead of time what it needs

  // What `game --screen NAME` opens it with: as it could look in a game, with what lies behind it.
  virtual StartParameterPtr Sample() { return nullptr; }
};

// Which screens are meant: those of a type, of its subclasses, or of an interface. A screen of a
// room above is named: screens.PushState("ShopState").
class StateType {
 public:
  StateType() = default;  // none
  StateType(const Type& type) : type_(&type), name_(type.name) {}
  StateType(const char* typeName) : type_(Type::ByName(typeName)), name_(typeName) {}

  template <class T>
  static StateType Of() {
    if constexpr (std::is_base_of_v<State, T>) {
      return StateType(T::type);
    } else {
      return StateType(TypeName<T>(),
          [](const State& state) { return dynamic_cast<const T*>(&state) != nullptr; });
    }
  }

  bool Matches(const State& state) const {
    return type_ ? state.GetType().Is(*type_) : implements_ && implements_(state);
  }
  bool IsExactly(const State& state) const { return &state.GetType() == type_; }
  const Type* Exact() const { return type_; }  // null for an interface, and for an unknown name
  const std::string& Name() const { return name_; }

 private:
  StateType(std::string name, bool (*implements)(const State&))
      : implements_(implements), name_(std::move(name)) {}

  const Type* type_ = nullptr;
  bool (*implements_)(const State&) = nullptr;
  std::string name_;
};

// Content names them, too.
inline void Read(Reader& reader, StateType& screens) {
  screens = StateType(ReadText(reader).c_str());
  const Type* type = screens.Exact();
  if (!type || !type->Is(State::type)) Fail(reader, "there is no screen '" + screens.Name() + "'");
}
inline void Write(Writer& writer, const StateType& screens) { Write(writer, screens.Name()); }
