#include "shell/log_uploader.h"

#include "engine/files.h"
#include "engine/http.h"
#include "shell/guid.h"

namespace game {

void LogUploader::Upload(const std::string& path, const std::string& crmId,
                         std::function<void(bool, const std::string&)> afterUpload) const {
  const std::string name = NewGuid() + ".zip";
  const auto log = engine::Files::Current().Read(path);
  const auto tell = [name, afterUpload](bool ok) {
    if (afterUpload) afterUpload(ok, name);
  };
  if (!log) return tell(false);
  engine::Http::Current().Send(
      {.Url = _uploadUrl,
       .Method = engine::HttpRequest::Kind::Post,
       .Fields = {{"filename", name}, {"crmId", crmId}, {"log", *log, path, "text/plain"}},
       .Timeout = UploadTimeout,
       .OnDone = [tell](const engine::HttpResponse& response) { tell(response.Good()); }});
}

}  // namespace game
