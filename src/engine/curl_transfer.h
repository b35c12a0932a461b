// What requests and lasting connections have in common: libcurl carries them. Only for their own sources.
#pragma once

#include <curl/curl.h>

#include <string>

namespace engine {

// All transfers of one run. They share their connections and the certificates, which are read only once.
class CurlNetwork {
 public:
  explicit CurlNetwork(std::string certificates);
  ~CurlNetwork();
  CurlNetwork(const CurlNetwork&) = delete;
  CurlNetwork& operator=(const CurlNetwork&) = delete;

  // Carries all transfers on, and tells those that have come to their end.
  void Poll();

 private:
  friend class CurlTransfer;

  const std::string _certificates;
  CURLM* const _multi;
  int _transfers = 0;
};

// One of them. It stays at its place in memory: the library writes into it.
class CurlTransfer {
 public:
  explicit CurlTransfer(CurlNetwork& network);
  // Ends at once whatever is under way.
  virtual ~CurlTransfer();
  CurlTransfer(const CurlTransfer&) = delete;
  CurlTransfer& operator=(const CurlTransfer&) = delete;

 protected:
  // False when the library takes no more.
  bool Begin();
  void Stop();
  // The transfer has come to its end by itself.
  virtual void TakeEnd(CURLcode code) = 0;
  // What went wrong, in words.
  std::string Reason(CURLcode code) const;

  CURL* const Easy;

 private:
  friend class CurlNetwork;

  CurlNetwork& _network;
  char _error[CURL_ERROR_SIZE] = "";
};

}  // namespace engine
