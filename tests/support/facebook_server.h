// Simulated Facebook for tests: a local server, and the dialogs in which players sign in and send requests.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "shell/addresses.h"
#include "social/friends/facebook_session.h"
#include "support/http_server.h"

namespace support {

// Lets the game sign in to Facebook for as long as this object exists. The player has the Facebook id 9001.
// By default, they immediately agree to sign in and to send requests.
class FacebookServer {
 public:
  FacebookServer() {
    game::SetKey("Facebook", "brisklet");
    game::SetAddress("Facebook", _server.Url(""));
    game::FacebookSession::Instance()->Sdk = std::make_unique<Sdk>(*this);
  }

  static constexpr const char* Token = "secret-9001";
  // Sets the response to all requests whose path begins with `path`. For other requests, the response has
  // status 404.
  void Respond(const std::string& path, std::string body, int status = 200) {
    const std::scoped_lock lock(_guard);
    _responses[path] = {status, std::move(body)};
  }
  // Returns the paths of all requests, with a "!" in front of those without the access token.
  std::vector<std::string> RequestPaths() {
    const std::scoped_lock lock(_guard);
    return _requestPaths;
  }

  // Whether the player agrees to sign in, and to send requests to friends.
  bool Agrees = true;
  // Whether the player responds immediately when asked to send a request. If not, the window for the request
  // stays open.
  bool RespondsAtOnce = true;
  // All requests that the game has asked the player to send, even if the player didn't agree.
  std::vector<game::FacebookRequest> Sent;

 private:
  struct Sdk : game::FacebookSdk {
    explicit Sdk(FacebookServer& server) : Server(server) {}
    void SignIn(std::vector<std::string>, TokenCallback done) override {
      done(Server.Agrees ? std::optional(game::FacebookToken{Token, "9001"}) : std::nullopt);
    }
    void Refresh(const game::FacebookToken& token, TokenCallback done) override { done(token); }
    void Send(game::FacebookRequest request,
              std::function<void(const game::FacebookResponse&)> done) override {
      Server.Sent.push_back(std::move(request));
      if (Server.RespondsAtOnce) done({.Cancelled = !Server.Agrees});
    }
    FacebookServer& Server;
  };

  void Handle(const HttpServer::Request& request) {
    const std::string path = request.Line.substr(4, request.Line.rfind(' ') - 4);
    const auto authorization = request.Headers.find("authorization");
    const bool known = authorization != request.Headers.end() && authorization->second.ends_with(Token);
    std::pair<int, std::string> response{404, "{}"};
    {
      const std::scoped_lock lock(_guard);
      _requestPaths.push_back((known ? "" : "!") + path);
      for (const auto& [begin, found] : _responses)
        if (path.starts_with(begin)) response = found;
    }
    request.Respond(response.first, response.second);
  }

  std::mutex _guard;
  std::map<std::string, std::pair<int, std::string>> _responses;
  std::vector<std::string> _requestPaths;
  HttpServer _server{[this](const HttpServer::Request& request) { Handle(request); }};
};

}  // namespace support
