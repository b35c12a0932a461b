#include "engine/http.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/base64.h"
#include "engine/clock.h"
#include "support/host_name.h"
#include "support/http_server.h"

namespace engine {
namespace {

using support::HttpServer;

constexpr const char* unusedAddress = "http://127.0.0.1:1/";  // nothing listens there

// Sends a request and polls until it has ended.
HttpResponse SendAndWait(HttpRequest request) {
  std::optional<HttpResponse> end;
  request.OnDone = [&](const HttpResponse& response) { end = response; };
  Http::Current().Send(std::move(request));
  EXPECT_FALSE(end) << "callbacks must not run inside Send";
  const double begin = Clock::Current().SecondsSinceStart();
  while (!end && Clock::Current().SecondsSinceStart() - begin < 10) {
    Http::Current().Poll();
    std::this_thread::yield();
  }
  return end.value_or(HttpResponse{HttpResult::Aborted, -1, {}, "no end", {}});
}

TEST(Http, SendsAllPartsOfARequest) {
  CurlHttp network;
  std::string line, body;
  std::map<std::string, std::string> headers;
  HttpServer server([&](const HttpServer::Request& request) {
    line = request.Line, headers = request.Headers, body = request.Body;
    request.Respond(request.Headers.contains("range") ? 206 : 404, "answer", "X-Test: yes\r\n");
  });

  HttpResponse response = SendAndWait({.Url = server.Url("/a?b"), .Headers = {{"Range", "bytes=5-"}}});
  EXPECT_TRUE(response.IsSuccess());
  EXPECT_EQ(response.Status, 206);
  EXPECT_EQ(response.Body, "answer");
  EXPECT_EQ(response.Header("x-test"), "yes");
  EXPECT_EQ(line, "GET /a?b HTTP/1.1");
  EXPECT_EQ(headers["range"], "bytes=5-");

  response = SendAndWait({.Url = server.Url(),
                          .Method = HttpRequest::Kind::Post,
                          .Fields = {{"version", "1 & 2"}, {"x", "ü"}},
                          .User = "me",
                          .Password = "secret"});
  EXPECT_EQ(response.Result, HttpResult::Finished);
  EXPECT_FALSE(response.IsSuccess());
  EXPECT_EQ(body, "version=1%20%26%202&x=%C3%BC");
  EXPECT_EQ(headers["authorization"], "Basic " + ToBase64("me:secret"));

  const std::string bytes("\0\x01", 2);
  SendAndWait({.Url = server.Url(), .Method = HttpRequest::Kind::Post, .Body = bytes});
  EXPECT_EQ(body, bytes);

  SendAndWait({.Url = server.Url(),
               .Method = HttpRequest::Kind::Post,
               .Fields = {{"id", "7"}, {"log", "LINES", "a.zip", "text/plain"}}});
  EXPECT_TRUE(headers["content-type"].starts_with("multipart/form-data"));
  EXPECT_NE(body.find("filename=\"a.zip\""), std::string::npos);
  EXPECT_NE(body.find("LINES"), std::string::npos);

  response = SendAndWait({.Url = server.Url(), .Method = HttpRequest::Kind::Head});
  EXPECT_EQ(response.Header("Content-Length"), "6") << "the length of the body that isn't sent";
}

TEST(Http, DeliversBigBodiesInPieces) {
  CurlHttp network;
  std::atomic<int> pieces = 0;
  std::string arrived, big(3000000, 'a');
  for (size_t i = 0; i < big.size(); i += 7) big[i] = char(i);
  HttpServer server([&](const HttpServer::Request& request) {
    request.Send("HTTP/1.1 200 -\r\nContent-Length: 3000000\r\n\r\n" + big.substr(0, 1000000));
    for (int i = 0; i < 500 && pieces == 0; ++i) request.Sleep(0.01);
    request.Send(std::string_view(big).substr(1000000));
  });
  const HttpResponse response =
      SendAndWait({.Url = server.Url(), .OnChunk = [&](const HttpResponse& soFar, auto piece) {
                     EXPECT_EQ(soFar.Status, 200);
                     arrived += piece, ++pieces;
                   }});
  EXPECT_EQ(response.Result, HttpResult::Finished);
  EXPECT_TRUE(response.Body.empty());
  EXPECT_TRUE(arrived == big);
  EXPECT_GT(pieces, 1);
}

TEST(Http, ReportsHowARequestHasEnded) {
  CurlHttp network;
  HttpServer server([&](const HttpServer::Request& request) {
    if (request.Line.starts_with("GET /slow")) request.Sleep(5);
    if (request.Line.starts_with("GET /cut"))
      request.Send("HTTP/1.1 200 -\r\nContent-Length: 100\r\n\r\nshort");
    if (request.Line.starts_with("GET /away")) request.Respond(302, "", "Location: file:///etc/hostname\r\n");
  });
  EXPECT_EQ(SendAndWait({.Url = ""}).Result, HttpResult::Error);
  const HttpResponse refused = SendAndWait({.Url = unusedAddress});
  EXPECT_EQ(refused.Result, HttpResult::Error);
  EXPECT_FALSE(refused.RequestSent);
  EXPECT_EQ(SendAndWait({.Url = "file:///etc/hostname"}).Result, HttpResult::Error);
  EXPECT_EQ(SendAndWait({.Url = server.Url("/away")}).Result, HttpResult::Error);
  const HttpResponse cut = SendAndWait({.Url = server.Url("/cut")});
  EXPECT_EQ(cut.Result, HttpResult::Error);
  EXPECT_TRUE(cut.RequestSent) << "the server may have processed the request";
  const HttpResponse slow = SendAndWait({.Url = server.Url("/slow"), .Timeout = 1});
  EXPECT_EQ(slow.Result, HttpResult::TimedOut);
  EXPECT_FALSE(slow.Error.empty());
  const HttpResponse tooLate = SendAndWait({.Url = server.Url("/slow"), .Timeout = 0});
  EXPECT_TRUE(tooLate.Result == HttpResult::TimedOut || tooLate.Result == HttpResult::ConnectionTimedOut);
  const auto take = [](auto&, auto) {};
  EXPECT_EQ(SendAndWait({.Url = server.Url("/slow"), .Timeout = 0.4, .OnChunk = take}).Result,
            HttpResult::TimedOut);
}

TEST(Http, CallbacksMaySendAndAbortRequests) {
  CurlHttp network;
  HttpServer server([&](const HttpServer::Request& request) { request.Sleep(5); });
  std::vector<HttpResult> results;
  const auto recordResult = [&](const HttpResponse& response) { results.push_back(response.Result); };
  const uint64_t waiting = network.Send({.Url = server.Url(), .OnDone = recordResult});
  SendAndWait({.Url = "", .OnDone = {}});
  network.Send({.Url = "", .OnDone = [&](auto&) {
                  network.Abort(waiting);
                  network.Send({.Url = "", .OnDone = recordResult});
                }});
  for (int i = 0; i < 3; ++i) network.Poll();
  EXPECT_EQ(results, (std::vector<HttpResult>{HttpResult::Aborted, HttpResult::Error}));
  network.Send({.Url = server.Url(), .OnDone = recordResult});  // dropped without a callback
}

TEST(Http, SendsSecretsOnlyToTheirHost) {
  CurlHttp network;
  int requestCount = 0;
  std::string range;
  bool receivedToken = false;
  HttpServer other([&](const HttpServer::Request& request) {
    ++requestCount;
    if (request.Headers.contains("range")) range = request.Headers.at("range");
    receivedToken |= request.Headers.contains("authorization");
    request.Respond(200, "other");
  });
  HttpServer server([&](const HttpServer::Request& request) {
    request.Respond(307, "", "Location: " + other.Url() + "\r\n");
  });
  EXPECT_EQ(SendAndWait({.Url = server.Url(), .Headers = {{"Range", "bytes=5-"}}}).Body, "other");
  EXPECT_EQ(range, "bytes=5-");
  EXPECT_EQ(SendAndWait({.Url = server.Url(), .Headers = {{"Authorization", "secret"}}}).Body, "other");
  EXPECT_FALSE(receivedToken);
  EXPECT_EQ(SendAndWait({.Url = server.Url(), .Headers = {{"X-Token", "secret"}}}).Status, 307);
  EXPECT_EQ(SendAndWait({.Url = server.Url(), .Method = HttpRequest::Kind::Post, .Body = "secret"}).Status,
            307);
  EXPECT_EQ(requestCount, 2) << "only the first two redirects may be followed";
}

TEST(Http, RejectsHeadersThatWouldInjectOthers) {
  CurlHttp network;
  std::atomic<bool> isReceived = false;
  HttpServer server([&](const HttpServer::Request& request) {
    isReceived = true;
    request.Respond(200, "");
  });
  const HttpResponse response =
      SendAndWait({.Url = server.Url(), .Headers = {{"Accept", "a\r\nX-Admin: yes"}}});
  EXPECT_EQ(response.Result, HttpResult::Error);
  EXPECT_FALSE(isReceived);
}

TEST(Http, StopsResponsesThatAreTooLarge) {
  CurlHttp network;
  HttpServer server([&](const HttpServer::Request& request) {
    if (request.Line.starts_with("GET /told")) return request.Respond(200, std::string(20000, 'a'));
    request.Send("HTTP/1.1 200 -\r\n\r\n");
    while (request.Send(std::string(10000, 'a'))) request.Sleep(0.001);
  });
  size_t taken = 0;
  const auto take = [&](auto&, std::string_view piece) { taken += piece.size(); };
  EXPECT_EQ(SendAndWait({.Url = server.Url("/told"), .MaxBodySize = 10000, .OnChunk = take}).Result,
            HttpResult::Error);
  EXPECT_EQ(taken, 0u);
  EXPECT_EQ(SendAndWait({.Url = server.Url("/endless"), .MaxBodySize = 100000, .OnChunk = take}).Result,
            HttpResult::Error);
  EXPECT_LE(taken, 100000u);
  EXPECT_EQ(SendAndWait({.Url = server.Url("/endless"), .MaxBodySize = 100000}).Result, HttpResult::Error);
}

// Responds to all requests on a connection, and keeps it open until `isOver` returns true.
void RespondToAll(const HttpServer::Request& request,
                  const std::function<bool(const std::string& requestLine)>& isOver) {
  for (std::string requestLine = request.Line; !requestLine.empty() && !isOver(requestLine);
       requestLine = request.Receive())
    request.Send("HTTP/1.1 200 -\r\nContent-Length: 5\r\n\r\nthere");
}

TEST(Http, NeverSendsAPostTwice) {
  CurlHttp network;
  std::atomic<int> lines = 0, posts = 0;
  HttpServer server([&](const HttpServer::Request& request) {
    ++lines;
    RespondToAll(request, [&](const std::string& requestLine) {
      return requestLine.starts_with("POST") && ++posts == 2;
    });
  });
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(SendAndWait({.Url = server.Url()}).IsSuccess());
  EXPECT_LT(lines, 10) << "GET requests may share a connection";
  const HttpRequest post{.Url = server.Url(), .Method = HttpRequest::Kind::Post, .Body = "a life"};
  EXPECT_TRUE(SendAndWait(post).IsSuccess());
  const HttpResponse broken = SendAndWait(post);
  EXPECT_EQ(broken.Result, HttpResult::Error);
  EXPECT_TRUE(broken.RequestSent);
  EXPECT_EQ(posts, 2);
}

// After the change of network, the server's name resolves to another address, and existing connections are
// dead.
TEST(Http, WorksAfterAChangeOfNetwork) {
  CurlHttp network;
  std::atomic<bool> isGone = false;
  const auto answer = [&](const HttpServer::Request& request) {
    RespondToAll(request, [&](auto&) { return false; });
  };
  HttpServer before([&](const HttpServer::Request& request) {
    RespondToAll(request, [&](auto&) {
      if (isGone) request.Sleep(100);
      return bool(isGone);
    });
  });
  HttpServer after(answer, "127.0.0.2", before.Port());
  support::HostName name("game.example", "127.0.0.1");
  const std::string url = "http://game.example:" + std::to_string(before.Port());
  EXPECT_TRUE(SendAndWait({.Url = url}).IsSuccess());

  isGone = true;
  name.MoveTo("127.0.0.2");
  EXPECT_TRUE(SendAndWait({.Url = url, .Method = HttpRequest::Kind::Post, .Body = "a life"}).IsSuccess());
  SendAndWait({.Url = url, .Timeout = 0.3});  // may fail, which closes the dead connection
  EXPECT_TRUE(SendAndWait({.Url = url}).IsSuccess());
}

// With HTTP/2, all requests share one connection. If it is dead, the first request gets no response, but the
// connection stays in use, and all later requests fail, too.
TEST(Http, NeverUsesHttp2) {
  CurlHttp network;
  std::string hello;
  HttpServer server([&](const HttpServer::Request& request) { hello = request.Line; });
  SendAndWait({.Url = "https://127.0.0.1:" + std::to_string(server.Port())});
  // The encrypted connection begins with a list of protocols, each of which follows its length.
  EXPECT_NE(hello.find("\x08http/1.1"), hello.npos);
  EXPECT_EQ(hello.find("\x02h2"), hello.npos);
}

TEST(Http, DoesNotCountTimeInTheBackground) {
  CurlHttp network;
  HttpServer server([&](const HttpServer::Request& request) { request.Respond(200, "there"); });
  std::string received;
  network.Send(
      {.Url = server.Url(), .Timeout = 1, .OnDone = [&](auto& response) { received = response.Body; }});
  network.Poll();
  std::this_thread::sleep_for(std::chrono::milliseconds(1100));
  for (int i = 0; i < 5000 && received.empty(); ++i) {
    network.Poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(received, "there");
}

TEST(Http, CanBeDrivenByATest) {
  EXPECT_EQ(SendAndWait({.Url = "https://example.com"}).Result, HttpResult::Error)
      << "requests must fail until a network is opened";
  FakeHttp http;
  std::string received;
  const auto take = [&](const HttpResponse& response) {
    received += std::to_string(response.Status) + response.Body;
  };
  http.Send({.Url = "a", .OnDone = take});
  const uint64_t second = http.Send({.Url = "b", .OnDone = take});
  EXPECT_EQ(http.Requests().front().Request.Url, "a");
  http.Respond(200, "x");
  http.Abort(second);
  http.Poll();
  EXPECT_EQ(received, "200x0");
}

}  // namespace
}  // namespace engine
