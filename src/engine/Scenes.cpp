/*
 * Keeps the loaded scenes side by side under one world root. Load copies a template's tree in one
 * go, while LoadInBackground only queues a request, which Step carries at most one stage further
 * at each call. Both end in Start, which hangs the tree into the world, lists it and wakes it. A
 * change of the active scene goes through MakeActive, which tells the listeners.
 */
#include "engine/Scenes.h"

#include <algorithm>

#include "engine/Log.h"

Scenes::Scenes() = default;

SceneObject& WorldRoot() { return App::State<Scenes>().World(); }

SceneObject& Scenes::World() const { return *App::Current().root_; }

SceneObject& Scenes::ActiveRoot() const { return active_ ? *active_ : World(); }

const std::string& Scenes::ActiveName() const {
  static const std::string none;
  return active_ ? active_->name : none;
}

SceneObject* Scenes::Root(std::string_view name) const {
  for (const Ref<SceneObject>& scene : loaded_) {
    // A root destroyed without Unload leaves a dead reference in the list, which is passed over.
    // Of two scenes with the same name, the one started earlier is found.
    if (scene && scene->name == name) return scene.Get();
  }
  return nullptr;
}

bool Scenes::IsSceneRoot(const SceneObject& object) const {
  return std::ranges::any_of(
      loaded_, [&object](const Ref<SceneObject>& scene) { return scene.Get() == &object; });
}

bool Scenes::IsLoaded(std::string_view name) const { return Root(name); }

void Scenes::Load(const std::string& name) {
  auto root = App::State<Content>().Get<SceneTemplate>(name).tree->CopyTree();
  root->name = name;
  Start(std::move(root));
}

// The scene is listed, and active if none was, before anything in it wakes, so that objects made
// without a parent during waking have a scene to stand in.
void Scenes::Start(std::unique_ptr<SceneObject> scene) {
  SceneObject& root = World().Adopt(std::move(scene));
  loaded_.push_back(root);
  if (!active_) MakeActive(&root);
  root.TellAttached();
  root.Wake();
}

void Scenes::Unload(const std::string& name) {
  SceneObject* root = Root(name);
  if (!root) throw std::logic_error("The scene " + name + " is not loaded");
  const bool wasActive = active_ == Ref(root);
  // Taken out first, so that back() below can't be the scene that leaves. Listeners are told while
  // its root still lives.
  std::erase(loaded_, Ref(root));
  if (wasActive) MakeActive(loaded_.empty() ? nullptr : loaded_.back().Get());
  root->Destroy();
}

void Scenes::SetActive(const std::string& name) {
  SceneObject* root = Root(name);
  if (!root) throw std::logic_error("The scene " + name + " is not loaded");
  MakeActive(root);
}

void Scenes::MakeActive(SceneObject* root) {
  if (active_ && active_.Get() == root) return;
  const std::string former = ActiveName();
  active_ = root;
  const std::string name = ActiveName();
  // Runs over a copy, since a listener that adds another would invalidate the loop.
  for (const auto& listener : std::vector(activeListeners_)) listener(former, name);
}

void Scenes::OnActiveChanged(Callback<const std::string&, const std::string&> listener) {
  activeListeners_.push_back(std::move(listener));
}

// ---- In the background

std::shared_ptr<SceneLoad> Scenes::LoadInBackground(
    const std::string& name, bool activateWhenReady) {
  auto load = std::make_shared<SceneLoad>();
  load->name_ = name;
  load->mayActivate_ = activateWhenReady;
  loading_.push_back(load);
  return load;
}

void Scenes::Step() {
  const auto loading = loading_;  // an activated scene may begin to load another
  for (const auto& load : loading) {
    try {
      GoOnWith(*load);
    } catch (const std::exception& error) {
      load->failed_ = true;
      LogError("The scene " + load->name_ + " can't be loaded: " + error.what());
    }
  }
  std::erase_if(loading_, [](const auto& load) { return load->activated_ || load->failed_; });
}

// A step each: reading the file, making the objects, waking them.
void Scenes::GoOnWith(SceneLoad& load) {
  if (load.activated_ || load.failed_) return;
  if (!load.template_) {
    load.template_ = App::State<Content>().Get<SceneTemplate>(load.name_);
    load.progress_ = 0.5f;
  } else if (!load.root_) {
    load.root_ = load.template_->tree->CopyTree();
    load.root_->name = load.name_;
    load.progress_ = 0.9f;
    // Without leave to activate, the load rests here at 0.9 until Activate() is called.
    load.ready_ = true;
  } else if (load.mayActivate_) {
    // Set before Start, which wakes the scene's code: another pass over this load then returns at
    // once instead of starting a root already moved away.
    load.activated_ = true;
    load.progress_ = 1;
    Start(std::move(load.root_));
  }
}
