#include "social/friends/facebook_session.h"

#include <utility>

#include "data/reset_manager.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "social/friends/facebook_image_utils.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/fb_images_manager.h"

namespace game {
namespace {

FacebookResponse ParseResponse(const engine::HttpResponse& response) {
  FacebookResponse parsed;
  if (response.Result != engine::HttpResult::Finished)
    parsed.Error = response.Error.empty() ? "no response" : response.Error;
  else if (!response.IsSuccess())
    parsed.Error = "status " + std::to_string(response.Status);
  try {
    parsed.Result = engine::Value::Parse(response.Body);
  } catch (const engine::ValueError& error) {
    if (parsed.Error.empty()) parsed.Error = error.what();
  }
  return parsed;
}

}  // namespace

FacebookSession::FacebookSession() {
  ResetManager::Instance()->AccountDataDeleted.Subscribe(*this, [](int64_t) { FBFriendsManager::Reset(); });
  ResetManager::Instance()->Wiped.Subscribe(*this, [this] {
    LogOut();
    FBImagesManager::AbortDownloads();
    FacebookImageUtils::ClearFacebookImages();
  });
}

std::optional<FacebookToken> FacebookSession::CurrentAccessToken() const {
  const UserIdHelper& player = *UserIdHelper::Instance();
  if (_token || !player.IsConnectedToFb() || player.FacebookToken.empty()) return _token;
  return FacebookToken{player.FacebookToken, player.FacebookId};
}

void FacebookSession::StoreToken(const std::optional<FacebookToken>& token) {
  if (!token) return;
  _token = token;
  UserIdHelper& player = *UserIdHelper::Instance();
  // If the account isn't connected to this Facebook user yet, the token is stored when they are connected.
  if (player.FacebookId != token->UserId || player.FacebookToken == token->Text) return;
  player.FacebookToken = token->Text;
  engine::RunGuarded("FacebookSession", [&] { player.WriteToDb(); });
}

void FacebookSession::LogOut() {
  _token.reset();
  ++_loginGeneration;
}

bool FacebookSession::IsAvailable() {
  return Instance() && Instance()->Sdk && !Key("Facebook").empty() && !Address("Facebook").empty();
}

void FacebookSession::LogIn(std::vector<std::string> permissions,
                            std::function<void(bool cancelled)> onDone) {
  if (!IsAvailable()) return onDone(true);
  const int login = ++_loginGeneration;
  const auto onSignedIn = [self = engine::Ref(*this), login, onDone](std::optional<FacebookToken> token) {
    if (!self || self->_loginGeneration != login) return;  // another login or a logout came first
    self->StoreToken(token);
    const bool cancelled = !token;
    onDone(cancelled);
  };
  Sdk->SignIn(std::move(permissions), onSignedIn);
}

void FacebookSession::RefreshCurrentAccessToken(std::function<void()> onDone) {
  const std::optional<FacebookToken> current = CurrentAccessToken();
  if (!current || !IsAvailable()) return onDone();
  const auto onRefreshed = [self = engine::Ref(*this), login = _loginGeneration,
                            onDone](std::optional<FacebookToken> token) {
    if (!self || self->_loginGeneration != login) return;  // a login or a logout came first
    self->StoreToken(token);
    onDone();
  };
  Sdk->Refresh(*current, onRefreshed);
}

// Sends the player's token in a header and not in the URL, because servers may log URLs.
void FacebookSession::Get(std::string_view path, Callback onDone) {
  engine::HttpRequest request{.Url = Address("Facebook", path)};
  if (const auto token = CurrentAccessToken()) request.Headers = {{"Authorization", "Bearer " + token->Text}};
  request.OnDone = [self = engine::Ref(*this), login = _loginGeneration,
                    onDone = std::move(onDone)](const engine::HttpResponse& response) {
    onDone(self && self->_loginGeneration == login ? ParseResponse(response)
                                                   : FacebookResponse{.Error = "logged out"});
  };
  engine::Http::Current().Send(std::move(request));
}

void FacebookSession::Send(FacebookRequest request, Callback onDone) {
  if (!IsAvailable()) return onDone({.Cancelled = true});
  Sdk->Send(std::move(request), std::move(onDone));
}

}  // namespace game
