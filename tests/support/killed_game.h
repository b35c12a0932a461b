// Kills a running game at a chosen moment.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <optional>

#include "engine/guard.h"

namespace support {

// Runs `play` in a separate process, and kills the process `delayMicroseconds` after its first report.
// Returns the last number reported, or nothing. `play`: gets a function for reporting numbers, and must never
// return. `whileStarting`: counts the delay from the start of the process instead.
inline std::optional<int> RunAndKillGame(
    const std::function<void(const std::function<void(int)>& report)>& play, int delayMicroseconds,
    bool whileStarting = false) {
  int reports[2];
  if (pipe(reports) != 0) return {};
  const pid_t game = fork();
  if (game == 0) {
    close(reports[0]);
    engine::RunGuarded("KillGame", [&] {
      play([&](int number) {
        if (write(reports[1], &number, sizeof number) != sizeof number) _exit(1);
      });
    });
    _exit(1);
  }
  close(reports[1]);
  std::optional<int> last;
  const auto readReport = [&] {
    int number = 0;
    if (read(reports[0], &number, sizeof number) != sizeof number) return false;
    last = number;
    return true;
  };
  if (!whileStarting) readReport();
  usleep(unsigned(delayMicroseconds));
  kill(game, SIGKILL);
  waitpid(game, nullptr, 0);
  while (readReport()) continue;
  close(reports[0]);
  return last;
}

}  // namespace support
