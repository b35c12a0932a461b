#include "data/game_play_crash.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"

namespace game {

void SetGamePlayCrash() { SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyGamePlayCrash, "1"); }

void ResetGamePlayCrash() { SimpleDbPropertyDao::Instance()->DeleteByKey(KeyGamePlayCrash); }

bool HasGamePlayCrash() { return SimpleDbPropertyDao::Instance()->KeyExists(KeyGamePlayCrash); }

}  // namespace game
