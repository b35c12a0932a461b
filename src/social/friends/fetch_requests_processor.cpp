#include "social/friends/fetch_requests_processor.h"

namespace game {

std::string FBRequest::Text() const {
  return "Id:" + Id + " Name:" + Name + " Data:" + Data + " RequestId:" + RequestId;
}

std::optional<std::vector<FBRequest>> FetchRequestsProcessor::Read(const FacebookResponse& response) {
  const engine::Value& data = response.Result["data"];
  if (!response.Error.empty() || response.Cancelled || !data.IsList()) return {};
  std::vector<FBRequest> requests;
  for (const engine::Value& entry : data.Items()) {
    const engine::Value& from = entry["from"];
    if (!from.IsObject()) continue;
    requests.push_back(
        {from["id"].AsString(), from["name"].AsString(), entry["data"].AsString(), entry["id"].AsString()});
  }
  return requests;
}

}  // namespace game
