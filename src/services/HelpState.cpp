/*
 * Fills the help list from top to bottom: for each group a heading, then a slot for each entry
 * that has both its texts. The model gives the number of groups and the icon names, while the
 * texts are found by keys built from the group and slot numbers, which count from 1.
 */
#include "services/HelpState.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "model/HelpModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"

DESCRIBE(HelpGroupBehaviour, itemTitle)
DESCRIBE(HelpSlotBehaviour, itemImage, itemTitle, itemDescription, margin)
DESCRIBE(HelpStateConnector, list, scroll, groupTemplate, slotTemplate, ResetScrollbar)
DESCRIBE(HelpState)

void HelpSlotBehaviour::Show(
    const std::string& icon, const std::string& title, const std::string& description) {
  // An unknown icon leaves the template's own picture.
  if (Picture::Exists(icon)) itemImage->SetPicture(icon);
  itemTitle->SetText(title);
  itemDescription->SetText(description);

  Widget& slot = Get<Widget>();
  const float texts = itemTitle->Get<Widget>().Size().y + itemDescription->Get<Widget>().Size().y;
  // The slot only grows: texts of 30 and 80 with a margin of 5 need 120, so a height of 100
  // becomes 120 and one of 150 stays.
  slot.SetSize({slot.Size().x, std::max(slot.Size().y, texts + 2 * margin)});
}

void HelpStateConnector::ShowGroup(int group, const HelpModule& model) {
  groupTemplate->Instantiate(&*list).Get<HelpGroupBehaviour>().itemTitle->SetText(
      Translate(fmt::format("help.group.{}.title", group)));

  for (int slot = 1; slot <= HelpModule::MAXIMUM_NUMBER_OF_SLOTS_PER_GROUP; ++slot) {
    const std::string key = fmt::format("help.group.{}.slot.{}.", group, slot);
    const std::string title = Translate(key + "title");
    const std::string description = Translate(key + "description");
    // Goes on rather than stops, so a gap in the numbering doesn't hide later entries.
    if (title.empty() || description.empty()) continue;
    slotTemplate->Instantiate(&*list).Get<HelpSlotBehaviour>().Show(
        model.GetSlotIconName(group, slot), title, description);
  }
}

void HelpStateConnector::ResetScrollbar() { scroll->ScrollToTop(); }

void HelpState::Fill(HelpStateConnector& ui) {
  const HelpModule& model = *ModelManager::GetModule<HelpModule>();
  const int groups = std::min(model.GetGroupAmount(), HelpModule::MAXIMUM_NUMBER_OF_GROUPS);
  for (int group = 1; group <= groups; ++group) ui.ShowGroup(group, model);
}
