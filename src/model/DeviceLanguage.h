#pragma once

#include "rules/Languages.h"

rules::LanguageId DeviceLanguage();  // the one that its owner has set
