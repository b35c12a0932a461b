#include "backend/reply_reason.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(ReplyReason) { return engine::Names<ReplyReason, 27>(); }

ReplyReason AsReplyReason(wire::ResultCodes result) {
  const int code = int(result);
  return code >= 0 && code < 8 ? ReplyReason(int(ReplyReason::ResultSuccess) + code)
                               : ReplyReason::ResultUnknownBackendStatus;
}

ReplyReason AsReplyReason(engine::HttpResult result) {
  const int index = int(result);  // same order, but without the states of pending requests
  return index < 5 ? ReplyReason(int(ReplyReason::HttpFinished) + index) : ReplyReason::HttpNone;
}

}  // namespace game
