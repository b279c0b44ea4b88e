#pragma once

#include <string>
#include <vector>

#include "engine/Action.h"
#include "engine/Describe.h"

class DialogueStateConnector;

namespace DialogueEngine {

class DialogTraverser;

// A place on the stage. Those with a 1 stand in front.
enum class Side { Left1, Right1, Left2, Right2 };
NAMES(Side, Left1, Right1, Left2, Right2)

enum class Movement { Show, Hide };
NAMES(Movement, Show, Hide)

// Called when a node has done its work, with the place of the edge that the dialogue follows.
using Completion = Callback<int>;

// What a node of a dialogue does. Each kind is a class that names the fields which files may set;
// its name is what stands in their "$type". This one does nothing, and goes on.
//
// The files are content that others write: classes and fields keep the names that stand in them.
class Action : public ::Object {
  COMPONENT(Action, ::Object)

 public:
  virtual void Init(DialogTraverser& traverser);
  virtual void Preform(Completion completion) { completion(0); }
  virtual std::string GetCharacterNeeded() const { return {}; }  // who has to be there for it
  virtual void OnClick() {}                                      // the player taps on the stage
  virtual bool WaitsForClick() const { return false; }           // the stage shows "Next"
  virtual std::vector<std::string> ExportData() const { return {}; }  // texts to translate

  std::string Name() const override;  // "play, node 3 (SpeakAction)"

 protected:
  DialogueStateConnector& Stage() const;
  std::string Translated(const std::string& fallback) const;  // this node's text
  std::string Spoken(const std::string& fallback) const;      // the same, unless stories are raw

  Ref<DialogTraverser> dialog;
};

// A node that starts something, and goes on at once.
class QuickAction : public Action {
  COMPONENT(QuickAction, Action)

 public:
  void Preform(Completion completion) final {
    Play();
    completion(0);
  }

 private:
  virtual void Play() {}
};

// A node that ends when the player has tapped.
class ClickedAction : public Action {
  COMPONENT(ClickedAction, Action)

 public:
  void Preform(Completion completion) override { onFinish = std::move(completion); }
  void OnClick() override { onFinish(0); }
  bool WaitsForClick() const override { return true; }

 protected:
  Completion onFinish;
};

}  // namespace DialogueEngine
