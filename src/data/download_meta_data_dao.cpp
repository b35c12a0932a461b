#include "data/download_meta_data_dao.h"

#include "engine/clock.h"

namespace game {

DownloadMetaDataDao::DownloadMetaDataDao()
    : GenericDao("download_metadata", "INTEGER PRIMARY KEY AUTOINCREMENT UNIQUE",
                 {{"content_url", "TEXT", &DownloadMetaData::ContentUrl},
                  {"download_size", "INTEGER NOT NULL", &DownloadMetaData::DownloadSize},
                  {"downloaded_size", "INTEGER NOT NULL", &DownloadMetaData::DownloadedSize},
                  {"version", "TEXT", &DownloadMetaData::Version},
                  {"purpose", "TEXT NOT NULL UNIQUE", &DownloadMetaData::Purpose},
                  {"status", "INTEGER NOT NULL", &DownloadMetaData::Status},
                  {"last_update", "TEXT NOT NULL", &DownloadMetaData::LastUpdate}}) {}

std::optional<DownloadMetaData> DownloadMetaDataDao::FindByPurpose(std::string_view purpose) const {
  return FindFirst("where purpose = ?", {purpose});
}

void DownloadMetaDataDao::Save(DownloadMetaData& row) {
  row.LastUpdate = std::to_string(engine::Clock::Current().UtcSeconds());
  CreateOrUpdate(row);
}

}  // namespace game
