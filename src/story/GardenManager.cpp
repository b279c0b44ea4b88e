#include "story/GardenManager.h"

#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(GardenManager, SetGarden, OnInit)

void GardenManager::SetGarden(InitialData& data) {
  currentGarden = data->currentgarden();
  currnetBackgroundIndex = data->currentgardenbgindex();
  gardens = data->gardensdata();
}
