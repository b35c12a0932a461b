#include "shell/log_uploader.h"

#include "engine/chance.h"
#include "engine/files.h"
#include "engine/http.h"

namespace game {
namespace {

// A name that no other file has: a random identity in its usual form.
std::string NewGuid() {
  std::string text = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
  uint64_t chance = 0;
  int left = 0;
  for (char& digit : text) {
    if (digit != 'x') continue;
    if (left-- == 0) chance = engine::Chance::Unforeseeable(), left = 15;
    digit = "0123456789abcdef"[chance & 15];
    chance >>= 4;
  }
  return text;
}

}  // namespace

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
