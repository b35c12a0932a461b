// Lives that were received and not taken yet.
#pragma once

#include <string>
#include <string_view>

#include "data/generic_dao.h"
#include "engine/per_run.h"

namespace game {

// One life.
struct InboxEntity : Entity {
  std::string From;       // the sender's name
  std::string MessageId;  // the server's, or a time for lives of the daily bonus
  int64_t FromId = 0;     // the sender, or the number of a life of the daily bonus
  int Type = 0;
};

// The table "InboxEntries". It follows its account: a file keeps it while another account is active.
class InboxDAO : public GenericDao<InboxEntity>, public engine::RunService<InboxDAO> {
 public:
  static constexpr int ASK_LIVES_TYPE = 0;          // from a team mate
  static constexpr int DAILY_BONUS_LIVES_TYPE = 1;  // from the daily bonus
  // With that many lives here, team mates can't be asked for more.
  static constexpr int INBOX_LIVES_SOFT_LIMIT = 10;

  InboxDAO();

  // Adds a life; false when that message of that sender is there already.
  bool AddEntry(std::string from, std::string messageId, int64_t fromId, int type);
  void RemoveEntry(int64_t id) { DeleteEntity(id); }
  // The oldest first.
  std::vector<InboxEntity> GetAllEntries() const { return Find("order by id"); }
  int GetCount() const { return CountAll(); }
  int GetCountByType(int type) const { return Rows().Count("where type = ?", {type}); }

  // Keeps all lives in the file of that account, or removes the file when there are none. What fails is
  // logged.
  void SaveToFile(std::string_view userId) const;
  // Puts back the lives that are kept for that account. A broken file is logged and changes nothing.
  void LoadFromFile(std::string_view userId);
  void Reset() { RemoveAll(); }
};

}  // namespace game
