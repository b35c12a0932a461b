#include "engine/guard.h"

#include <cstdio>

namespace engine {
namespace {
int failures = 0;
}

void ReportFailure(std::string_view where, std::string_view what) {
  ++failures;
  std::fprintf(stderr, "[Error] %.*s: %.*s\n", int(where.size()), where.data(), int(what.size()),
               what.data());
}

int ReportedFailures() { return failures; }

}  // namespace engine
