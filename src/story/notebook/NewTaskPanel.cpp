#include "story/notebook/NewTaskPanel.h"

#include "engine/Animator.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/Manager.h"
#include "model/TranslationsManager.h"
#include "sound/AudioManager.h"
#include "story/EpisodeConfig.h"

DESCRIBE(NewTaskPanel, title, newTaskText, image)

void NewTaskPanel::OnCreate() { Get<CanvasGroup>().alpha = 0; }

void NewTaskPanel::Show(const TaskConfig& config) {
  title->SetText(config.Title());
  newTaskText->SetText(Translate("new.task"));
  image->SetPicture(config.taskSprite);
  Get<Animator>().Trigger("Show");
  Manager::Get<AudioManager>()->PlaySound("mains_quest_new");
}

void NewTaskPanel::Hide() { Get<Animator>().Trigger("Hide"); }
