#include "social/friends/friend_picture.h"

#include <set>

#include "engine/fields.h"
#include "engine/node.h"
#include "engine/per_run.h"
#include "engine/sprite.h"
#include "social/friends/facebook_image_utils.h"
#include "social/friends/fb_images_manager.h"

namespace game {
namespace {

const engine::Register<FriendPicture> registered{"FriendPicture"};

// Numbers in use by FriendPicture objects. Pictures in memory are named after these numbers, and stay there
// until the game ends. To save memory, new objects reuse the numbers of destroyed ones.
engine::PerRun<std::set<int>> usedNumbers;

int ReserveNumber() {
  int number = 1;
  while (!usedNumbers->insert(number).second) ++number;
  return number;
}

}  // namespace

FriendPicture::FriendPicture() : _number(ReserveNumber()) {}
FriendPicture::~FriendPicture() { usedNumbers->erase(_number); }

void FriendPicture::Describe(engine::Fields& fields) { fields("LoadingIndicator", LoadingIndicator); }

void FriendPicture::Show(const std::string& facebookId, const std::string& path, bool isTempImage) {
  _facebookId = facebookId;
  if (ShowStored()) return SetLoading(false);
  Host().Get<engine::Sprite>()->Picture = {};
  SetLoading(true);
  FBImagesManager::DownloadUserImage(facebookId, path, isTempImage,
                                     [self = engine::Ref(*this), facebookId](bool success) {
                                       if (!self || self->_facebookId != facebookId) return;
                                       self->SetLoading(false);
                                       if (success) self->ShowStored();
                                     });
}

bool FriendPicture::ShowStored() {
  auto image = FacebookImageUtils::Read(_facebookId);
  if (!image) return false;
  Host().Get<engine::Sprite>()->Picture =
      engine::Picture::FromImage("friend " + std::to_string(_number), std::move(*image));
  return true;
}

void FriendPicture::SetLoading(bool loading) {
  if (LoadingIndicator) LoadingIndicator->SetActive(loading);
}

}  // namespace game
