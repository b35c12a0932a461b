#include "engine/curl_transfer.h"

#include <stdexcept>

namespace engine {
namespace {

// Seconds after which an idle connection isn't reused. By then, the phone may be on another network, and
// there is no sign that the connection is dead.
constexpr long MaxIdleSeconds = 1;

CURLM* StartMulti() {
  static const bool started = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
  CURLM* multi = started ? curl_multi_init() : nullptr;
  if (!multi) throw std::runtime_error("cannot initialise the network");
  curl_multi_setopt(multi, CURLMOPT_MAX_HOST_CONNECTIONS, 4L);
  return multi;
}

}  // namespace

CurlNetwork::CurlNetwork(std::string certificateFile)
    : _certificateFile(std::move(certificateFile)), _multi(StartMulti()) {}

CurlNetwork::~CurlNetwork() { curl_multi_cleanup(_multi); }

void CurlNetwork::Poll() {
  if (_transfers == 0) return;
  int count = 0;
  curl_multi_perform(_multi, &count);
  while (const CURLMsg* message = curl_multi_info_read(_multi, &count)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode code = message->data.result;
    CurlTransfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    transfer->HandleResult(code);
  }
}

CurlTransfer::CurlTransfer(CurlNetwork& network) : Easy(curl_easy_init()), _network(network) {
  ++_network._transfers;
  curl_easy_setopt(Easy, CURLOPT_PRIVATE, this);
  curl_easy_setopt(Easy, CURLOPT_ERRORBUFFER, _error);
  curl_easy_setopt(Easy, CURLOPT_NOSIGNAL, 1L);
  // Lets a transfer stop without waiting for a pending name lookup.
  curl_easy_setopt(Easy, CURLOPT_QUICK_EXIT, 1L);
  curl_easy_setopt(Easy, CURLOPT_MAXAGE_CONN, MaxIdleSeconds);
  // Disables libcurl's cache of host names. The system has its own cache and clears it when the network
  // changes.
  curl_easy_setopt(Easy, CURLOPT_DNS_CACHE_TIMEOUT, 0L);
  // Disables the folder of certificates, because libcurl would read all of them for each connection. It can
  // only cache certificates that are in a single file.
  curl_easy_setopt(Easy, CURLOPT_CAPATH, nullptr);
  if (!network._certificateFile.empty())
    curl_easy_setopt(Easy, CURLOPT_CAINFO, network._certificateFile.c_str());
}

CurlTransfer::~CurlTransfer() {
  Stop();
  curl_easy_cleanup(Easy);
  --_network._transfers;
}

bool CurlTransfer::Begin() { return curl_multi_add_handle(_network._multi, Easy) == CURLM_OK; }

void CurlTransfer::Stop() { curl_multi_remove_handle(_network._multi, Easy); }

std::string CurlTransfer::ErrorText(CURLcode code) const {
  return _error[0] ? _error : curl_easy_strerror(code);
}

}  // namespace engine
