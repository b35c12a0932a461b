#include "social/friends/facebook_session.h"

#include <utility>

#include "data/reset_manager.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "social/friends/fb_friends_manager.h"

namespace game {
namespace {

FacebookAnswer Read(const engine::HttpResponse& response) {
  FacebookAnswer answer;
  if (response.End != engine::HttpEnd::Finished)
    answer.Error = response.Error.empty() ? "no response" : response.Error;
  else if (!response.Good())
    answer.Error = "status " + std::to_string(response.Status);
  try {
    answer.Result = engine::Value::Parse(response.Body);
  } catch (const engine::ValueError& error) {
    if (answer.Error.empty()) answer.Error = error.what();
  }
  return answer;
}

}  // namespace

FacebookSession::FacebookSession() {
  ResetManager::Instance()->AccountReset.Subscribe(*this, [](int64_t) { FBFriendsManager::Reset(); });
  ResetManager::Instance()->Wiped.Subscribe(*this, [this] { LogOut(); });
}

std::optional<FacebookToken> FacebookSession::CurrentAccessToken() const {
  const UserIdHelper& player = *UserIdHelper::Instance();
  if (_token || !player.IsConnectedToFb() || player.FacebookToken.empty()) return _token;
  return FacebookToken{player.FacebookToken, player.FacebookId};
}

void FacebookSession::TakeToken(const std::optional<FacebookToken>& token) {
  if (!token) return;
  _token = token;
  UserIdHelper& player = *UserIdHelper::Instance();
  if (player.FacebookId != token->UserId || player.FacebookToken == token->Text) return;
  player.FacebookToken = token->Text;
  engine::Guarded("FacebookSession", [&] { player.WriteToDb(); });
}

void FacebookSession::LogOut() {
  _token.reset();
  ++_logins;
}

bool FacebookSession::IsAvailable() {
  return Instance() && Instance()->Windows && !Key("Facebook").empty() && !Address("Facebook").empty();
}

void FacebookSession::LogIn(std::vector<std::string> permissions, std::function<void(bool)> done) {
  if (!IsAvailable()) return done(true);
  Windows->SignIn(std::move(permissions),
                  [self = engine::Ref(*this), login = ++_logins, done](std::optional<FacebookToken> token) {
                    if (!self || self->_logins != login) return;
                    self->TakeToken(token);
                    done(!token);
                  });
}

void FacebookSession::RefreshCurrentAccessToken(std::function<void()> done) {
  const std::optional<FacebookToken> current = CurrentAccessToken();
  if (!current || !IsAvailable()) return done();
  Windows->Refresh(*current,
                   [self = engine::Ref(*this), login = _logins, done](std::optional<FacebookToken> token) {
                     if (!self || self->_logins != login) return;
                     self->TakeToken(token);
                     done();
                   });
}

// The token is sent in a header, because URLs may be logged on the way.
void FacebookSession::Get(std::string_view path, Done done) {
  engine::HttpRequest request{.Url = Address("Facebook", path)};
  if (const auto token = CurrentAccessToken()) request.Headers = {{"Authorization", "Bearer " + token->Text}};
  request.OnDone = [self = engine::Ref(*this), login = _logins,
                    done = std::move(done)](const engine::HttpResponse& response) {
    done(self && self->_logins == login ? Read(response) : FacebookAnswer{.Error = "logged out"});
  };
  engine::Http::Current().Send(std::move(request));
}

void FacebookSession::Send(FacebookRequest request, Done done) {
  if (!IsAvailable()) return done({.Cancelled = true});
  Windows->Send(std::move(request), std::move(done));
}

}  // namespace game
