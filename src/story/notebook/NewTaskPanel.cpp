/*
 * Announces a new task on a page, then sends its picture flying to the notebook's button. Show
 * keeps the panel to fly to, ShowIcon takes it over and starts the flight, and the end of that
 * flight bumps the panel and destroys the icon. Meanwhile Update hides the flying icon as soon as
 * the garden is no longer on top.
 */
#include "story/notebook/NewTaskPanel.h"

#include "engine/Animator.h"
#include "engine/CanvasGroup.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/Manager.h"
#include "model/TranslationsManager.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/notebook/QuestPanel.h"

DESCRIBE(NewTaskPanel, title, newTaskText, image, iconTemplate, ShowIcon)

void NewTaskPanel::OnCreate() { Get<CanvasGroup>().alpha = 0; }

void NewTaskPanel::Show(const TaskConfig& config, Ref<QuestPanel> notebook) {
  target = notebook;
  title->SetText(config.Title());
  newTaskText->SetText(Translate("new.task"));
  image->SetPicture(config.taskSprite);
  Get<Animator>().Trigger("Show");
  Manager::Get<AudioManager>()->PlaySound("mains_quest_new");
}

void NewTaskPanel::ShowIcon() {
  // Taking the target out allows one flight at most for each Show; without a notebook nothing
  // flies.
  const Ref<QuestPanel> notebook = std::exchange(target, nullptr);
  if (!notebook) return;
  isIconHidding = false;
  icon = iconTemplate->Instantiate(Owner().Parent());
  icon->SetWorldPosition(image->Owner().WorldPosition());
  icon->At("Icon")->Get<Image>().SetPicture(image->picture);
  icon->Get<Animator>().Play("Fly");
  Manager::Get<TweeningManager>()->MoveTaskIcon(
      *icon, notebook->Owner().WorldPosition(), Do([this, notebook] {
        if (notebook) notebook->BumpPanel();
        icon->Destroy();
      }));
}

void NewTaskPanel::Update() {
  if (!icon || isIconHidding || GardenManager::IsOnTop()) return;
  // Keeps the clip from starting anew every frame; ShowIcon clears it for the next icon.
  isIconHidding = true;
  icon->Get<Animator>().Play("Hide");
}

void NewTaskPanel::Hide() { Get<Animator>().Trigger("Hide"); }
