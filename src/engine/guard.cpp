#include "engine/guard.h"

#include "engine/log.h"

namespace engine {
namespace {
int failures = 0;
}

void ReportFailure(std::string_view where, std::string_view what) {
  ++failures;
  Log(LogLevel::Error, where, what);
}

int ReportedFailures() { return failures; }

}  // namespace engine
