#include "data/event_dao.h"

#include "data/sqlite_database.h"

namespace game {

EventDAO::EventDAO()
    : GenericDao("Events", GivenId,
                 {{"type", "INTEGER", &EventEntity::Type},
                  {"endTime", "INTEGER", &EventEntity::EndTime},
                  {"minLevel", "INTEGER", &EventEntity::MinLevel},
                  {"maxLevel", "INTEGER", &EventEntity::MaxLevel},
                  {"filter", "INTEGER", &EventEntity::Filter},
                  {"version", "INTEGER", &EventEntity::Version},
                  {"eligible", "INTEGER", &EventEntity::Eligible},
                  {"data", "TEXT", &EventEntity::Data}}) {}

}  // namespace game
