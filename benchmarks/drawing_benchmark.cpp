// Cost of sending a scene to the graphics card, without the work of the card itself.
#include <benchmark/benchmark.h>

#include "counts.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/sprite.h"
#include "engine/texts.h"

namespace {
using namespace engine;

// Fills the screen with pieces whose pictures are all on one page.
void AddSprites(int count) {
  Node& board = Node::Make("Board");
  for (int i = 0; i < count; ++i) {
    Node& node = Node::Make("Piece", &board);
    node.SetPosition(Vec3(float(i % 25) * 0.25f - 3, float(i / 25) * 0.25f - 5, float(i % 7)));
    node.Order = i % 3;
    node.Add<Sprite>().Picture = Picture(i % 2 ? "items/cube_red" : "items/cube_blue");
  }
}

void Submit(benchmark::State& state, Renderer* renderer) {
  if (!renderer) return state.SkipWithError("cannot draw without a screen on this machine");
  Loop loop;
  Painter painter(*renderer);
  Node::Make("Camera").Add<Camera>();
  AddSprites(1000);
  painter.DrawFrame();
  for (auto _ : state) {
    painter.Draw();
    state.PauseTiming();
    renderer->Present();
    renderer->Read();  // waits for the graphics card
    state.ResumeTiming();
  }
}

void ThousandSprites(benchmark::State& state) { Submit(state, Renderer::CreateOffscreen({540, 960}).get()); }
BENCHMARK(ThousandSprites)->Unit(benchmark::kMicrosecond);

void ThousandSpritesWithoutCard(benchmark::State& state) {
  NullRenderer renderer;
  Submit(state, &renderer);
  Loop loop;
  Painter painter(renderer);
  Node::Make("Camera").Add<Camera>();
  AddSprites(1000);
  painter.Draw();
  ReportCount(state, "calls", renderer.DrawCallCount, 1);
}
BENCHMARK_COUNTS(ThousandSpritesWithoutCard)->Unit(benchmark::kMicrosecond)->Iterations(1000);

void SeventeenLabels(benchmark::State& state) {
  NullRenderer renderer;
  Loop loop;
  Painter painter(renderer);
  Node::Make("Camera").Add<Camera>();
  for (int i = 0; i < 17; ++i) {
    Label& label = Node::Make("Label").Add<Label>();
    label.SetStyle(*TextStyle::Find("Title on green"));
    label.SetText("Twenty letters or so");
  }
  for (auto _ : state) painter.Draw();
}
BENCHMARK(SeventeenLabels)->Unit(benchmark::kMicrosecond);

}  // namespace
