// Lives that the player has received but not used yet.
#pragma once

#include <string>
#include <string_view>

#include "data/generic_dao.h"
#include "engine/per_run.h"

namespace game {

// A life in the inbox.
struct InboxEntity : Entity {
  std::string From;       // the sender's name
  std::string MessageId;  // from the server; for lives from the daily bonus, the time when they were won
  int64_t FromId = 0;     // the sender; for lives from the daily bonus, their index
  int Type = 0;
};

// The table "InboxEntries": the inbox of the current account, with one row per received life. The inboxes of
// other accounts are saved in files.
class InboxDAO : public GenericDao<InboxEntity>, public engine::RunService<InboxDAO> {
 public:
  static constexpr int ASK_LIVES_TYPE = 0;          // from a team mate
  static constexpr int DAILY_BONUS_LIVES_TYPE = 1;  // from the daily bonus
  // The player can't ask the team for more lives while the inbox contains this many.
  static constexpr int INBOX_LIVES_SOFT_LIMIT = 10;

  InboxDAO();

  // Adds an entry for a received life. Returns false if there is already one with the same message id and
  // sender.
  bool AddEntry(std::string from, std::string messageId, int64_t fromId, int type);
  void RemoveEntry(int64_t id) { DeleteEntity(id); }
  // Returns all entries, oldest first.
  std::vector<InboxEntity> GetAllEntries() const { return Find("order by id"); }
  int GetCount() const { return CountAll(); }
  int GetCountByType(int type) const { return Rows().Count("where type = ?", {type}); }

  // Saves the inbox in the file of the account `userId`, or deletes the file if the inbox is empty. Returns
  // false if that fails.
  bool SaveToFile(std::string_view userId) const;
  // Adds the lives from the file of the account `userId`. An invalid file is logged and ignored. Call Reset
  // first if the inbox belongs to another account.
  void LoadFromFile(std::string_view userId);
  void Reset() { RemoveAll(); }
};

}  // namespace game
