#include "social/friends/fb_images_manager.h"

#include <chrono>
#include <future>
#include <utility>

#include "data/download_manager.h"
#include "data/user_id_helper.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "social/friends/facebook_image_utils.h"
#include "social/friends/facebook_session.h"

namespace game {
namespace {

constexpr int MaxAttempts = 3;

// Returns the Authorization header for downloading a picture. It contains the player's token only for
// Facebook's own server, because pictures at other addresses are public.
std::string AuthorizationFor(const std::string& address) {
  const auto token = FacebookSession::Instance()->CurrentAccessToken();
  return token && address.starts_with(Address("Facebook", "")) ? "Bearer " + token->Text : "";
}

std::string DownloadPurpose(const std::string& facebookId) {
  return DownloadPurposes::GetPurposeFbId(facebookId);
}

// Deletes a downloaded photo. If the disk is full, the photo stays, but the other pictures still appear.
void DeletePhoto(const std::string& facebookId) {
  engine::RunGuarded("FBImagesManager",
                     [&] { DownloadManager::Instance()->DeleteFile(DownloadPurpose(facebookId)); });
}

}  // namespace

void FBImagesManager::DownloadUserImage(const std::string& facebookId, const std::string& path,
                                        bool isTempImage, Callback onDone) {
  if (!FacebookImageUtils::IsPlainId(facebookId)) return onDone(false);
  const bool isStored = FacebookImageUtils::Read(facebookId).has_value();
  if (isStored) return onDone(true);
  const std::string address = path.empty() ? Address("Facebook", facebookId + "/picture?type=large") : path;
  if (!IsSafeAddress(address)) return onDone(false);
  const auto [item, isNew] = _items->try_emplace(facebookId, Item{address, isTempImage});
  item->second.Callbacks.push_back(std::move(onDone));
  if (isNew) StartTask(Download(facebookId), LifeTime::App);
}

// Downloads a photo and queues it for CropQueuedImages.
engine::Routine FBImagesManager::Download(std::string facebookId) {
  bool isDownloaded = false;
  for (int attempt = 0; attempt < MaxAttempts && !isDownloaded; ++attempt) {
    const auto item = _items->find(facebookId);
    if (item == _items->end()) co_return;  // cancelled
    const std::string address = item->second.Address;
    // If the disk is full, an older photo of this friend can't be replaced, and is used again.
    engine::RunGuarded("FBImagesManager", [&] {
      DownloadManager::Instance()->StartOrResumeDownload(DownloadPurpose(facebookId), address, address,
                                                         AuthorizationFor(address));
    });
    // Only waits for the end of the download: there is no callback for the progress.
    co_await DownloadManager::ShowProgress({}, [&](bool success) { isDownloaded = success; },
                                           {DownloadPurpose(facebookId)});
  }
  if (!isDownloaded) {
    Finish(facebookId, false);
    co_return;
  }
  // The player's own picture comes first.
  if (facebookId == UserIdHelper::Instance()->FacebookId)
    _cropQueue->push_front(facebookId);
  else
    _cropQueue->push_back(facebookId);
  if (!*_isCropping) StartTask(CropQueuedImages(), LifeTime::App);
}

// Crops one photo after the other, on another thread, because each takes longer than a frame.
engine::Routine FBImagesManager::CropQueuedImages() {
  _isCropping = true;
  while (!_cropQueue->empty()) {
    const std::string facebookId = _cropQueue->front();
    _cropQueue->pop_front();
    const auto item = _items->find(facebookId);
    if (item == _items->end()) {  // cancelled in the meantime
      DeletePhoto(facebookId);
      continue;
    }
    const auto photo = DownloadManager::Instance()->GetPath(DownloadPurpose(facebookId));
    const auto circle = FacebookImageUtils::CircularImagePath(facebookId, item->second.IsTempImage);
    const auto crop =
        std::async(std::launch::async, FacebookImageUtils::SaveCircularImage, photo.value_or(""), circle)
            .share();
    co_await engine::Until(
        [crop] { return crop.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    if (!crop.get()) LogManager::Error(LogTags::FacebookImageUtils, "Can not process image.");
    // If the download was cancelled in the meantime, for example by a logout, the pictures of all friends may
    // have been deleted. This one mustn't be left over.
    if (!_items->contains(facebookId)) engine::Files::Current().Remove(circle);
    DeletePhoto(facebookId);
    Finish(facebookId, crop.get());
  }
  _isCropping = false;
}

void FBImagesManager::Finish(const std::string& facebookId, bool success) {
  const auto item = _items->extract(facebookId);
  if (item.empty()) return;
  for (const Callback& onDone : item.mapped().Callbacks) onDone(success);
}

void FBImagesManager::AbortDownloads() {
  _items->clear();
  DownloadManager::Instance()->AbortAll(DownloadPurposes::GetPurposeFbId(""));
}

}  // namespace game
