// Common base of HTTP requests and WebSocket connections, which both use libcurl. Only their source files
// include this header.
#pragma once

#include <curl/curl.h>

#include <string>

namespace engine {

// State that all transfers share: the pool of connections, and the certificates, which are read only once.
class CurlNetwork {
 public:
  explicit CurlNetwork(std::string certificateFile);
  ~CurlNetwork();
  CurlNetwork(const CurlNetwork&) = delete;
  CurlNetwork& operator=(const CurlNetwork&) = delete;

  // Continues all transfers and calls HandleResult for those that have ended.
  void Poll();

 private:
  friend class CurlTransfer;

  const std::string _certificateFile;
  CURLM* const _multi;
  int _transfers = 0;
};

// A single transfer. The object must stay at its address, because libcurl writes into it.
class CurlTransfer {
 public:
  explicit CurlTransfer(CurlNetwork& network);
  // Stops the transfer if it is still in progress.
  virtual ~CurlTransfer();
  CurlTransfer(const CurlTransfer&) = delete;
  CurlTransfer& operator=(const CurlTransfer&) = delete;

 protected:
  // Starts the transfer. Returns false if libcurl rejects it.
  bool Begin();
  void Stop();
  // Called when the transfer has ended, with or without success, but not after Stop. The transfer of a
  // WebSocket ends as soon as the connection is established.
  virtual void HandleResult(CURLcode code) = 0;
  // Returns libcurl's message about this transfer, or a general description of the code if there is none.
  std::string ErrorText(CURLcode code) const;

  CURL* const Easy;

 private:
  friend class CurlNetwork;

  CurlNetwork& _network;
  char _error[CURL_ERROR_SIZE] = "";
};

}  // namespace engine
