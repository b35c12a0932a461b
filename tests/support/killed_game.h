// A game that is killed in the middle of what it does.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <optional>

#include "engine/guard.h"

namespace support {

// Runs `play` in a process of its own and kills it so many microseconds after its first report, or after its
// start. `play` never returns; it gets the function that reports a number. Gives the last one that was
// reported, none when there was none.
inline std::optional<int> KillGame(const std::function<void(const std::function<void(int)>& report)>& play,
                                   int microseconds, bool whileStarting = false) {
  int reports[2];
  if (pipe(reports) != 0) return {};
  const pid_t game = fork();
  if (game == 0) {
    close(reports[0]);
    engine::Guarded("KillGame", [&] {
      play([&](int number) {
        if (write(reports[1], &number, sizeof number) != sizeof number) _exit(1);
      });
    });
    _exit(1);
  }
  close(reports[1]);
  std::optional<int> last;
  const auto hear = [&] {
    int number = 0;
    if (read(reports[0], &number, sizeof number) != sizeof number) return false;
    last = number;
    return true;
  };
  if (!whileStarting) hear();
  usleep(unsigned(microseconds));
  kill(game, SIGKILL);
  waitpid(game, nullptr, 0);
  while (hear()) continue;
  close(reports[0]);
  return last;
}

}  // namespace support
