// Sends a zipped log to a server.
#pragma once

#include <functional>
#include <string>

namespace game {

class LogUploader {
 public:
  static constexpr double UploadTimeout = 70;

  explicit LogUploader(std::string uploadUrl) : _uploadUrl(std::move(uploadUrl)) {}

  // Uploads the file together with the player's help desk id. Then reports whether the upload has succeeded,
  // and the name of the file on the server.
  void Upload(const std::string& path, const std::string& crmId,
              std::function<void(bool ok, const std::string& fileName)> afterUpload) const;

 private:
  std::string _uploadUrl;
};

}  // namespace game
