#include "services/HelpshiftManager.h"

#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(HelpshiftManager, SetPayer, OnInitilized)

void HelpshiftManager::SetPayer(InitialData& data) { isPayer = data->ispayer(); }
