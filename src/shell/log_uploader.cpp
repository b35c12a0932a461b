#include "shell/log_uploader.h"

#include "engine/files.h"
#include "engine/http.h"
#include "shell/guid.h"

namespace game {

void LogUploader::Upload(const std::string& path, const std::string& crmId,
                         std::function<void(bool, const std::string&)> afterUpload) const {
  const std::string name = NewGuid() + ".zip";
  const auto log = engine::Files::Current().Read(path);
  const auto report = [name, afterUpload](bool ok) {
    if (afterUpload) afterUpload(ok, name);
  };
  if (!log) return report(false);
  engine::Http::Current().Send(
      {.Url = _uploadUrl,
       .Method = engine::HttpRequest::Kind::Post,
       .Fields = {{"filename", name}, {"crmId", crmId}, {"log", *log, path, "text/plain"}},
       .Timeout = UploadTimeout,
       .OnDone = [report](const engine::HttpResponse& response) { report(response.IsSuccess()); }});
}

}  // namespace game
