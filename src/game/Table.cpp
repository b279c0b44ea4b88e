#include "game/Table.h"

#include "engine/Camera.h"
#include "presentation/CameraManager.h"

DESCRIBE(Table)

void Table::OnCreate() {
  const float scale = CameraManager::GetAdjustedScale();
  Owner().scale = {scale, scale, 1};
  Owner().position.y = -Camera::Main().orthographicSize * (1 - scale);
}
