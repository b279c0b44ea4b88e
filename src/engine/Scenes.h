#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Routine.h"

// A scene being loaded, a stretch a frame. It is ready when all its objects are there, asleep, and
// begins to run when it is activated.
class SceneLoad {
 public:
  float Progress() const { return progress_; }  // 0 to 1; 1 when activated
  bool IsReady() const { return ready_; }
  bool IsActivated() const { return activated_; }
  bool HasFailed() const { return failed_; }
  void Activate() { mayActivate_ = true; }  // now, or as soon as it is ready

  // co_await load->Done();
  Wait Done() const {
    return Until([this] { return activated_ || failed_; });
  }

 private:
  friend class Scenes;
  std::string name_;
  Ref<SceneTemplate> template_;
  std::unique_ptr<SceneObject> root_;
  float progress_ = 0;
  bool ready_ = false, activated_ = false, failed_ = false, mayActivate_ = false;
};

// What is loaded, side by side. New objects without a parent stand in the active scene.
class Scenes {
 public:
  Scenes();

  void Load(const std::string& name);  // at once, beside the others; it becomes active if none was
  std::shared_ptr<SceneLoad> LoadInBackground(
      const std::string& name, bool activateWhenReady = true);
  void Unload(const std::string& name);  // when the active one goes, another becomes active
  bool IsLoaded(std::string_view name) const;

  const std::string& ActiveName() const;  // "" while no scene is loaded
  void SetActive(const std::string& name);
  SceneObject& ActiveRoot() const;
  bool IsSceneRoot(const SceneObject& object) const;
  SceneObject& World() const;  // above all scenes; what stands beside them is kept

  // Told after the fact, with the former and the new active scene's name.
  void OnActiveChanged(Callback<const std::string&, const std::string&> listener);

  void Step();  // goes on with what loads in the background

 private:
  SceneObject* Root(std::string_view name) const;
  void Start(std::unique_ptr<SceneObject> root);
  void MakeActive(SceneObject* root);
  void GoOnWith(SceneLoad& load);

  std::vector<Ref<SceneObject>> loaded_;
  Ref<SceneObject> active_;
  std::vector<std::shared_ptr<SceneLoad>> loading_;
  std::vector<Callback<const std::string&, const std::string&>> activeListeners_;
};
