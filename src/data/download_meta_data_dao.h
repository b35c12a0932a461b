// Table that records the progress of downloads.
#pragma once

#include "data/generic_dao.h"

namespace game {

enum class DownloadStatus { SizeKnown, Started, Complete };

struct DownloadMetaData : Entity {
  std::string ContentUrl;
  int64_t DownloadSize = 0;    // of the whole content, in bytes
  int64_t DownloadedSize = 0;  // written so far
  std::string Version;
  std::string Purpose;
  int Status = 0;          // a DownloadStatus
  std::string LastUpdate;  // Unix time in seconds
};

// The table "download_metadata", with one row per purpose.
class DownloadMetaDataDao : public GenericDao<DownloadMetaData> {
 public:
  DownloadMetaDataDao();
  std::optional<DownloadMetaData> FindByPurpose(std::string_view purpose) const;
  // Stores the row and sets its LastUpdate to the current time.
  void Save(DownloadMetaData& row);
};

}  // namespace game
