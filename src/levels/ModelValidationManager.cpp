#include "levels/ModelValidationManager.h"

DESCRIBE(ModelValidationManager, OnInit)
