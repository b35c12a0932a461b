// Sends a zipped log to a server.
#pragma once

#include <functional>
#include <string>

namespace game {

class LogUploader {
 public:
  static constexpr double UploadTimeout = 70;

  explicit LogUploader(std::string uploadUrl) : _uploadUrl(std::move(uploadUrl)) {}

  // Posts the file with the player's number in the help desk. Then tells whether it arrived, and the name
  // that it has there.
  void Upload(const std::string& path, const std::string& crmId,
              std::function<void(bool ok, const std::string& fileName)> afterUpload) const;

 private:
  std::string _uploadUrl;
};

}  // namespace game
