#include "story/NotebookManager.h"

#include <algorithm>

#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(NotebookManager, firstDay, SetNotebook, OnInit)

void NotebookManager::SetNotebook(InitialData& data) {
  avaliableTasks.assign(data->availabletasks().begin(), data->availabletasks().end());
  currentEpisode = data->currentepisode();
}

bool NotebookManager::IsTaskAvaliable(const std::string& id) const {
  return std::ranges::find(avaliableTasks, id) != avaliableTasks.end();
}
