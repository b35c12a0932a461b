// Sets the moves and stars of levels so that many simulated attempts reach the planned difficulty:
//   tune_levels ATTEMPTS FIRST LAST
//
// Writes `moves` and `stars` into the drawings in assets/levels. Reports each level that can't reach its
// planned difficulty or depends on luck.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <map>
#include <sstream>
#include <string>

#include "board/level.h"
#include "engine/files.h"
#include "engine/read_file.h"
#include "level_attempts.h"
#include "levels/level_drawing.h"

namespace {

using namespace game;

constexpr int MinMoves = 15, MaxMoves = 40;
constexpr int MaxAttemptMoves = 2 * MaxMoves;

// First levels of the chapters. Each chapter introduces a new piece.
constexpr int chapterStarts[] = {31,  41,  51,  61,  71,   81,   101,  121,  141,  161,  181,  201,
                                 241, 281, 321, 351, 401,  451,  501,  551,  601,  651,  701,  751,
                                 801, 851, 901, 951, 1001, 1101, 1201, 1301, 1401, 1501, 1601, 1701};

// Planned percentage of attempts that win, by the level's position in its group of ten levels.
constexpr int winsInFirstTen[] = {80, 74, 68, 62, 58, 72, 56, 50, 43, 78};
constexpr int winsInLaterTens[] = {72, 66, 62, 58, 55, 70, 53, 48, 41, 74};

// Planned percentages for the levels that most players reach on their first evening. These levels are always
// easy, so that hardly anybody loses three times in a row.
constexpr struct {
  int LastLevel, Wins;
} winsInFirstEvening[] = {{9, 90}, {20, 85}, {30, 78}};

int PlannedWins(int levelNo) {
  for (const auto& part : winsInFirstEvening)
    if (levelNo <= part.LastLevel) return part.Wins;
  const int index = (levelNo - 1) % 10, ten = levelNo - index;
  return (std::ranges::find(chapterStarts, ten) != std::end(chapterStarts) ? winsInFirstTen
                                                                           : winsInLaterTens)[index];
}

// Up to this level, a tutorial makes the first moves. This tool can't play tutorials, so these levels are
// tuned by hand.
constexpr int LastTutorialLevel = 5;

// Returns the planned percentage of wins that earn three stars: nearly 100 in the first levels, later 15 less
// than PlannedWins.
int PlannedThreeStars(int levelNo) { return std::max(PlannedWins(levelNo) - 15, 95 - levelNo); }

struct Drawing {
  std::filesystem::path File;
  std::string Text;
};

std::map<int, Drawing> ReadDrawings(const std::filesystem::path& folder, int first, int last) {
  std::map<int, Drawing> drawings;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    const int levelNo = std::atoi(entry.path().filename().c_str());
    if (entry.path().extension() != ".txt" || levelNo < first || levelNo > last) continue;
    drawings[levelNo] = {entry.path(), engine::ReadFile(entry.path()).value()};
  }
  return drawings;
}

LevelMetaData ReadLevel(const Drawing& drawing) try {
  return ReadLevelDrawing(drawing.Text);
} catch (const LevelDrawingError& error) {
  throw std::runtime_error(error.MessageIn(drawing.File));
}

// Replaces the values in the line that begins with `word`.
std::string ReplaceLine(const std::string& text, const std::string& word, const std::string& values) {
  std::istringstream lines(text);
  std::string changed;
  for (std::string line; std::getline(lines, line);)
    changed += (line.rfind(word + " ", 0) == 0 ? word + "  " + values : line) + "\n";
  return changed;
}

struct Figures {
  int Moves = 0, Wins = 0;
  int MovesForHalf = 0, MovesForMost = 0;  // numbers of moves with which 50 % and 90 % of the attempts win
  std::vector<int> Stars = {};
};

// Finds the number of moves with which the percentage of wins comes closest to the planned one, and the
// scores for the stars. Of the wins with fewer than three stars, two thirds get two stars, and hardly any get
// none.
Figures Measure(const std::vector<AttemptResult>& all, int levelNo) {
  std::vector<int> moves;
  for (const AttemptResult& attempt : all)
    if (attempt.LevelNo == levelNo) moves.push_back(attempt.MovesToWin > 0 ? attempt.MovesToWin : 999);
  const auto wins = [&](int limit) {
    return int(100 * std::ranges::count_if(moves, [&](int used) { return used <= limit; })) /
           std::max(int(moves.size()), 1);
  };
  Figures figures{.Moves = MinMoves};
  for (int limit = MinMoves; limit <= MaxMoves; ++limit)
    if (std::abs(wins(limit) - PlannedWins(levelNo)) < std::abs(wins(figures.Moves) - PlannedWins(levelNo)))
      figures.Moves = limit;
  figures.Wins = wins(figures.Moves);
  figures.MovesForHalf = Percentile(moves, 50);
  figures.MovesForMost = Percentile(moves, 90);
  std::vector<int> scores;
  for (const AttemptResult& attempt : all)
    if (attempt.LevelNo == levelNo && attempt.MovesToWin > 0 && attempt.MovesToWin <= figures.Moves)
      scores.push_back(attempt.Score + (figures.Moves - attempt.MovesToWin) * Level::SkipRocketScore);
  const auto score = [&](int percent) { return (Percentile(scores, percent) + 250) / 500 * 500; };
  const int others = 100 - PlannedThreeStars(levelNo);
  const int second = std::max(score(others / 3), 1000), third = std::max(score(others), second * 10 / 9);
  // The scores also determine where the stars appear on the score bar: the first star must be next to the
  // bear, and the stars must not overlap.
  figures.Stars = {std::min(third / 4, second - third / 9) / 100 * 100, second, third};
  return figures;
}

void PrintResult(int levelNo, const Drawing& drawing, const Figures& figures) {
  const int planned = PlannedWins(levelNo);
  const char* problem = figures.Wins < planned - 6                        ? "  TOO HARD"
                        : figures.Wins > planned + 6                      ? "  TOO EASY"
                        : figures.MovesForMost > 2 * figures.MovesForHalf ? "  LUCK"
                                                                          : "";
  std::printf("%-34s %2d moves  %3d %% of %d wanted  50: %d  90: %d%s\n", drawing.File.stem().c_str(),
              figures.Moves, figures.Wins, planned, figures.MovesForHalf, figures.MovesForMost, problem);
}

}  // namespace

int main(int count, char** arguments) try {
  const int attempts = count == 4 ? std::atoi(arguments[1]) : 0;
  if (attempts < 1) {
    std::fputs("usage: tune_levels ATTEMPTS FIRST LAST\n", stderr);
    return 2;
  }
  const std::filesystem::path folder = "assets/levels";
  const auto drawings = ReadDrawings(folder, std::atoi(arguments[2]), std::atoi(arguments[3]));
  if (drawings.empty()) throw std::runtime_error("there are no such levels");
  std::map<int, LevelMetaData> levels;
  for (const auto& [levelNo, drawing] : drawings) levels[levelNo] = ReadLevel(drawing);
  const auto all = PlayOnAllCores(levels, attempts, [](const LevelMetaData&) { return MaxAttemptMoves; });
  engine::DiskFiles files(folder);
  for (const auto& [levelNo, drawing] : drawings) {
    const Figures figures = Measure(all, levelNo);
    PrintResult(levelNo, drawing, figures);
    if (levelNo <= LastTutorialLevel) continue;
    std::string stars;
    for (const int score : figures.Stars) stars += (stars.empty() ? "" : " ") + std::to_string(score);
    const std::string tuned =
        ReplaceLine(ReplaceLine(drawing.Text, "moves", std::to_string(figures.Moves)), "stars", stars);
    if (engine::ReadFile(drawing.File) != drawing.Text)
      std::printf("%s was edited in the meantime: tune it again\n", drawing.File.c_str());
    else if (!files.Write(drawing.File, tuned, engine::FileAccess::Everyone))
      throw std::runtime_error("cannot write " + drawing.File.string());
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
