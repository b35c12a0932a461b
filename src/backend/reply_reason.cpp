#include "backend/reply_reason.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(ReplyReason) { return engine::Names<ReplyReason, 27>(); }

ReplyReason AsReplyReason(wire::ResultCodes result) {
  constexpr int first = int(ReplyReason::ResultSuccess), end = int(ReplyReason::ResultUnknownBackendStatus);
  const int code = int(result);  // in the same order
  const bool isKnown = code >= 0 && code < end - first;
  return isKnown ? ReplyReason(first + code) : ReplyReason::ResultUnknownBackendStatus;
}

ReplyReason AsReplyReason(engine::HttpResult result) {
  return ReplyReason(int(ReplyReason::HttpFinished) + int(result));  // in the same order
}

}  // namespace game
