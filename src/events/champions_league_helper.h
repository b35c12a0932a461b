// Moved: include league/champions_league_helper.h.
#pragma once

#include "league/champions_league_helper.h"
